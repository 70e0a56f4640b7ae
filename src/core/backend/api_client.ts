/*
 * Turns a method, a path and a JSON body into a request to the backend, and the answer into a JSON
 * object, nothing, or an exception. The JSON methods share one private path: it fixes address and
 * body, then hands `send` a function that takes only headers. `send` picks plain or authorized
 * headers and checks the status; the authorized way first takes tokens from the inherited session
 * and may call that function a second time after a 401. Callers who need the answer as it arrives
 * use `send` or `sendAuthenticated` directly.
 */
import type { HttpRequest, HttpResponse } from '../../platform/host/http.ts';
import { dropBody, readText } from '../../platform/http/read_body.ts';
import type { JsonObject } from '../../platform/json/json_object.ts';
import type { AuthTokens } from '../session/auth_tokens.ts';
import type { TokenStore } from '../session/secure_token_store.ts';
import { ApiSession, type ApiSessionOptions } from './api_session.ts';
import { apiExceptionFromResponse, isPage, isSuccess, parseJsonObject } from './read_answer.ts';
import { REQUEST_LIMITS } from './request_limits.ts';

const JSON_CONTENT = { 'Content-Type': 'application/json' };

type Headers = Readonly<Record<string, string>>;
type Query = Readonly<Record<string, string>>;

/** Sends one request with the headers it is given; it may be asked a second time. */
export type ApiRequest = (headers: Headers) => Promise<HttpResponse>;

export interface SendOptions {
  /** With the access token of this device; without one the call fails. */
  readonly authenticated?: boolean;
  /** Closes the connection, also while the answer arrives. */
  readonly signal?: AbortSignal;
}

export interface ApiClientOptions extends ApiSessionOptions {
  readonly clientName?: () => string | undefined;
  readonly language?: () => string | undefined;
  readonly deviceId?: () => string | undefined;
}

/** Every call of the backend goes through here. What it refuses arrives as `OrvyApiException`. */
export class ApiClient extends ApiSession {
  constructor(private readonly options: ApiClientOptions) {
    super(options);
  }

  /** For a session that this device has given up: what it still brings is kept nowhere. */
  withTokens(tokens: AuthTokens): ApiClient {
    const tokenStore: TokenStore = {
      readTokens: async () => tokens,
      saveTokens: async () => undefined,
      // Null makes the session send the refresh token itself, so a renewed pair lives only in this
      // client's memory.
      renewTokens: async () => null,
      clear: async () => undefined,
    };
    return new ApiClient({ ...this.options, tokenStore });
  }

  async getJson(
    path: string,
    options: SendOptions & { readonly query?: Query } = {},
  ): Promise<JsonObject> {
    return readObject(await this.request('GET', path, options));
  }

  async postJson(path: string, body?: JsonObject, options?: SendOptions): Promise<JsonObject> {
    // A call without a body still sends `{}`, so the content type always matches what is sent.
    return readObject(await this.request('POST', path, { body: body ?? {}, ...options }));
  }

  async postNoResult(path: string, body?: JsonObject, options?: SendOptions): Promise<void> {
    await endAnswer(await this.request('POST', path, { body: body ?? {}, ...options }));
  }

  async patchJson(path: string, body: JsonObject, signal?: AbortSignal): Promise<JsonObject> {
    return readObject(await this.request('PATCH', path, { body, authenticated: true, signal }));
  }

  async deleteNoResult(path: string, { authenticated = true }: SendOptions = {}): Promise<void> {
    await endAnswer(await this.request('DELETE', path, { authenticated }));
  }

  /** The answer as it arrives, if it is a success. */
  async send(request: ApiRequest, { authenticated }: SendOptions = {}): Promise<HttpResponse> {
    // Without `authenticated` no token is looked up, so this also works while nobody is signed in.
    const response = authenticated
      ? await this.sendAuthenticated(request)
      : await request(this.defaultHeaders());
    return this.checkStatus(response);
  }

  /** Any answer as it arrives. A refused access token is replaced once. */
  async sendAuthenticated(request: ApiRequest): Promise<HttpResponse> {
    let tokens = await this.requireSession();
    // An expired pair is renewed before anything is sent. When that fails, its exception reaches
    // the caller and the request never leaves.
    if (tokens.isExpired(this.clock())) ({ tokens } = await this.refreshOnce());
    const response = await request(this.authorizationHeaders(tokens));
    if (response.status !== 401) return response;
    await dropBody(response);
    // The second answer is returned whatever its status, so a second 401 can't start a loop.
    return request(this.authorizationHeaders(await this.freshTokens(tokens)));
  }

  /**
   * The body is read on failure too, as it holds the code and message for the exception.
   */
  async checkStatus(response: HttpResponse): Promise<HttpResponse> {
    if (isSuccess(response.status)) return response;
    throw apiExceptionFromResponse(response.status, await readText(response, { lenient: true }));
  }

  /**
   * The path needs its own leading slash, as the base has none at its end. `/v1/search` with `{ q:
   * 'a b' }` ends in `/v1/search?q=a+b`.
   */
  async resolveUri(path: string, query?: Query): Promise<string> {
    const address = (await this.baseUrl()) + path;
    return query ? `${address}?${new URLSearchParams(query).toString()}` : address;
  }

  defaultHeaders(headers: Headers = {}): Headers {
    const { language, clientName, deviceId } = this.options;
    const client = clientName?.();
    const own = {
      'Accept-Language': language?.(),
      'X-Orvy-Client': client,
      'User-Agent': client,
      'X-Orvy-Device-Id': deviceId?.(),
    };
    // An undefined or empty value leaves its header out; the others win over a header of the same
    // name that was passed in.
    const known = Object.entries(own).filter((entry): entry is [string, string] => !!entry[1]);
    return { ...headers, ...Object.fromEntries(known) };
  }

  authorizationHeaders({ tokenType, accessToken }: AuthTokens): Headers {
    return this.defaultHeaders({ Authorization: `${tokenType} ${accessToken}` });
  }

  private async request(
    method: HttpRequest['method'],
    path: string,
    { query, body, authenticated, signal }: SendOptions & { query?: Query; body?: JsonObject },
  ): Promise<HttpResponse> {
    // Address and body are made once, outside the function below, so a repeat after a 401 differs
    // only in its headers.
    const url = await this.resolveUri(path, query);
    const content = body && { body: JSON.stringify(body) };
    return this.send(
      (headers) =>
        this.httpClient.send(
          {
            method,
            url,
            headers: body ? { ...headers, ...JSON_CONTENT } : headers,
            ...content,
            limits: REQUEST_LIMITS,
            gzip: true,
          },
          signal,
        ),
      { authenticated },
    );
  }

  /** Another call may have brought new tokens since these were sent. */
  private async freshTokens(refused: AuthTokens): Promise<AuthTokens> {
    const stored = await this.loadTokens();
    const isNewer = stored && stored.accessToken !== refused.accessToken;
    // Two calls go out with token A and both get 401: the first refreshes and keeps B, the second
    // finds B here and uses it without spending another refresh.
    if (isNewer && !stored.isExpired(this.clock())) return stored;
    return (await this.refreshOnce()).tokens;
  }
}

async function readObject(response: HttpResponse): Promise<JsonObject> {
  return parseJsonObject(await readText(response));
}

/** For one whose status says it all, unless it is that of a hotel's portal. */
async function endAnswer(response: HttpResponse): Promise<void> {
  if (!response.headers['content-type']?.includes('html')) return dropBody(response);
  const body = await readText(response, { lenient: true });
  if (isPage(body)) throw apiExceptionFromResponse(response.status, body);
}
