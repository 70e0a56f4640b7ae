/*
 * Decides whether a position is told now: a rewind or first report goes at once, others wait.
 */
import { isWithin } from '../../../core/environment/clock.ts';

const SAVE_EVERY_MS = 12_000;

interface LastReport {
  readonly position: number;
  readonly time: number;
}

/** Whether a position is worth telling. All times are milliseconds. */
export function progressSaveDue(
  last: LastReport | undefined,
  now: number,
  position: number,
  rewound: boolean,
): boolean {
  if (rewound || !last) return true;
  // 61_200 and 61_900 both floor to 61, so the second is not told.
  if (Math.floor(position / 1000) === Math.floor(last.position / 1000)) return false;
  return !isWithin(SAVE_EVERY_MS, last.time, now);
}
