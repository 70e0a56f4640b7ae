import { expect, test } from 'vitest';
import { sourceOf } from '../../sources/testing/source_of.ts';
import { candidateOf } from '../candidates/testing/candidate_of.ts';
import { SearchProgress } from './search_progress.ts';
import type { TitleStreamCandidates } from './title_stream_candidates.ts';

const ranking = { rules: [], locale: 'en', priorities: new Map() } as const;

test('a source keeps what the search before found until it has answered this one', () => {
  const shown: (readonly string[])[] = [];
  const lastFound = ['home', 'evening', 'deleted'].map((sourceId) => ({
    sourceName: sourceId,
    candidates: [candidateOf('film', { sourceId })],
  }));
  const [home, evening] = [sourceOf('home'), sourceOf('evening')];
  const tell = ({ groups }: TitleStreamCandidates) =>
    shown.push(groups.map(({ sourceName }) => sourceName));
  const progress = new SearchProgress([home, evening], [], ranking, tell, lastFound);
  progress.finish([home]);
  progress.finish([evening]);
  expect(shown).toEqual([['home', 'evening'], ['evening'], []]);
});

test('a later look into the index that knows less takes nothing from a source', () => {
  let shown: TitleStreamCandidates | undefined;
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
