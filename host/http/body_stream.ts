import type { IncomingMessage } from 'node:http';
import { pipeline } from 'node:stream';
import { ReadableStream } from 'node:stream/web';
import { createGunzip } from 'node:zlib';
import { givingWay } from './give_way.ts';
import { startLimit, TimeoutError } from './time_limit.ts';

const MINUTE_MS = 60_000;
/** Any line that can be used at all brings more in a minute. */
const MIN_MINUTE_BYTES = 16 * 1024;

interface BodyOptions {
  readonly chunkMs: number;
  readonly gunzip: boolean;
  /** Given for a body that gives way to what plays. */
  readonly lacksData?: () => Promise<boolean>;
  /** Called once, when the body is read, broken or no longer wanted. */
  readonly onEnd: () => void;
}

/** The body of an answer, read from the network only as fast as somebody takes it. */
export function bodyStream(answer: IncomingMessage, options: BodyOptions): ReadableStream {
  const { chunkMs, gunzip, lacksData, onEnd } = options;
  // A connection can break while nobody reads; the next read tells it.
  answer.on('error', () => {});
  answer.once('close', onEnd);
  const fast = limitedChunks(answer, chunkMs);
  const arriving = lacksData ? givingWay(answer, fast, lacksData) : fast;
  const chunks = gunzip ? unpacked(arriving) : arriving;

  return new ReadableStream({
    type: 'bytes',
    async pull(controller) {
      try {
        const next = await chunks.next();
        if (next.done) {
          controller.close();
          controller.byobRequest?.respond(0);
        } else {
          // The stream takes the memory over, and Node's buffers share theirs.
          controller.enqueue(new Uint8Array(next.value));
        }
      } catch (error) {
        answer.destroy();
        throw error;
      }
    },
    async cancel() {
      answer.destroy();
      await chunks.return(undefined).catch(() => {});
    },
  });
}

async function* limitedChunks(answer: IncomingMessage, chunkMs: number): AsyncGenerator<Buffer> {
  const chunks = answer[Symbol.asyncIterator]() as AsyncIterator<Buffer>;
  // Whoever waits longer than that for a part expects a quiet line.
  const trickle = chunkMs > MINUTE_MS ? undefined : new TrickleWatch();
  for (;;) {
    // Runs only while somebody waits: a slow reader is no slow server.
    const endLimit = startLimit(chunkMs, 'The next part', (error) => answer.destroy(error));
    const askedAt = performance.now();
    const next = await chunks.next().finally(endLimit);
    if (next.done) return;
    trickle?.add(next.value.length, performance.now() - askedAt);
    yield next.value;
  }
}

/** A server that sends a few bytes now and then would hold up whatever waits for its end. */
class TrickleWatch {
  private bytes = 0;
  private waitedMs = 0;

  add(bytes: number, waitedMs: number): void {
    this.bytes += bytes;
    this.waitedMs += waitedMs;
    if (this.waitedMs < MINUTE_MS) return;
    if (this.bytes < MIN_MINUTE_BYTES) throw new TimeoutError('Next to nothing came for a minute.');
    this.bytes = 0;
    this.waitedMs = 0;
  }
}

async function* unpacked(chunks: AsyncGenerator<Buffer>): AsyncGenerator<Buffer> {
  const first = await chunks.next();
  // An empty body is no broken one.
  if (first.done) return;
  async function* all(): AsyncGenerator<Buffer> {
    yield first.value as Buffer;
    yield* chunks;
  }
  // Its failure comes out of the iterator as well.
  yield* pipeline(all(), createGunzip(), () => {});
}
