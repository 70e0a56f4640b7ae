import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { setTimeout as wait } from 'node:timers/promises';
import { WebSocketServer } from 'ws';
import type { WebSocket } from 'ws';
import type { Host } from '../../src/platform/host/host.ts';
import { socketClosings } from '../../src/platform/host/wire/socket_closings.ts';
import type { WireChannel } from '../../src/platform/host/wire/wire.ts';
import { fromWireMessage, toWireMessage } from '../../src/platform/host/wire/wire_message.ts';
import { HostSession } from './host_session.ts';
import type { Openings } from './openings.ts';
import type { StreamServer } from './stream_server.ts';

/** How long a new page waits for what the last one left behind. */
const LEAVE_LIMIT_MS = 2000;
/** How long a page whose socket broke finds its handles and players again. */
const RETURN_LIMIT_MS = 10_000;
/** The code of a socket that nobody closed. */
const BROKEN = 1006;

interface Visitor {
  /** Each load of a page has its own. */
  readonly id: string;
  /** The page was here before and its socket broke. */
  readonly returns: boolean;
}

interface Page {
  readonly id: string;
  readonly socket: WebSocket;
  /** Doing so twice is harmless. */
  leave(mayReturn: boolean): void;
}

interface AbsentPage {
  readonly id: string;
  readonly openings: Openings;
  readonly timer: NodeJS.Timeout;
}

/** Gives the host to one page at a time: the newest. */
export class PageSocket {
  private readonly server = new WebSocketServer({ noServer: true });
  private page: Page | undefined;
  private absent: AbsentPage | undefined;
  private cleaned: Promise<unknown> = Promise.resolve();
  private nextSession = 1;

  constructor(
    private readonly host: Host,
    private readonly streams: StreamServer,
    private readonly onPage: (present: boolean) => void,
  ) {}

  accept(visitor: Visitor, request: IncomingMessage, connection: Duplex, head: Buffer): void {
    this.server.handleUpgrade(request, connection, head, (socket) => {
      // "close" follows; without a listener the error would end the host.
      socket.on('error', () => undefined);
      const refusal = this.refusal(visitor);
      if (refusal) {
        socket.close(refusal);
        return;
      }
      const older = this.page;
      this.page = undefined;
      older?.socket.close(socketClosings.takenOver);
      older?.leave(older.id === visitor.id);
      this.page = this.welcome(visitor.id, socket);
      if (!older) this.onPage(true);
    });
  }

  async close(): Promise<void> {
    this.page?.socket.close(socketClosings.hostEnds);
    this.page?.leave(false);
    this.forgetAbsent();
    await this.cleaned;
  }

  /** A page that comes back by itself takes nothing from others, and needs what it had open. */
  private refusal({ id, returns }: Visitor): number | undefined {
    if (!returns || this.page?.id === id || this.absent?.id === id) return undefined;
    return this.page ? socketClosings.takenOver : socketClosings.forgotten;
  }

  private welcome(id: string, socket: WebSocket): Page {
    const openings = this.absent?.id === id ? this.absent.openings : undefined;
    if (openings) this.takeAbsent();
    else this.forgetAbsent();

    const number = this.nextSession++;
    const session = new HostSession(this.host, socketChannel(socket), {
      openings,
      streamAddress: (stream) => this.streams.address(number, stream),
      ready: this.untilCleaned(),
    });
    const closeStreams = this.streams.open(number, session.wire.streams);
    let left = false;
    const leave = (mayReturn: boolean): void => {
      if (left) return;
      left = true;
      closeStreams();
      this.clean(mayReturn ? session.leave() : session.end());
      if (mayReturn) {
        const timer = setTimeout(() => this.forgetAbsent(), RETURN_LIMIT_MS).unref();
        this.absent = { id, openings: session.openings, timer };
      }
      if (this.page?.socket !== socket) return;
      this.page = undefined;
      this.onPage(false);
    };
    socket.once('close', (code) => leave(code === BROKEN));
    return { id, socket, leave };
  }

  private takeAbsent(): Openings | undefined {
    const absent = this.absent;
    this.absent = undefined;
    clearTimeout(absent?.timer);
    return absent?.openings;
  }

  private forgetAbsent(): void {
    const openings = this.takeAbsent();
    if (openings) this.clean(openings.endAll());
  }

  private clean(work: Promise<void>): void {
    this.cleaned = Promise.all([this.cleaned, work]);
  }

  private async untilCleaned(): Promise<void> {
    await Promise.race([this.cleaned, wait(LEAVE_LIMIT_MS, undefined, { ref: false })]);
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
