import { randomBytes } from 'node:crypto';
import { type IncomingMessage, type RequestOptions, request as sendRequest } from 'node:http';
import { json } from 'node:stream/consumers';
import { closeServer, listenOnLoopback, portOf } from '../server/loopback_server.ts';
import { isSameSecret } from '../server/same_secret.ts';
import type { StartOptions } from './arguments.ts';

/** A host that is just starting answers when its window is there. */
const KNOCK_LIMIT_MS = 30_000;

/** How a later start reaches the host that already runs. */
export interface DoorAddress {
  readonly port: number;
  readonly key: string;
}

/** What the running host did for a second start. */
export type Welcome =
  | { readonly shown: true }
  | { readonly shown: false; readonly address: string }
  /** The options that it can't take any more. */
  | { readonly refused: readonly string[] };

export interface Door extends DoorAddress {
  close(): Promise<void>;
}

/** Answers later starts on the same data folder, who know the key from a file of their user. */
export async function openDoor(welcome: (asked: StartOptions) => Promise<Welcome>): Promise<Door> {
  const key = randomBytes(32).toString('hex');
  const server = await listenOnLoopback((request, response) => {
    const { authorization = '' } = request.headers;
    if (request.method !== 'POST' || !isSameSecret(authorization, `Bearer ${key}`)) {
      response.writeHead(403).end();
      return;
    }
    json(request)
      // Only a start of our own knows the key.
      .then((asked) => welcome(asked as StartOptions))
      .then(
        (answer) => response.end(JSON.stringify(answer)),
        () => response.writeHead(500).end(),
      );
  });
  return { port: portOf(server), key, close: () => closeServer(server) };
}

export async function knock({ port, key }: DoorAddress, asked: StartOptions): Promise<Welcome> {
  const options: RequestOptions = {
    host: '127.0.0.1',
    port,
    method: 'POST',
    agent: false,
    headers: { authorization: `Bearer ${key}` },
    signal: AbortSignal.timeout(KNOCK_LIMIT_MS),
  };
  // Now and then `fetch` never tells that a host which is just ending has hung up.
  const response = await new Promise<IncomingMessage>((resolve, reject) => {
    sendRequest(options, resolve).on('error', reject).end(JSON.stringify(asked));
  });
  if (response.statusCode !== 200) {
    response.resume();
    throw new Error(`The running host answered ${response.statusCode}.`);
  }
  return (await json(response)) as Welcome;
}
