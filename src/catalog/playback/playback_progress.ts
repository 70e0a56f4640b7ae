import type { PlaybackRequest } from './playback_request.ts';

export const SHORTEST_TITLE_MS = 60_000;
/** What has played for longer is the title, whatever its length says. */
export const LONGEST_NOTICE_MS = 300_000;

/** What a player tells of a playback. Positions and durations are milliseconds. */
export interface PlaybackProgress {
  readonly position: number;
  readonly duration?: number;
  readonly completed: boolean;
  /** The viewer went back since the last report. */
  readonly rewound: boolean;
}

type Resumed = Pick<PlaybackRequest, 'resumePosition'>;

/**
 * Some panels show a notice in place of a title, like "too many connections". It is short, or ends before
 * the place where the viewer was.
 */
export function isNotice({ resumePosition = 0 }: Resumed, duration = 0): boolean {
  return duration > 0 && (duration < SHORTEST_TITLE_MS || duration <= resumePosition);
}

/** Whether an end is that of the title: without a known length the line may just have broken off. */
export function endsTitle(request: Resumed, duration = 0): boolean {
  return duration > 0 && !isNotice(request, duration);
}
