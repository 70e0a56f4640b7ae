import { createServer } from 'node:http';
import type { IncomingMessage, RequestListener, Server } from 'node:http';
import type { AddressInfo } from 'node:net';

/** An HTTP server that only this machine can reach; port 0 takes a free one. */
export async function listenOnLoopback(answer: RequestListener, port = 0): Promise<Server> {
  const server = createServer(answer);
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    server.listen(port, '127.0.0.1', () => {
      server.off('error', reject);
      resolve();
    });
  });
  return server;
}

export function portOf(server: Server): number {
  return (server.address() as AddressInfo).port;
}

/** What a request asks for; one that makes no sense asks for "/". */
export function addressOf({ url = '' }: IncomingMessage): URL {
  const base = 'http://127.0.0.1';
  return new URL(URL.canParse(url, base) ? url : '/', base);
}

export async function closeServer(server: Server): Promise<void> {
  const closed = new Promise<void>((resolve) => {
    server.close(() => resolve());
  });
  server.closeAllConnections();
  await closed;
}
