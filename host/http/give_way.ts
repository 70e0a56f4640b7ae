import type { IncomingMessage } from 'node:http';
import { setTimeout as wait } from 'node:timers/promises';

/** 50 MB within the hour that a list may take. Servers hang up on whoever reads next to nothing. */
const SLOW_BYTES_PER_MS = 16;
const LOOK_EVERY_MS = 250;

/** Hands on what arrives of an answer, but slowly while something that plays lacks data. */
export async function* givingWay(
  answer: IncomingMessage,
  chunks: AsyncIterable<Buffer>,
  lacksData: () => Promise<boolean>,
): AsyncGenerator<Buffer> {
  let freeUntil = 0;
  for await (const chunk of chunks) {
    yield chunk;
    let restMs = chunk.length / SLOW_BYTES_PER_MS;
    while (restMs > 0 && performance.now() >= freeUntil && !answer.destroyed) {
      if (await lacksData()) await wait(Math.min(restMs, LOOK_EVERY_MS));
      else freeUntil = performance.now() + LOOK_EVERY_MS;
      restMs -= LOOK_EVERY_MS;
    }
  }
}
