import type { ClientRequest, IncomingMessage, RequestOptions } from 'node:http';
import { request as requestHttp } from 'node:http';
import { request as requestHttps } from 'node:https';
import type { HttpLimits, HttpRequest } from '../../src/platform/host/http.ts';
import type { Connections } from './connections.ts';
import type { HttpAddress } from './http_address.ts';
import { startLimit } from './time_limit.ts';

const MAX_HEAD_BYTES = 128 * 1024;
const PROBE_AFTER_MS = 60_000;

/** One request to one server, without its redirects. */
export interface Exchange {
  readonly address: HttpAddress;
  readonly method: NonNullable<HttpRequest['method']>;
  readonly headers: Readonly<Record<string, string>>;
  readonly body?: string | Uint8Array;
  readonly limits: HttpLimits;
  readonly ownConnection: boolean;
}

/** Sends it and waits for the head of the answer. */
export async function exchange(
  sent: Exchange,
  connections: Connections,
  signal: AbortSignal,
): Promise<IncomingMessage> {
  try {
    return await askOnce(sent, connections, signal);
  } catch (error) {
    if (!(error instanceof StaleConnectionError)) throw error;
    return await askOnce({ ...sent, ownConnection: true }, connections, signal);
  }
}

/** The server had closed a kept connection just as we used it again. */
class StaleConnectionError extends Error {}

function askOnce(
  { address, method, headers, body, limits, ownConnection }: Exchange,
  connections: Connections,
  signal: AbortSignal,
): Promise<IncomingMessage> {
  return new Promise((resolve, reject) => {
    signal.throwIfAborted();
    const options: RequestOptions = {
      method,
      host: address.host,
      port: address.port,
      path: address.target,
      headers: inBytes(headers),
      agent: connections.agentFor(address.scheme, ownConnection),
      // The users' own servers answer sloppily.
      insecureHTTPParser: true,
      maxHeaderSize: MAX_HEAD_BYTES,
    };
    const request = address.scheme === 'https' ? requestHttps(options) : requestHttp(options);
    // An answer may be silent for hours: otherwise nobody would notice that the server is gone.
    if (ownConnection) request.setSocketKeepAlive(true, PROBE_AFTER_MS);
    const abort = (): void => void request.destroy(signal.reason as Error);
    signal.addEventListener('abort', abort);
    const endLimits = limitSteps(request, address, limits);
    const settle = (): void => {
      signal.removeEventListener('abort', abort);
      endLimits();
    };
    request.on('response', (response) => {
      settle();
      // Node takes a broken connection for the end of a body whose length nobody told.
      request.on('error', (error) => response.destroy(error));
      resolve(response);
    });
    request.on('error', (error: NodeJS.ErrnoException) => {
      settle();
      const isStale = request.reusedSocket && error.code === 'ECONNRESET';
      reject(isStale ? new StaleConnectionError() : firstOf(error));
    });
    // After a switch to another protocol there is neither an answer nor an error.
    request.on('close', () => {
      settle();
      reject(new Error('The server gave no answer.'));
    });
    // Node would write the headers in the encoding of a text.
    request.end(body === undefined ? undefined : Buffer.from(body));
  });
}

function limitSteps(request: ClientRequest, address: HttpAddress, limits: HttpLimits): () => void {
  const end = (error: Error): void => void request.destroy(error);
  let endLimit = startLimit(limits.connectMs, 'Connecting', end);
  const connected = (): void => {
    endLimit();
    endLimit = startLimit(limits.headMs, 'The answer', end);
  };
  request.on('socket', (socket) => {
    if (request.reusedSocket) connected();
    else socket.once(address.scheme === 'https' ? 'secureConnect' : 'connect', connected);
  });
  return () => endLimit();
}

/** Headers travel as bytes; Node takes each character for one. */
function inBytes(headers: Readonly<Record<string, string>>): Record<string, string> {
  return Object.fromEntries(
    Object.entries(headers).map(([name, value]) => [name, Buffer.from(value).toString('latin1')]),
  );
}

/** A name with several addresses fails with all their errors in one that says nothing. */
function firstOf(error: Error): Error {
  return error instanceof AggregateError ? (error.errors[0] as Error) : error;
}
