import { HostError } from '../host/errors.ts';
import type { Host } from '../host/host.ts';
import { RemoteHost } from '../host/wire/remote_host.ts';
import { socketClosings } from '../host/wire/socket_closings.ts';
import type { WireChannel } from '../host/wire/wire.ts';
import { fromWireMessage, toWireMessage } from '../host/wire/wire_message.ts';
import { fetchedSource } from './fetched_source.ts';
import { pageKey } from './page_key.ts';

const FIRST_DELAY_MS = 100;
const LONGEST_DELAY_MS = 3000;
const RETURNS = '&returns';

export type HostConnectionState = 'connected' | 'lost' | 'takenOver';

export interface HostConnection {
  /** Works as long as the state is "connected"; otherwise every call fails at once. */
  readonly host: Host;
  /** "connected" from the start: the first calls wait for the socket. */
  readonly state: HostConnectionState;
  listen(listener: (state: HostConnectionState) => void): () => void;
  close(): void;
}

export interface ConnectionMeans {
  openSocket(path: string): WebSocket;
  fetch: typeof fetch;
  /** Loads the page anew. */
  reload(): void;
  wait(milliseconds: number): Promise<void>;
}

const meansOfPage: ConnectionMeans = {
  openSocket: (path) => new WebSocket(`ws://${location.host}/${pageKey()}${path}`),
  fetch: (...request) => fetch(...request),
  reload: () => location.reload(),
  wait: (milliseconds) => new Promise((resolve) => void setTimeout(resolve, milliseconds)),
};

/** Connects the page to the host that served it, and again whenever the connection breaks. */
export function connectHost(means: ConnectionMeans = meansOfPage): HostConnection {
  return new SocketConnection(means);
}

class SocketConnection implements HostConnection {
  state: HostConnectionState = 'connected';
  /** Tells the host which page it is, and whether it was there before. */
  private path = `/host?page=${crypto.randomUUID()}`;
  private readonly remote = new RemoteHost();
  private readonly listeners = new Set<(state: HostConnectionState) => void>();
  private socket: WebSocket | undefined;
  private delayMs = FIRST_DELAY_MS;

  constructor(private readonly means: ConnectionMeans) {
    this.connect();
  }

  get host(): Host {
    return this.remote.host;
  }

  listen(listener: (state: HostConnectionState) => void): () => void {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  }

  close(): void {
    const socket = this.socket;
    this.socket = undefined;
    socket?.close();
    this.remote.disconnect(() => new HostError('HOST_LOST', 'The connection was closed'));
  }

  private connect(): void {
    const socket = this.means.openSocket(this.path);
    this.socket = socket;
    socket.binaryType = 'arraybuffer';
    socket.addEventListener('open', () => {
      this.delayMs = FIRST_DELAY_MS;
      if (!this.path.endsWith(RETURNS)) this.path += RETURNS;
      this.remote.connect(socketChannel(socket), {
        openAddress: (address) => fetchedSource(address, this.means.fetch),
      });
      this.change('connected');
    });
    socket.addEventListener('close', ({ code }) => {
      if (this.socket === socket) this.leave(code);
    });
    // "close" follows and says all there is to say.
    socket.addEventListener('error', () => undefined);
  }

  private leave(code: number): void {
    if (code === socketClosings.takenOver) {
      this.remote.disconnect(() => new HostError('TAKEN_OVER', 'Orvy is open in another window'));
      this.change('takenOver');
      return;
    }
    this.remote.disconnect(() => new HostError('HOST_LOST', 'The connection to the host is lost'));
    this.change('lost');
    if (code === socketClosings.forgotten) this.means.reload();
    else void this.connectLater();
  }

  private async connectLater(): Promise<void> {
    const broken = this.socket;
    await this.means.wait(this.delayMs);
    this.delayMs = Math.min(this.delayMs * 2, LONGEST_DELAY_MS);
    const isRefused = await this.isRefused();
    if (this.socket !== broken) return;
    // The host was started anew, and its answer to the page says how to come in again.
    if (isRefused) this.means.reload();
    else this.connect();
  }

  /** Whether a host answers that doesn't know this page: a socket would only say that it broke. */
  private async isRefused(): Promise<boolean> {
    try {
      return (await this.means.fetch('/', { cache: 'no-store' })).status === 403;
    } catch {
      return false;
    }
  }

  private change(state: HostConnectionState): void {
    if (state === this.state) return;
    this.state = state;
    for (const listener of this.listeners) listener(state);
  }
}

function socketChannel(socket: WebSocket): WireChannel {
  return {
    post: (message) => socket.send(toWireMessage(message)),
    on: (listener) =>
      socket.addEventListener('message', ({ data }: MessageEvent<string | ArrayBuffer>) => {
        listener(fromWireMessage(data));
      }),
  };
}
