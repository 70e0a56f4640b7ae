import type { StreamCandidate } from '../candidates/stream_candidate.ts';

/** What has been found of a title so far. */
export interface TitleStreamCandidates {
  /** In any order: whoever offers or plays them ranks them. */
  readonly candidates: readonly StreamCandidate[];
  readonly totalSources: number;
  readonly searchedSources: number;
  readonly pendingSourceIds: readonly string[];
  /** The pending ones that can't answer before they were read for the first time, which may take minutes. */
  readonly unreadSourceIds: readonly string[];
  /** No source is pending. */
  readonly complete: boolean;
}

/** Whether all sources that can answer now have done so. */
export function haveAllAnswered({
  pendingSourceIds,
  unreadSourceIds,
}: Pick<TitleStreamCandidates, 'pendingSourceIds' | 'unreadSourceIds'>): boolean {
  return pendingSourceIds.length === unreadSourceIds.length;
}
