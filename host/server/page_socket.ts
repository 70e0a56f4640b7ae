import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { setTimeout as wait } from 'node:timers/promises';
import { WebSocketServer } from 'ws';
import type { WebSocket } from 'ws';
import type { Host } from '../../src/platform/host/host.ts';
import { socketClosings } from '../../src/platform/host/socket_closings.ts';
import type { WireChannel } from '../../src/platform/host/wire.ts';
import { fromWireMessage, toWireMessage } from '../../src/platform/host/wire_message.ts';
import { HostSession } from './host_session.ts';
import type { StreamServer } from './stream_server.ts';

/** How long a new page waits for what the last one left behind. */
const LEAVE_LIMIT_MS = 2000;

interface Page {
  readonly socket: WebSocket;
  /** Gives back all that the page had; doing so twice is harmless. */
  readonly leave: () => void;
}

/** Gives the host to one page at a time: the newest. */
export class PageSocket {
  private readonly server = new WebSocketServer({ noServer: true });
  private page: Page | undefined;
  private lastLeft: Promise<void> = Promise.resolve();
  private nextSession = 1;

  constructor(
    private readonly host: Host,
    private readonly streams: StreamServer,
    private readonly onPage: (present: boolean) => void,
  ) {}

  accept(request: IncomingMessage, connection: Duplex, head: Buffer): void {
    this.server.handleUpgrade(request, connection, head, (socket) => {
      const older = this.page;
      this.page = undefined;
      older?.socket.close(socketClosings.takenOver);
      older?.leave();
      this.page = this.welcome(socket);
      if (!older) this.onPage(true);
    });
  }

  async close(): Promise<void> {
    this.page?.socket.close(socketClosings.hostEnds);
    this.page?.leave();
    await this.lastLeft;
  }

  private welcome(socket: WebSocket): Page {
    const number = this.nextSession++;
    const session = new HostSession(
      this.host,
      socketChannel(socket),
      { streamAddress: (stream) => this.streams.address(number, stream) },
      Promise.race([this.lastLeft, wait(LEAVE_LIMIT_MS, undefined, { ref: false })]),
    );
    const closeStreams = this.streams.open(number, session.wire.streams);
    let left = false;
    const leave = (): void => {
      if (left) return;
      left = true;
      closeStreams();
      this.lastLeft = Promise.all([this.lastLeft, session.end()]).then(() => undefined);
      if (this.page?.socket !== socket) return;
      this.page = undefined;
      this.onPage(false);
    };
    socket.once('close', leave);
    // A broken socket also closes; without a listener its error would end the host.
    socket.on('error', leave);
    return { socket, leave };
  }
}

function socketChannel(socket: WebSocket): WireChannel {
  return {
    post: (message) => socket.send(toWireMessage(message)),
    on: (listener) =>
      void socket.on('message', (data: Buffer, isBinary) => {
        let message: unknown;
        try {
          message = fromWireMessage(isBinary ? data : data.toString());
        } catch {
          socket.close(socketClosings.badMessage);
          return;
        }
        listener(message);
      }),
  };
}
