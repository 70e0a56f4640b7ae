import type { IncomingMessage, Server, ServerResponse } from 'node:http';
import type { OutgoingStreams } from '../../src/platform/host/wire/wire_streams.ts';
import { closeServer, listenOnLoopback, portOf } from './loopback_server.ts';
import type { PageAccess } from './page_access.ts';

/** A browser opens six connections to a port; with these, slow downloads don't hold up the others. */
const PORTS = 4;

/** Brings streams to the page much faster than its socket could. */
export class StreamServer {
  private readonly sessions = new Map<number, OutgoingStreams>();
  private servers: readonly Server[] = [];
  private turn = 0;

  private constructor(private readonly access: PageAccess) {}

  static async start(access: PageAccess): Promise<StreamServer> {
    const server = new StreamServer(access);
    const answer = (request: IncomingMessage, response: ServerResponse): void => {
      void server.answer(request, response);
    };
    server.servers = await Promise.all(
      Array.from({ length: PORTS }, () => listenOnLoopback(answer)),
    );
    return server;
  }

  /** The streams of a page can be fetched until the answer is called. */
  open(session: number, streams: OutgoingStreams): () => void {
    this.sessions.set(session, streams);
    return () => this.sessions.delete(session);
  }

  address(session: number, stream: number): string {
    const server = this.servers[this.turn++ % this.servers.length]!;
    return `${this.access.originAt(portOf(server))}/${session}/${stream}`;
  }

  async close(): Promise<void> {
    await Promise.all(this.servers.map(closeServer));
  }

  private async answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const asked = this.access.askedFor(request);
    const [, session, stream] = (asked?.pathname ?? '').split('/').map(Number);
    const streams = this.sessions.get(session ?? 0);
    if (!asked) response.writeHead(403).end();
    else if (!streams?.has(stream ?? 0)) response.writeHead(404).end();
    else await this.send(streams, stream!, response);
  }

  private async send(
    streams: OutgoingStreams,
    stream: number,
    response: ServerResponse,
  ): Promise<void> {
    let left = false;
    response.once('close', () => {
      left = true;
      if (!response.writableFinished && !response.errored) streams.cancel(stream);
    });
    response.writeHead(200, {
      ...this.access.crossOriginHeaders,
      'content-type': 'application/octet-stream',
      'cache-control': 'no-store',
    });
    // The page can start to read before the first byte is there.
    response.flushHeaders();
    try {
      for (;;) {
        const piece = await streams.read(stream);
        if (left || !piece) break;
        if (!response.write(piece)) await drained(response);
      }
      response.end();
    } catch (error) {
      // The page asks for the reason over its socket.
      response.destroy(error as Error);
    }
  }
}

function drained(response: ServerResponse): Promise<void> {
  return new Promise((resolve) => {
    const done = (): void => {
      response.off('drain', done).off('close', done);
      resolve();
    };
    response.on('drain', done).on('close', done);
  });
}
