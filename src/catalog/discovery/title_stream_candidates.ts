import type { StreamCandidate } from '../candidates/stream_candidate.ts';

/** What has been found of a title so far, source by source. */
export interface TitleStreamCandidates {
  readonly groups: readonly SourceCandidates[];
  readonly totalSources: number;
  readonly searchedSources: number;
  readonly pendingSourceIds: readonly string[];
  /** The pending ones that can't answer before they were read for the first time, which may take minutes. */
  readonly unreadSourceIds: readonly string[];
  /** No source is pending. */
  readonly complete: boolean;
}

export interface SourceCandidates {
  readonly sourceName: string;
  /** Never empty, best first. */
  readonly candidates: readonly StreamCandidate[];
}

/** Whether all sources that can answer now have done so. */
export function haveAllAnswered({
  pendingSourceIds,
  unreadSourceIds,
}: Pick<TitleStreamCandidates, 'pendingSourceIds' | 'unreadSourceIds'>): boolean {
  return pendingSourceIds.length === unreadSourceIds.length;
}
