import type { ContentIdentity } from './content_identity.ts';
import type { ContentSnapshot } from './content_snapshot.ts';
import { canRestartCompleted, PlaybackPosition } from './playback_position.ts';
import type { PlaybackProgressRecord } from './playback_progress_record.ts';

/** Where a title was played from. */
export type LastSource = Pick<
  PlaybackProgressRecord,
  'lastSourceId' | 'lastSourceName' | 'lastCandidateId' | 'lastVersion'
>;

type PlayedStream = Pick<LastSource, 'lastCandidateId' | 'lastVersion'>;

/** How far somebody is in a film or an episode. */
export interface ProgressReport extends LastSource {
  readonly identity: ContentIdentity;
  readonly snapshot: ContentSnapshot;
  readonly positionMs: number;
  readonly durationMs?: number;
  /** Seen to its end. */
  readonly completed: boolean;
  /** The viewer went back on purpose. */
  readonly rewound?: boolean;
}

/** What becomes of a stored record; none leaves everything as it is. */
export type ProgressRule = (
  stored: PlaybackProgressRecord | undefined,
  now: Date,
) => PlaybackProgressRecord | undefined;

export function nextProgress(
  stored: PlaybackProgressRecord | undefined,
  report: ProgressReport,
  now: Date,
): PlaybackProgressRecord | undefined {
  const way = wayOf(stored, report);
  if (!way) return undefined;
  const known = isKept(stored) ? stored : undefined;
  const { identity, snapshot, completed } = report;
  return {
    ...known,
    identity,
    snapshot,
    completed,
    completedAt: completed ? now : undefined,
    positionMs: PlaybackPosition.check(report.positionMs),
    durationMs: report.durationMs ?? known?.durationMs,
    lastSourceId: report.lastSourceId ?? known?.lastSourceId,
    lastSourceName: report.lastSourceName ?? known?.lastSourceName,
    ...streamAfter(known, report),
    generation: (stored?.generation ?? 0) + (way === 'back' ? 1 : 0),
    ...changedHere(now),
  };
}

/** Whether the viewer chose by hand what a title was played from. Other devices tell of nothing else. */
export function isChoice({ lastCandidateId, lastVersion }: PlayedStream): boolean {
  return lastVersion ? lastVersion.chosen !== undefined : lastCandidateId !== undefined;
}

/** Only a choice takes the place of a choice, and no glance that of what people stayed with. */
function streamAfter(known: PlayedStream = {}, played: PlayedStream): PlayedStream {
  const { lastVersion } = played;
  const wasChosen = isChoice(known);
  const isGlance = lastVersion?.keptAt === undefined && known.lastVersion?.keptAt !== undefined;
  if (!isChoice(played) && (!lastVersion || wasChosen || isGlance)) {
    return { lastCandidateId: known.lastCandidateId, lastVersion: known.lastVersion };
  }
  const chosenBefore = wasChosen ? known.lastCandidateId : undefined;
  return { lastCandidateId: played.lastCandidateId ?? chosenBefore, lastVersion };
}

/** Which way a report leads; none when it is chance or a glance. */
function wayOf(
  stored: PlaybackProgressRecord | undefined,
  { positionMs, durationMs, completed, rewound }: ProgressReport,
): 'on' | 'back' | undefined {
  if (!stored) return 'on';
  // Perhaps the backend hasn't heard yet that it was removed, and knows a further position: that of another device, if
  // nobody had begun here.
  if (!isKept(stored)) return isLaidReady(stored) ? 'on' : 'back';
  if (completed) return 'on';
  if (stored.completed) {
    return canRestartCompleted(positionMs, durationMs ?? stored.durationMs) ? 'back' : undefined;
  }
  if (positionMs >= stored.positionMs) return 'on';
  return rewound && PlaybackPosition.isRewoundFrom(positionMs, stored.positionMs)
    ? 'back'
    : undefined;
}

/** The title begins anew, whatever other devices know. */
export const restarted: ProgressRule = (stored, now) =>
  isKept(stored)
    ? {
        ...stored,
        positionMs: 0,
        completed: false,
        completedAt: undefined,
        generation: stored.generation + 1,
        ...changedHere(now),
      }
    : undefined;

/** As if it had never been watched. */
export const removed: ProgressRule = (stored, now) =>
  isKept(stored) ? { ...stored, syncState: 'pendingDelete', updatedAt: now } : undefined;

/** As an episode waits once the one before was seen. */
export const laidReady: ProgressRule = (stored, now) => {
  const anew = restarted(stored, now);
  return anew && { ...anew, durationMs: undefined };
};

/** Nobody has begun it: of what people restarted the length is known. */
export function isLaidReady(record: PlaybackProgressRecord): boolean {
  const { identity, durationMs } = record;
  return identity.episodeNumber !== undefined && isUntouched(record) && !durationMs;
}

export function isUntouched({ completed, positionMs }: PlaybackProgressRecord): boolean {
  return !completed && positionMs === 0;
}

function isKept(stored: PlaybackProgressRecord | undefined): stored is PlaybackProgressRecord {
  return stored !== undefined && stored.syncState !== 'pendingDelete';
}

function changedHere(updatedAt: Date) {
  return { updatedAt, syncState: 'pendingUpsert', originDevice: undefined } as const;
}
