import { isSuccess } from '../../core/backend/read_answer.ts';
import type { HostHttp } from '../../platform/host/http.ts';
import { dropBody, readJson } from '../../platform/http/read_body.ts';
import { isJsonObject, type JsonObject } from '../../platform/json/json_object.ts';

const TIMEOUT_MS = 20_000;

export type TmdbErrorCode = `HTTP_${number}` | 'INVALID_RESPONSE';

/** The film database gave no answer that can be used. */
export class TmdbError extends Error {
  override readonly name = 'TmdbError';

  constructor(readonly code: TmdbErrorCode) {
    super(code);
  }

  override toString(): string {
    return this.code;
  }
}

type Query = Readonly<Record<string, string>>;

/** In which language to answer. */
export type LanguageQuery = { readonly language: string };

/** Asks the film database by way of the backend, which needs to know nothing of who asks. */
export class TmdbProxyClient {
  constructor(
    private readonly http: HostHttp,
    private readonly backendUrl: () => Promise<string>,
    private readonly onAnswer: (path: string) => void = () => undefined,
  ) {}

  /** A list comes as the member "items" of an object. */
  async getJson(path: string, query: Query = {}): Promise<JsonObject> {
    const words = new URLSearchParams(query).toString();
    const url = `${await this.backendUrl()}/tmdb/${path}${words && `?${words}`}`;
    const limits = {
      connectMs: TIMEOUT_MS,
      headMs: TIMEOUT_MS,
      chunkMs: TIMEOUT_MS,
      totalMs: TIMEOUT_MS,
    };
    const response = await this.http.send({ url, limits, gzip: true });
    if (!isSuccess(response.status)) {
      await dropBody(response);
      throw new TmdbError(`HTTP_${response.status}`);
    }
    const answer = await readJson(response);
    this.onAnswer(path);
    if (Array.isArray(answer)) return { items: answer };
    if (isJsonObject(answer)) return answer;
    throw new TmdbError('INVALID_RESPONSE');
  }
}
