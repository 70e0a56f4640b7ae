import type { IncomingMessage } from 'node:http';
import { setTimeout as wait } from 'node:timers/promises';

const LOOK_EVERY_MS = 250;
/** Bytes until the next look. Servers hang up on whoever takes next to nothing for half a minute. */
const SMALL_SHARE = 8192;
const GROWTH = 1.2;
/** So many looks in a row. Then the line may be weak, and what is taken from it shows only seconds later. */
const LONG_LACK = 24;
const GROWTH_AFTER_LONG_LACK = 1.05;

/**
 * Hands on what arrives of an answer, but slowly while something that plays lacks data. Afterwards it gets faster step
 * by step: at full speed the system would load megabytes ahead, which take a weak line for seconds.
 */
export async function* givingWay(
  answer: Pick<IncomingMessage, 'destroyed'>,
  chunks: AsyncIterable<Buffer>,
  lacksData: () => Promise<boolean>,
): AsyncGenerator<Buffer> {
  let share = Infinity;
  let nextShare = SMALL_SHARE;
  let left = share;
  let lookAt = 0;
  let lackingLooks = 0;
  for await (const chunk of chunks) {
    yield chunk;
    left -= chunk.length;
    while ((left < 0 || performance.now() >= lookAt) && !answer.destroyed) {
      if (left < 0) await wait(lookAt - performance.now());
      if (!(await lacksData())) {
        const growth = lackingLooks < LONG_LACK ? GROWTH : GROWTH_AFTER_LONG_LACK;
        share = Math.max(share * growth, nextShare);
      } else if (share > SMALL_SHARE) {
        // On a good line a channel may lack data before each of its parts.
        nextShare = share === Infinity ? SMALL_SHARE : share / 2;
        share = SMALL_SHARE;
        lackingLooks = 1;
      } else {
        lackingLooks++;
      }
      left = Math.min(left, 0) + share;
      lookAt = performance.now() + LOOK_EVERY_MS;
    }
  }
}
