import { NegativePositionError } from '../core/errors/value_validation_errors.ts';

const SHORTEST_END_MS = 120_000;
const LONGEST_END_MS = 300_000;
const REWOUND_MS = 30_000;

/** What positions tell; in milliseconds, and never negative. */
export const PlaybackPosition = {
  check(position: number): number {
    if (position < 0) throw new NegativePositionError();
    return position;
  },

  /** Who has come so far has seen it. Of a film shorter than the shortest end, its last tenth. */
  isInEndWindow(position: number, duration: number | undefined): boolean {
    if (!duration) return false;
    const threshold = watchedThreshold(duration);
    return duration - position <= (duration > threshold ? threshold : tenthOf(duration));
  },

  /** Too far back to be chance. */
  isRewoundFrom(position: number, stored: number): boolean {
    return position < stored - REWOUND_MS;
  },
};

/** How much at the end of a title may be left out: a tenth, from two to five minutes. */
export function watchedThreshold(duration: number | undefined): number {
  if (!duration || duration < 0) return LONGEST_END_MS;
  return Math.min(Math.max(tenthOf(duration), SHORTEST_END_MS), LONGEST_END_MS);
}

/** Who plays a finished title anew has to be past its opening and in its first half: else it was a glance. */
export function canRestartCompleted(position: number, duration: number | undefined): boolean {
  if (position < watchedThreshold(duration)) return false;
  return !duration || position * 2 <= duration;
}

function tenthOf(duration: number): number {
  return Math.round(duration / 10);
}
