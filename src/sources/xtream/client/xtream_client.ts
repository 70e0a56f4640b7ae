import {
  SourceConfigError,
  type SourceException,
  XtreamResponseError,
} from '../../../core/errors/source_exception.ts';
import { BodyError, parseBody, readText } from '../../../platform/http/read_body.ts';
import { isJsonObject, type JsonObject } from '../../../platform/json/json_object.ts';
import type { AskSourceOptions, SourceRequest } from '../../adapters/ask_source.ts';
import { RecentAnswers } from '../../adapters/recent_answers.ts';
import type { AdapterHost } from '../../adapters/source_adapter.ts';
import type { SourceRequestOptions } from '../../adapters/source_request_options.ts';
import type { SourceConfig } from '../../records/source_config.ts';
import { askPanel } from './ask_panel.ts';
import { askPatiently, type Wait } from './ask_patiently.ts';
import { jsonTrimmedString } from './json_fields.ts';
import { panelAccountOf, panelAddress } from './panel_account.ts';
import { readObjects, streamObjects } from './read_list.ts';
import {
  accountRefusal,
  invalidFormat,
  refusalIn,
  XtreamPayloadTooLarge,
} from './response_errors.ts';

const MIB = 1_048_576;
const MAX_SERIES_BYTES = 10 * MIB;
const MAX_ACCOUNT_BYTES = MIB;
/** One answer explains all the questions that fail together, and silence holds up only one of them. */
const KEEP_ACCOUNT_MS = 60_000;
const WEB_PAGE = /^\s*</;

/** Lists that are short enough to be read whole, and at most so many bytes of each. */
const MAX_LIST_BYTES: Partial<Record<ListAction, number>> = {
  get_vod_categories: 4 * MIB,
  get_series_categories: 4 * MIB,
};

export type ListAction =
  | 'get_live_categories'
  | 'get_live_streams'
  | 'get_vod_categories'
  | 'get_vod_streams'
  | 'get_series_categories'
  | 'get_series';

type Parameters = Readonly<Record<string, string>>;
type ObjectList = readonly JsonObject[];

/** Equal requests share one answer, whichever client asks. */
const sharedAnswers = new RecentAnswers();

export interface XtreamClientParts {
  readonly answers?: RecentAnswers;
  readonly wait?: Wait;
}

/** Talks to one account on a panel. */
export class XtreamClient {
  private secretHash: Promise<string> | undefined;

  private constructor(
    /** Without the "/" at its end. */
    readonly baseUrl: string,
    readonly username: string,
    readonly password: string,
    private readonly options: SourceRequestOptions,
    private readonly host: AdapterHost,
    private readonly answers: RecentAnswers,
    private readonly wait: Wait | undefined,
  ) {}

  static fromConfig(
    config: SourceConfig,
    options: SourceRequestOptions,
    host: AdapterHost,
    { answers = sharedAnswers, wait }: XtreamClientParts = {},
  ): XtreamClient {
    const account = panelAccountOf(config);
    if (!account) throw new SourceConfigError();
    const { baseUrl, username, password } = account;
    return new XtreamClient(baseUrl, username, password, options, host, answers, wait);
  }

  /** Without an action the panel tells about the account itself. */
  playerApiUri(action?: string, parameters: Parameters = {}): string {
    const query = { ...(action !== undefined && { action }), ...parameters };
    return panelAddress(this, 'player_api.php', query);
  }

  /** A list as a whole. With `keepMs` it is kept for so long, and one that was kept will do. */
  async getList(action: ListAction, { keepMs }: { keepMs?: number } = {}): Promise<ObjectList> {
    const key = await this.requestKey(action);
    const ask = (): Promise<ObjectList> => askPatiently(() => this.readList(action), this.wait);
    return keepMs === undefined
      ? this.answers.join(key, ask)
      : this.answers.get(key, ask, () => keepMs);
  }

  /** The objects of a list as they arrive, for those who need not hold it. */
  streamList(action: ListAction): AsyncGenerator<ObjectList> {
    return streamObjects(this.host.http, this.request(action));
  }

  /** Whether a list has any objects. Only its beginning is read: the films of a large panel take long. */
  hasAny(action: ListAction): Promise<boolean> {
    const look = async (): Promise<boolean> => {
      const signal = AbortSignal.timeout(this.options.timeoutMs);
      for await (const objects of streamObjects(this.host.http, this.request(action), signal)) {
        if (objects.length > 0) return true;
      }
      return false;
    };
    return askPatiently(look, this.wait);
  }

  async getSeriesInfo(seriesId: number): Promise<JsonObject> {
    const parameters = { series_id: String(seriesId) };
    const key = await this.requestKey('get_series_info', parameters);
    const request = this.request('get_series_info', parameters);
    return this.answers.join(key, () =>
      askPatiently(() => this.readSeriesInfo(request), this.wait),
    );
  }

  /** What the panel says of the account itself; none when it says nothing that can be read. */
  getAccount(): Promise<JsonObject | undefined> {
    // It only adds to what the lists have told.
    return this.readAccountAnswer('user_info').catch(() => undefined);
  }

  /** The zone of the panel's clock, by which it finds past programmes; none when it answers without. */
  async getTimeZone(): Promise<string | undefined> {
    const server = await this.readAccountAnswer('server_info');
    return server && jsonTrimmedString(server, 'timezone');
  }

  private async readAccountAnswer(part: string): Promise<JsonObject | undefined> {
    const answer = await this.getJson(this.request(), MAX_ACCOUNT_BYTES, { lenient: true });
    const content = isJsonObject(answer) ? answer[part] : undefined;
    return isJsonObject(content) ? content : undefined;
  }

  /** Panels tell an account that has expired nothing, in whatever form. */
  private async readSeriesInfo(request: SourceRequest): Promise<JsonObject> {
    const options = { ownConnection: true };
    const answer = await this.getJson(request, MAX_SERIES_BYTES, options).catch((error) => {
      if (error instanceof XtreamResponseError) return undefined;
      throw error;
    });
    const refusal = hasEpisodes(answer) ? undefined : await this.accountRefusal();
    if (refusal) throw refusal;
    if (!isJsonObject(answer)) throw invalidFormat();
    return answer;
  }

  private async accountRefusal(): Promise<SourceException | undefined> {
    const key = await this.requestKey('');
    const ask = (): Promise<JsonObject | undefined> => this.getAccount();
    const account = await this.answers.get(key, ask, () => KEEP_ACCOUNT_MS);
    return account && accountRefusal(account);
  }

  private async readList(action: ListAction): Promise<ObjectList> {
    const maxBytes = MAX_LIST_BYTES[action];
    if (maxBytes === undefined) return readObjects(this.host, this.request(action));
    const answer = listIn(await this.getJson(this.request(action), maxBytes));
    if (isJsonObject(answer)) throw refusalIn(answer);
    if (Array.isArray(answer)) return answer.filter(isJsonObject);
    const type = answer === null ? 'null' : typeof answer;
    throw new XtreamResponseError(`Expected a JSON array but received ${type}.`);
  }

  private async getJson(
    request: SourceRequest,
    maxBytes: number,
    { lenient, ...options }: AskSourceOptions & { readonly lenient?: boolean } = {},
  ): Promise<unknown> {
    const totalMs = this.options.timeoutMs;
    const response = await askPanel(this.host.http, request, { ...options, totalMs });
    try {
      const text = await readText(response, { maxBytes, lenient });
      if (WEB_PAGE.test(text)) throw invalidFormat();
      return parseBody(text);
    } catch (error) {
      if (!(error instanceof BodyError)) throw error;
      throw error.code === 'BODY_TOO_LARGE' ? new XtreamPayloadTooLarge(maxBytes) : invalidFormat();
    }
  }

  private request(action?: string, parameters?: Parameters): SourceRequest {
    const { userAgent, timeoutMs } = this.options;
    return { url: this.playerApiUri(action, parameters), userAgent, timeoutMs };
  }

  /** Requests with equal keys have equal answers, so a wrong password needs a key of its own. */
  private async requestKey(action: string, parameters: Parameters = {}): Promise<string> {
    this.secretHash ??= hashOf(this.password);
    const query = Object.entries(parameters).map(([name, value]) => `${name}=${value}`);
    const parts = [this.baseUrl, this.username, await this.secretHash, action];
    return [...parts, query.toSorted().join('&')].join('|');
  }
}

function hasEpisodes(answer: unknown): boolean {
  const { episodes } = isJsonObject(answer) ? answer : {};
  return Object.values(episodes ?? {}).some((season) => typeof season === 'object');
}

/** PHP writes a list with gaps as an object. */
function listIn(answer: unknown): unknown {
  if (!isJsonObject(answer)) return answer;
  const keys = Object.keys(answer);
  const isNumbered = keys.length > 0 && keys.every((key) => /^\d+$/.test(key));
  return isNumbered ? Object.values(answer) : answer;
}

async function hashOf(text: string): Promise<string> {
  const bytes = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(text));
  return Array.from(new Uint8Array(bytes), (byte) => byte.toString(16).padStart(2, '0')).join('');
}
