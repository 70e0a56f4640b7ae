import { once } from 'node:events';
import type { IncomingHttpHeaders, IncomingMessage, ServerResponse } from 'node:http';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { buffer } from 'node:stream/consumers';
import { pipeline } from 'node:stream/promises';
import { setTimeout as wait } from 'node:timers/promises';

export interface ReceivedRequest {
  readonly method: string;
  /** The wording of the request line. */
  readonly target: string;
  readonly path: string;
  readonly query: URLSearchParams;
  readonly headers: IncomingHttpHeaders;
  readonly body: Buffer;
  /** Aborted when the connection closes, or the answer has been sent. */
  readonly ended: AbortSignal;
}

export interface Answer {
  readonly status?: number;
  readonly headers?: Readonly<Record<string, string | string[]>>;
  readonly body?: string | Uint8Array | AsyncIterable<Uint8Array>;
}

export type Answering = Answer | ((request: ReceivedRequest) => Answer | Promise<Answer>);

/** What goes wrong on the way, whatever the partner would have answered. */
export interface Trouble {
  /** Closes the connection instead of answering. */
  readonly hangUp?: boolean;
  /** Answers with this instead. */
  readonly answer?: Answer;
  readonly redirectTo?: string;
  /** The partner gets to the request only when this has ended. */
  readonly takenAfter?: Promise<unknown>;
  /** Before the head of the answer. */
  readonly delayMs?: number;
  /** Sends the second half of the body only when this has ended. */
  readonly until?: Promise<unknown>;
  /** Breaks the connection off after that many bytes of the body. */
  readonly breakOffAfter?: number;
  readonly bytesPerSecond?: number;
  /** How many requests go well before; none, when absent. */
  readonly after?: number;
  /** How many requests it hits; all, when absent. */
  readonly times?: number;
}

type Path = string | RegExp;

const SLICES_PER_SECOND = 20;

/** Of all servers so far: the app still knows what one that is gone has answered there. */
const origins = new Set<string>();

/** A partner's server on loopback: it logs who asks, and fails on demand. */
export class StandInServer {
  readonly requests: ReceivedRequest[] = [];
  private readonly routes: { path: Path; answering: Answering }[] = [];
  private troubles: { path: Path; trouble: Trouble; spared: number; left: number }[] = [];
  private readonly server = createServer((request, response) => {
    this.handle(request, response).catch((error: unknown) => {
      response.destroy();
      // A partner that fails by mistake must not look like one that fails on demand.
      if (!isGone(error)) console.error(`${request.method} ${request.url}:`, error);
    });
  });

  /** Listens on the port if it is free, on any other if not. */
  static async start(port = 0): Promise<StandInServer> {
    const started = new StandInServer();
    try {
      await started.listen(port);
    } catch {
      await started.listen(0);
    }
    if (port !== 0 || !origins.has(started.origin)) {
      origins.add(started.origin);
      return started;
    }
    const next = await StandInServer.start();
    await started.close();
    return next;
  }

  get origin(): string {
    return `http://127.0.0.1:${(this.server.address() as AddressInfo).port}`;
  }

  /** The first route that fits a path answers. */
  serve(path: Path, answering: Answering): this {
    this.routes.push({ path, answering });
    return this;
  }

  /** Makes a path fail from now on; the answer makes it work again. */
  disturb(path: Path, trouble: Trouble): () => void {
    const { after: spared = 0, times: left = Infinity } = trouble;
    const entry = { path, trouble, spared, left };
    this.troubles.unshift(entry);
    return () => {
      this.troubles = this.troubles.filter((other) => other !== entry);
    };
  }

  /** Stops the next answer, or this one instead, in the middle of its body; what it returns lets it go on. */
  hold(path: Path, answer?: Answer): () => void {
    let goOn = (): void => undefined;
    const until = new Promise<void>((resolve) => {
      goOn = resolve;
    });
    this.disturb(path, { until, answer, times: 1 });
    return goOn;
  }

  /** Keeps the next request from being taken; what it returns lets it in. */
  holdBack(path: Path): () => void {
    let letIn = (): void => undefined;
    const takenAfter = new Promise<void>((resolve) => {
      letIn = resolve;
    });
    this.disturb(path, { takenAfter, times: 1 });
    return letIn;
  }

  requestsTo(path: Path): ReceivedRequest[] {
    return this.requests.filter((request) => fits(path, request.path));
  }

  /** Open connections, used or kept. */
  async connections(): Promise<number> {
    return new Promise((resolve, reject) => {
      this.server.getConnections((error, count) => (error ? reject(error) : resolve(count)));
    });
  }

  async close(): Promise<void> {
    this.server.close();
    this.server.closeAllConnections();
    if (this.server.listening) await once(this.server, 'close');
  }

  private async listen(port: number): Promise<void> {
    this.server.listen(port, '127.0.0.1');
    await once(this.server, 'listening');
  }

  private async handle(incoming: IncomingMessage, response: ServerResponse): Promise<void> {
    const ending = new AbortController();
    response.once('close', () => ending.abort());
    const request = await received(incoming, ending.signal);
    this.requests.push(request);
    const trouble = this.troubleFor(request.path);
    await trouble.takenAfter;
    if (trouble.delayMs) await wait(trouble.delayMs);
    if (trouble.hangUp) response.destroy();
    else
      await send(response, trouble.answer ?? redirect(trouble) ?? (await this.answer(request)), {
        ...trouble,
        headOnly: request.method === 'HEAD',
      });
  }

  private async answer(request: ReceivedRequest): Promise<Answer> {
    const route = this.routes.find(({ path }) => fits(path, request.path));
    if (!route) return { status: 404, body: 'Not found' };
    return typeof route.answering === 'function' ? await route.answering(request) : route.answering;
  }

  private troubleFor(path: string): Trouble {
    const entry = this.troubles.find(
      (other) => other.left > 0 && fits(other.path, path) && other.spared-- <= 0,
    );
    if (entry) entry.left--;
    return entry?.trouble ?? {};
  }
}

function fits(path: Path, asked: string): boolean {
  return typeof path === 'string' ? path === asked : path.test(asked);
}

function isGone(error: unknown): boolean {
  if (error instanceof AggregateError) return error.errors.every(isGone);
  const codes = ['ERR_STREAM_PREMATURE_CLOSE', 'ECONNRESET', 'EPIPE', 'ERR_STREAM_UNABLE_TO_PIPE'];
  return (
    error instanceof BrokenOffError ||
    (error instanceof Error && error.name === 'AbortError') ||
    (error instanceof Error && 'code' in error && codes.includes(String(error.code)))
  );
}

async function received(incoming: IncomingMessage, ended: AbortSignal): Promise<ReceivedRequest> {
  const target = incoming.url ?? '/';
  const [path = '/', query] = target.split('?');
  return {
    method: incoming.method ?? 'GET',
    target,
    path,
    query: new URLSearchParams(query),
    headers: incoming.headers,
    body: await buffer(incoming),
    ended,
  };
}

function redirect({ redirectTo }: Trouble): Answer | undefined {
  return redirectTo === undefined ? undefined : { status: 302, headers: { location: redirectTo } };
}

async function send(
  response: ServerResponse,
  { status = 200, headers = {}, body = '' }: Answer,
  trouble: Trouble & { headOnly: boolean },
): Promise<void> {
  const isWhole = typeof body === 'string' || body instanceof Uint8Array;
  const length = isWhole ? { 'content-length': String(Buffer.byteLength(body)) } : {};
  response.writeHead(status, { ...length, ...headers });
  if (!isWhole) response.flushHeaders();
  const chunks = trouble.headOnly ? [] : isWhole ? halves(Buffer.from(body), trouble) : body;
  await pipeline(breakOff(slowDown(chunks, trouble), trouble), response);
}

async function* halves(body: Buffer, { until }: Trouble): AsyncGenerator<Uint8Array> {
  const middle = until ? Math.ceil(body.length / 2) : body.length;
  yield body.subarray(0, middle);
  await until;
  if (middle < body.length) yield body.subarray(middle);
}

async function* slowDown(
  chunks: AsyncIterable<Uint8Array> | Iterable<Uint8Array>,
  { bytesPerSecond }: Trouble,
): AsyncGenerator<Uint8Array> {
  const step = bytesPerSecond ? Math.ceil(bytesPerSecond / SLICES_PER_SECOND) : Infinity;
  for await (const chunk of chunks) {
    // Whoever waits for news is told so that the client may have gone.
    if (chunk.length === 0) yield chunk;
    for (let at = 0; at < chunk.length; at += step) {
      yield chunk.subarray(at, at + step);
      if (bytesPerSecond) await wait((1000 * step) / bytesPerSecond);
    }
  }
}

class BrokenOffError extends Error {}

async function* breakOff(
  chunks: AsyncIterable<Uint8Array>,
  { breakOffAfter = Infinity }: Trouble,
): AsyncGenerator<Uint8Array> {
  let left = breakOffAfter;
  for await (const chunk of chunks) {
    yield chunk.subarray(0, left);
    left -= chunk.length;
    if (left <= 0) {
      // What was written must leave before the connection breaks.
      await wait(20);
      throw new BrokenOffError();
    }
  }
}
