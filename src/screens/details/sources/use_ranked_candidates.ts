/*
 * Turns what the search has found so far into one ranked list, using the current ranking settings
 * and the stream chosen before.
 */
import { useMemo } from 'react';
import type { StreamCandidateList } from '../../../catalog/candidates/stream_candidate_list.ts';
import type { TitleStreamCandidates } from '../../../catalog/discovery/title_stream_candidates.ts';
import type { ChosenStream } from '../../../catalog/ranking/chosen_stream.ts';
import {
  candidateRankingProvider,
  rankStreamCandidates,
} from '../../../catalog/ranking/rank_stream_candidates.ts';
import { useProvider } from '../../../platform/providers/react.tsx';

/** The streams of all sources together, best first. */
export function useRankedCandidates(
  found: TitleStreamCandidates | undefined,
  chosen: ChosenStream | undefined,
): StreamCandidateList {
  const ranking = useProvider(candidateRankingProvider);
  // Ranks again only when one of the three inputs is a new object, so other renders get the same
  // list back. Before the first result an empty list is ranked, which spares callers a case for
  // undefined.
  return useMemo(
    () => rankStreamCandidates(found?.candidates ?? [], ranking, chosen),
    [found, ranking, chosen],
  );
}
