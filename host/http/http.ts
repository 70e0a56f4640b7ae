/*
 * Sends HTTP requests through a shared pool of connections and follows their redirects. A request
 * becomes an exchange, which is repeated with a new address until an answer is final; its head is
 * then returned at once and its body as a stream. A RequestLife joins the caller's signal with the
 * total time limit. It outlasts the call to send and ends with the body, or with the error if no
 * response comes about.
 */
import type { IncomingMessage } from 'node:http';
import type { HostHttp, HttpRequest, HttpResponse } from '../../src/platform/host/http.ts';
import type { HostMedia } from '../../src/platform/host/media.ts';
import type { Running } from '../service.ts';
import { bodyStream } from './body_stream.ts';
import { Connections } from './connections.ts';
import type { Exchange } from './exchange.ts';
import { exchange } from './exchange.ts';
import { plainHeaders } from './header_text.ts';
import { httpAddressText, parseHttpAddress } from './http_address.ts';
import { redirectOf } from './redirect.ts';
import { startLimit } from './time_limit.ts';

/**
 * Allows six requests in a row; a request can set its own number.
 */
const MAX_REDIRECTS = 5;

/** What plays, for requests that give way to it. */
type Playing = Pick<HostMedia, 'lacksData'>;

/**
 * Without something that plays, givesWay has no effect.
 */
export async function createHttp(playing?: Playing): Promise<Running<HostHttp>> {
  const connections = new Connections();
  return {
    send: (request, signal) => send(request, { connections, playing }, signal),
    async close() {
      connections.close();
    },
  };
}

async function send(
  request: HttpRequest,
  { connections, playing }: { readonly connections: Connections; readonly playing?: Playing },
  signal?: AbortSignal,
): Promise<HttpResponse> {
  // From here a timer may run, so everything that can fail, even reading the address, stands
  // inside the try.
  const life = new RequestLife(request.limits.totalMs, signal);
  try {
    const { sent, answer } = await follow(request, connections, life.signal);
    const headers = plainHeaders(answer.headers);
    const gunzip = request.gzip === true && isGzip(headers['content-encoding']);
    // Both headers describe the packed bytes; left in, they would announce a wrong length and a
    // second unpacking.
    if (gunzip) {
      delete headers['content-encoding'];
      delete headers['content-length'];
    }
    // The head has arrived, so an abort now has to break off the body. Its reason becomes the
    // error that the reader gets.
    life.signal.addEventListener('abort', () => answer.destroy(life.signal.reason as Error));
    return {
      status: answer.statusCode ?? 0,
      url: httpAddressText(sent.address),
      headers,
      body: bodyStream(answer, {
        chunkMs: request.limits.chunkMs,
        gunzip,
        lacksData: request.givesWay ? playing?.lacksData : undefined,
        // The total limit covers the body too, so it must not be lifted when send returns.
        onEnd: () => life.end(),
      }) as HttpResponse['body'],
    };
  } catch (error) {
    // No body exists that could do this later, and the timer and listener would stay behind.
    life.end();
    throw error;
  }
}

async function follow(
  request: HttpRequest,
  connections: Connections,
  signal: AbortSignal,
): Promise<{ sent: Exchange; answer: IncomingMessage }> {
  let sent = firstExchange(request);
  // Counts down to 0, where a redirect is no longer looked at but returned as the answer.
  for (let redirects = request.maxRedirects ?? MAX_REDIRECTS; ; redirects--) {
    const answer = await exchange(sent, connections, signal);
    const next = redirects > 0 ? redirectOf(sent, answer) : undefined;
    if (!next) return { sent, answer };
    // Nobody reads the body of a redirect, and left open it would hold its connection.
    answer.destroy();
    sent = next;
  }
}

function firstExchange(request: HttpRequest): Exchange {
  const { method = 'GET', body, limits } = request;
  const address = parseHttpAddress(request.url);
  const headers: Record<string, string> = { ...request.headers };
  // Header names ignore case, so a caller's "Authorization" must be found too.
  const names = new Set(Object.keys(headers).map((name) => name.toLowerCase()));
  if (request.gzip) headers['accept-encoding'] = 'gzip';
  if (address.credentials !== undefined && !names.has('authorization')) {
    headers.authorization = basicAuthorization(address.credentials);
  }
  // Node leaves it out for DELETE.
  if (body !== undefined) headers['content-length'] = String(Buffer.byteLength(body));
  // Only what may be sent twice can use a connection that the server may just be closing.
  const isRepeatable = method !== 'POST' && method !== 'PATCH';
  // Redirects copy this value, so a POST that becomes a GET still uses connections of its own.
  const ownConnection = request.ownConnection === true || !isRepeatable;
  return { address, method, headers, body, limits, ownConnection };
}

/**
 * "ann:p%40ss" is sent as "ann:p@ss". One stray "%" makes decoding fail as a whole, and then the
 * text is used as typed.
 */
function basicAuthorization(credentials: string): string {
  let plain = credentials;
  try {
    plain = decodeURIComponent(credentials);
  } catch {
    // A "%" that encodes nothing belongs to the password.
  }
  return `Basic ${Buffer.from(plain).toString('base64')}`;
}

function isGzip(encoding = ''): boolean {
  // The header may list several encodings, as in "identity, gzip".
  return encoding.split(',').some((item) => /^(x-)?gzip$/i.test(item.trim()));
}

/** One signal for all that ends a request early: its caller and its total time. */
class RequestLife {
  private readonly controller = new AbortController();
  private readonly endLimit: () => void;

  constructor(
    totalMs: number | undefined,
    private readonly caller?: AbortSignal,
  ) {
    this.endLimit = startLimit(totalMs, 'The whole request', (error) =>
      this.controller.abort(error),
    );
    caller?.addEventListener('abort', this.passOn);
    // A signal that was aborted before sends no further event, so it is checked by hand.
    if (caller?.aborted) this.passOn();
  }

  get signal(): AbortSignal {
    return this.controller.signal;
  }

  /**
   * A caller may use one signal for many requests; without the removal their listeners would pile
   * up on it.
   */
  end(): void {
    this.endLimit();
    this.caller?.removeEventListener('abort', this.passOn);
  }

  /**
   * An arrow function in a field keeps "this" and is the same object for adding and removing.
   */
  private readonly passOn = (): void => this.controller.abort(this.caller?.reason);
}
