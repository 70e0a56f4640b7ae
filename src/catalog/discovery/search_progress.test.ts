import { expect, test } from 'vitest';
import { candidateOf } from '../candidates/testing/candidate_of.ts';
import { SearchProgress } from './search_progress.ts';
import type { TitleStreamCandidates } from './title_stream_candidates.ts';

test('a later look into the index that knows less takes nothing from a source', () => {
  let shown: TitleStreamCandidates | undefined;
  const ranking = { rules: [], locale: 'en', priorities: new Map() } as const;
  const progress = new SearchProgress([], [], ranking, (found) => {
    shown = found;
  });
  const byName = { matchKind: 'titleFallback', confidence: 0.85 } as const;
  progress.addIndexed([candidateOf('film'), candidateOf('copy')]);
  progress.addIndexed([candidateOf('film', byName), candidateOf('another', byName)]);
  progress.finish([]);
  const candidates = shown?.groups.flatMap((group) => group.candidates);
  expect(candidates?.map(({ id, matchKind }) => [id, matchKind])).toEqual([
    ['copy', 'tmdbExact'],
    ['film', 'tmdbExact'],
    ['another', 'titleFallback'],
  ]);
});
