/*
 * Works out when the card for the next episode appears and when that episode starts. Too short an
 * episode gets no plan; otherwise a plan for the very end is the fallback, and the offset replaces
 * it when timing, length and share allow.
 */
import type { EpisodeEndOffset } from '../../../core/settings/episode_end_offset.ts';
import type { NextEpisodeTiming } from '../../../core/settings/setting_choices.ts';

const SHORTEST_MS = 60_000;
const SHORTEST_WITH_OFFSET_MS = 300_000;
const CARD_BEFORE_END_MS = 30_000;
const CARD_BEFORE_OFFSET_MS = 10_000;
const EARLIEST_SHARE = 0.75;

/** In milliseconds from the beginning of the episode. */
export interface UpNextPlan {
  readonly cardAt: number;
  readonly nextAt: number;
}

/** When an episode announces the next one, and when that one starts. */
export function planUpNext(
  duration: number,
  offset: EpisodeEndOffset,
  timing: NextEpisodeTiming,
): UpNextPlan | undefined {
  if (duration < SHORTEST_MS) return undefined;
  const atTheEnd = { cardAt: duration - CARD_BEFORE_END_MS, nextAt: duration };
  if (timing === 'end' || duration < SHORTEST_WITH_OFFSET_MS) return atTheEnd;
  const nextAt = duration - offsetDuration(offset, duration);
  // With 600 s off 30:00 the start would be 20:00, before the 75% mark at 22:30, so the end plan
  // stands.
  if (nextAt < Math.round(duration * EARLIEST_SHARE)) return atTheEnd;
  return { cardAt: nextAt - CARD_BEFORE_OFFSET_MS, nextAt };
}

function offsetDuration({ value, isPercent }: EpisodeEndOffset, duration: number): number {
  return isPercent ? Math.trunc((duration * value) / 100) : value * 1000;
}
