/*
 * Turns questions about an addon's manifest, catalogues, titles and streams into addresses, and
 * the JSON found there into typed records. Every question goes through `read`, which builds the
 * address, gets the document through a store of recent answers and applies the reader passed to
 * it. Lists go through one more step that turns a 404 into an empty list; the manifest doesn't, so
 * a missing addon shows as an error. Clients made without a store of their own share one for the
 * whole module.
 */
import { SourceConfigError } from '../../../core/errors/source_exception.ts';
import { Address } from '../../../platform/address/address.ts';
import { typedAddress } from '../../../platform/address/typed_address.ts';
import { isJsonObject, type JsonObject, objectsIn } from '../../../platform/json/json_object.ts';
import { RecentAnswers } from '../../adapters/recent_answers.ts';
import type { AdapterHost } from '../../adapters/source_adapter.ts';
import type { SourceRequestOptions } from '../../adapters/source_request_options.ts';
import type { SourceConfig } from '../../records/source_config.ts';
import { addonAddress, splitAddonAddress } from './addon_address.ts';
import { askAddon, requestFailed } from './ask_addon.ts';
import { StremioAddonNotFoundError } from './stremio_errors.ts';
import { readManifest, type StremioManifest } from './stremio_manifest.ts';
import { readMeta, type StremioMeta } from './stremio_meta.ts';
import { readMetaPreviews, type StremioMetaPreview } from './stremio_meta_preview.ts';
import { readStream, type StremioStream } from './stremio_stream.ts';

/** What addons tell films from series by. */
export type StremioType = 'movie' | 'series';

const FRESH_MS = 30_000;

/** Equal questions share one request, whichever client asks. */
const sharedDocuments = new RecentAnswers();

/** Asks one addon. */
export class StremioAddonClient {
  /**
   * Takes an address that is already checked and split, which is why clients are made through
   * `fromConfig`.
   */
  private constructor(
    readonly baseUrl: string,
    private readonly query: string,
    private readonly options: SourceRequestOptions,
    private readonly host: Pick<AdapterHost, 'http'>,
    private readonly documents: RecentAnswers,
  ) {}

  static fromConfig(
    config: SourceConfig,
    options: SourceRequestOptions,
    host: Pick<AdapterHost, 'http'>,
    documents = sharedDocuments,
  ): StremioAddonClient {
    const url = typedAddress(addonAddress(config['baseUrl'] ?? ''), 'https');
    if (url === '' || !Address.parse(url)) throw new SourceConfigError();
    const { baseUrl, query } = splitAddonAddress(url);
    return new StremioAddonClient(baseUrl, query, options, host, documents);
  }

  async manifest(): Promise<StremioManifest> {
    return this.read('/manifest.json', readManifest);
  }

  /** An addon without that catalogue has nothing in it. */
  async catalog(type: string, id: string): Promise<readonly StremioMetaPreview[]> {
    return this.readList(`/catalog/${type}/${id}.json`, readMetaPreviews);
  }

  /** None when the addon doesn't know the title. */
  async meta(type: StremioType, id: string): Promise<StremioMeta | undefined> {
    // No title comes back on a 404 or when `meta` is no object. The record carries the id that was
    // asked for, whatever the answer says.
    const [meta] = await this.readList(
      `/meta/${type}/${encodeURIComponent(id)}.json`,
      ({ meta: title }) => (isJsonObject(title) ? [readMeta(title, id)] : []),
    );
    return meta;
  }

  /** What can be played without further means, best first as the addon sees it. */
  async streams(id: string, type: StremioType): Promise<readonly StremioStream[]> {
    // Streams without a `url`, or with an empty one, fall out; the rest keep their order.
    return this.readList(`/stream/${type}/${encodeURIComponent(id)}.json`, (document) =>
      objectsIn(document, 'streams')
        .map(readStream)
        .filter(({ url }) => url),
    );
  }

  /** Answers may be half a minute old. */
  getJson(url: string): Promise<JsonObject> {
    const ask = (): Promise<JsonObject> => askAddon(this.host.http, url, this.options);
    // The key is the full address with its query, so the same addon under two tokens has separate
    // answers.
    return this.documents.get(url, ask, () => FRESH_MS);
  }

  private async readList<Item>(
    path: string,
    read: (document: JsonObject) => readonly Item[],
  ): Promise<readonly Item[]> {
    try {
      // The `await` is needed: a promise returned as it is would reject outside of this `try`, and
      // a 404 would reach the caller.
      return await this.read(path, read);
    } catch (error) {
      if (error instanceof StremioAddonNotFoundError) return [];
      throw error;
    }
  }

  private async read<Content>(
    path: string,
    read: (document: JsonObject) => Content,
  ): Promise<Content> {
    const url = this.baseUrl + path + this.query;
    // Stays outside of the `try`: the catch below would make a SyntaxError of a 404, and
    // `readList` would no longer know it.
    const document = await this.getJson(url);
    try {
      return read(document);
    } catch (error) {
      // As unreadable as if it were no JSON at all.
      throw requestFailed(url, new SyntaxError((error as Error).message));
    }
  }
}
