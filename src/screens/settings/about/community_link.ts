/*
 * Asks the maker's site for a small JSON file and yields the address found in it. Whatever fails
 * on the way is logged and ends as undefined, so those who watch the link need to handle only its
 * absence, not an error.
 */
import { httpClientProvider } from '../../../core/backend/http_client.ts';
import { buildSettings } from '../../../core/environment/build_settings.ts';
import { isHttpUrl } from '../../../platform/address/is_http_url.ts';
import { dropBody, readJson } from '../../../platform/http/read_body.ts';
import { isJsonObject } from '../../../platform/json/json_object.ts';
import { asyncProvider, provider } from '../../../platform/providers/providers.ts';
import { shortErrorText } from '../../../sources/errors/short_error_text.ts';

/**
 * Ten seconds, for each stage of the request and also for the whole of it, so the stages cannot
 * add up to more.
 */
const TIMEOUT_MS = 10_000;

export const makerSiteProvider = provider(() => buildSettings.site);

/** Where people who use Orvy meet: the maker's site says it. None while it can't be told. */
export const communityLinkProvider = asyncProvider<string | undefined>(async (ref) => {
  const site = ref.watch(makerSiteProvider);
  // Without a site there is nobody to ask, so no request is sent.
  if (site === '') return undefined;
  try {
    const response = await ref.watch(httpClientProvider).send({
      url: `${site}/discord.json`,
      limits: {
        connectMs: TIMEOUT_MS,
        headMs: TIMEOUT_MS,
        chunkMs: TIMEOUT_MS,
        totalMs: TIMEOUT_MS,
      },
    });
    if (response.status !== 200) {
      // The body will not be read, so it is let go before the throw, which ends in the catch below
      // like any other failure.
      await dropBody(response);
      throw new Error(`HTTP ${response.status}`);
    }
    const answer = await readJson(response);
    // An answer that is no object, lacks the address or holds something other than an HTTP address
    // gives undefined, without a line in the log.
    const url = isJsonObject(answer) ? answer['url'] : undefined;
    return typeof url === 'string' && isHttpUrl(url) ? url : undefined;
  } catch (error) {
    console.log(`[Orvy][discord] no community link: ${shortErrorText(error)}`);
    return undefined;
  }
});
