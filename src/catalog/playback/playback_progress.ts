import type { PlaybackRequest } from './playback_request.ts';

export const SHORTEST_TITLE_MS = 60_000;
/** What has played for longer is the title, whatever its length says. */
export const LONGEST_NOTICE_MS = 300_000;
/** Cuts differ, and the film database errs: only what is that much shorter than its title is another thing. */
const NOTICE_SHARE = 0.1;

/** What a player tells of a playback. Positions and durations are milliseconds. */
export interface PlaybackProgress {
  readonly position: number;
  readonly duration?: number;
  readonly completed: boolean;
  /** The viewer went back since the last report. */
  readonly rewound: boolean;
}

type KnownTitle = Pick<PlaybackRequest, 'resumePosition' | 'runningTime'>;

/**
 * Some panels and addons show a notice in place of a title, like "too many connections" or "downloading". It is
 * short, far too short for its title, or ends before the place where the viewer was.
 */
export function isNotice(
  { resumePosition = 0, runningTime = 0 }: KnownTitle,
  duration = 0,
): boolean {
  const farTooShort = Math.min(runningTime * NOTICE_SHARE, LONGEST_NOTICE_MS);
  const shortest = Math.max(farTooShort, SHORTEST_TITLE_MS);
  return duration > 0 && (duration < shortest || duration <= resumePosition);
}

/** Whether an end is that of the title: without a known length the line may just have broken off. */
export function endsTitle(request: KnownTitle, duration = 0): boolean {
  return duration > 0 && !isNotice(request, duration);
}
