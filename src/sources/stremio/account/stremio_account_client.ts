/*
 * Signs in to an account service over HTTP and reads the list of addons installed in an account.
 * `login` trades an email and password for a key, and the caller hands that key to
 * `addonCollection`; the client stores neither. Both go through `ask`, which posts JSON, turns a
 * failed answer into an error that starts with the caller's prefix, and passes on the `result`
 * object. `readAddon` then shapes each raw entry or drops it.
 */
import { httpClientProvider } from '../../../core/backend/http_client.ts';
import { buildSettings } from '../../../core/environment/build_settings.ts';
import { isHttpUrl } from '../../../platform/address/is_http_url.ts';
import type { HostHttp } from '../../../platform/host/http.ts';
import { dropBody, readJson } from '../../../platform/http/read_body.ts';
import {
  isJsonObject,
  type JsonObject,
  listMember,
  optionalObject,
  textIn,
  textsIn,
} from '../../../platform/json/json_object.ts';
import { provider } from '../../../platform/providers/providers.ts';
import { addonAddress } from '../client/addon_address.ts';

/**
 * Bounds each phase and also the whole request, so slow phases cannot add up to more than 15
 * seconds.
 */
const TIMEOUT_MS = 15_000;

/** An addon that somebody has installed in their Stremio account. */
export interface StremioAccountAddon {
  readonly id: string;
  readonly name: string;
  /** May end in "/manifest.json". */
  readonly transportUrl: string;
  readonly types: readonly string[];
}

/** Asks Stremio's account service. Nothing of what people sign in with is kept. */
export class StremioAccountClient {
  constructor(
    private readonly http: HostHttp,
    private readonly serviceUrl: string,
  ) {}

  /** Answers the key that opens the account. */
  async login(email: string, password: string): Promise<string> {
    const body = { email, password, facebook: false };
    const { authKey } = await this.ask('/api/login', body, 'STREMIO_LOGIN');
    // A 200 answer can still come without a key. Failing here keeps a useless key from reaching
    // `addonCollection`.
    if (typeof authKey !== 'string' || authKey === '') throw new Error('STREMIO_LOGIN_NO_AUTH_KEY');
    return authKey;
  }

  async addonCollection(authKey: string): Promise<readonly StremioAccountAddon[]> {
    const body = { type: 'AddonCollectionGet', authKey };
    const result = await this.ask('/api/addonCollectionGet', body, 'STREMIO_ADDONS');
    // `readAddon` gives a list of none or one, so an unusable entry vanishes here without failing
    // the others.
    return listMember(result, 'addons').flatMap(readAddon);
  }

  private async ask(path: string, body: object, errorPrefix: string): Promise<JsonObject> {
    const response = await this.http.send({
      method: 'POST',
      url: this.serviceUrl + path,
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify(body),
      limits: {
        connectMs: TIMEOUT_MS,
        headMs: TIMEOUT_MS,
        chunkMs: TIMEOUT_MS,
        totalMs: TIMEOUT_MS,
      },
    });
    // Only 200 counts as success, so 204 fails too. A 401 at sign-in becomes
    // "STREMIO_LOGIN_HTTP_401".
    if (response.status !== 200) {
      await dropBody(response);
      throw new Error(`${errorPrefix}_HTTP_${response.status}`);
    }
    const answer = await readJson(response);
    if (!isJsonObject(answer)) throw new TypeError('The answer is not an object.');
    // Turns null into undefined, so `"error": null` counts as no error. Other values, even
    // `false`, are reported.
    const error = answer['error'] ?? undefined;
    if (error !== undefined) {
      const text = typeof error === 'string' ? error : JSON.stringify(error);
      throw new Error(`${errorPrefix}_ERROR: ${text}`);
    }
    return optionalObject(answer, 'result');
  }
}

/** An Orvy that was built without it has none, and offers no import. */
export const stremioAccountServiceProvider = provider(() => buildSettings.stremioAccountService);

export const stremioAccountClientProvider = provider(
  (ref) =>
    new StremioAccountClient(
      ref.watch(httpClientProvider),
      ref.watch(stremioAccountServiceProvider),
    ),
);

/** Accounts also hold addons that only run inside of another player. */
function readAddon(addon: unknown): StremioAccountAddon[] {
  if (!isJsonObject(addon)) return [];
  const { manifest } = addon;
  // The check below runs on the converted address, because that is the one handed out.
  const transportUrl = addonAddress(textIn(addon, 'transportUrl') ?? '');
  if (!isHttpUrl(transportUrl)) return [];
  // A missing manifest does not cost the addon its place: its address then serves as `id`, and the
  // `id` as `name`.
  const known = isJsonObject(manifest) ? manifest : {};
  const id = textIn(known, 'id') ?? transportUrl;
  return [{ id, name: textIn(known, 'name') ?? id, transportUrl, types: textsIn(known, 'types') }];
}
