import { clockProvider, isWithin } from '../../core/environment/clock.ts';
import { limitWait } from '../../core/environment/limit_wait.ts';
import { timerProvider } from '../../core/environment/timer.ts';
import { provider, type Reader } from '../../platform/providers/providers.ts';
import { RecentAnswers } from '../../sources/adapters/recent_answers.ts';
import { adapterHostProvider } from '../../sources/adapters/source_adapters.ts';
import { sourceRequestOptionsProvider } from '../../sources/adapters/source_request_options_provider.ts';
import { reachableSourcesProvider } from '../../sources/store/active_sources.ts';
import type { StreamCandidate } from '../candidates/stream_candidate.ts';
import type { StreamOrigin } from '../candidates/stream_origin.ts';
import type { PlaybackRequest } from '../playback/playback_request.ts';
import { askAddonForStreams } from './ask_addon_for_streams.ts';

/** Some addresses are good for minutes only; longer than any stream takes to fail, or a bad one would never be left. */
const GOOD_FOR_MS = 3 * 60_000;
/** Who presses Play doesn't wait for a slow addon: the address may still be good. */
const PATIENCE_MS = 2_000;
/** Of many streams that fail one after the other not each one asks, also in vain. */
const KEPT_MS = 15_000;
/** "2. Voxel, valid for 57 min" has others each time. Behind a bar stands what is sure of a stream. */
const NUMBERS = /(?<![\p{L}\d.,|])\d[\p{L}\d.,:]*/gu;

export type RenewableStream = Pick<PlaybackRequest, 'url' | 'firstUrl' | 'origin'>;

export interface Renewal {
  /** Its address is of no use any more: then it's worth a longer wait. */
  readonly hasFailed?: boolean;
}

/** A stream at its present address; the very same one where that is still good, lasts, or can't be had. */
export type RenewStream = <Stream extends RenewableStream>(
  stream: Stream,
  renewal?: Renewal,
) => Promise<Stream>;

const renewedProvider = provider((ref) => new RecentAnswers(ref.watch(clockProvider)));

export function streamRenewal(providers: Reader): RenewStream {
  return async (stream, { hasFailed = false } = {}) => {
    const { origin, url, firstUrl = url } = stream;
    if (!origin || isWithin(GOOD_FOR_MS, origin.at, providers.read(clockProvider)())) return stream;
    const key = [origin.sourceId, origin.type, origin.titleId].join('|');
    const asked = providers.read(renewedProvider).get(
      key,
      () => askAnew(providers, origin).catch(() => []),
      () => KEPT_MS,
    );
    const startTimer = providers.read(timerProvider);
    const offered = hasFailed
      ? await asked
      : await limitWait(startTimer, PATIENCE_MS, asked).catch(() => []);
    const present = findAgain(offered, origin);
    if (!present || present.url.toString() === url.toString()) return stream;
    return { ...stream, url: present.url, firstUrl, origin: present.origin };
  };
}

/** By its file, else by what the addon writes. Only a single one may be known without the numbers in it. */
function findAgain(
  offered: readonly StreamCandidate[],
  known: StreamOrigin,
): StreamCandidate | undefined {
  for (const numbers of ['', NUMBERS]) {
    const alike = offered.filter(({ origin }) => {
      const part = known.file && origin?.file ? 'file' : 'name';
      return origin?.[part]?.replace(numbers, '') === known[part]?.replace(numbers, '');
    });
    if (alike.length === 1) return alike[0];
  }
  return undefined;
}

async function askAnew(
  providers: Reader,
  { sourceId, type, titleId, title }: StreamOrigin,
): Promise<readonly StreamCandidate[]> {
  const sources = await providers.read(reachableSourcesProvider.future);
  const addon = sources.find(({ id }) => id === sourceId);
  if (!addon) return [];
  const surroundings = {
    host: providers.read(adapterHostProvider),
    options: await providers.read(sourceRequestOptionsProvider.future),
    now: providers.read(clockProvider),
  };
  const mediaKind = type === 'movie' ? 'movie' : 'episode';
  const question = { addon, type, titleId, title, mediaKind } as const;
  return askAddonForStreams(surroundings, question);
}
