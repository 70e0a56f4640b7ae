/*
 * Checks what `SearchProgress` publishes as sources answer, fail or are looked up twice. Each test
 * collects the published results through a callback, feeds in candidates and then calls `finish`,
 * since adding alone shows nothing. Several start from the results of an earlier search.
 */
import { expect, test } from 'vitest';
import { sourceOf } from '../../sources/testing/source_of.ts';
import { candidateOf } from '../candidates/testing/candidate_of.ts';
import { SearchProgress } from './search_progress.ts';
import type { TitleStreamCandidates } from './title_stream_candidates.ts';

test('a source keeps what the search before found until it has answered this one', () => {
  const shown: (readonly string[])[] = [];
  const lastFound = ['home', 'evening', 'deleted'].map((sourceId) =>
    candidateOf('film', { sourceId }),
  );
  const [home, evening] = [sourceOf('home'), sourceOf('evening')];
  const tell = ({ candidates }: TitleStreamCandidates) =>
    shown.push(candidates.map(({ sourceId }) => sourceId));
  const progress = new SearchProgress([home, evening], [], undefined, tell, lastFound);
  progress.finish([home]);
  progress.finish([evening]);
  // The first list is published by the constructor itself. It lacks "deleted", which is no source
  // of this search, and each `finish` then drops the rows of the source that has answered with
  // nothing.
  expect(shown).toEqual([['home', 'evening'], ['evening'], []]);
});

test('an addon that fails while its title is searched again keeps its streams', () => {
  const lastFound = ['dead', 'evening'].map((sourceId) => candidateOf('film', { sourceId }));
  const addons = [sourceOf('dead'), sourceOf('evening')];
  let shown: TitleStreamCandidates | undefined;
  const tell = (found: TitleStreamCandidates) => void (shown = found);
  const progress = new SearchProgress(addons, [], undefined, tell, lastFound);
  // This has to come before `finish`: once a source is no longer pending, its former streams are
  // shown only if they were added as an answer.
  progress.keepLast({ id: 'dead' });
  progress.finish(addons);
  expect(shown).toMatchObject({ candidates: [{ sourceId: 'dead' }], complete: true });
});

test('a stream keeps its row when its addon has another order by now', () => {
  const streamsOf = (...names: string[]) =>
    names.map((name, place) => {
      const origin = {
        sourceId: 's1',
        type: 'movie',
        titleId: 'tt1',
        title: 'Lamp',
        name,
        at: 0,
      } as const;
      return candidateOf(`place ${place}`, { label: name, origin });
    });
  const lastFound = streamsOf('a', 'b', 'c');
  let shown: TitleStreamCandidates | undefined;
  const tell = (found: TitleStreamCandidates) => void (shown = found);
  const progress = new SearchProgress([sourceOf('s1')], [], undefined, tell, lastFound);
  // "a" and "c" get back places 0 and 2. That leaves the ids "place 1" and "place 3", which go to
  // "new" and "newer" in this order.
  progress.addAnswer(streamsOf('new', 'c', 'a', 'newer'));
  progress.finish([sourceOf('s1')]);
  const rows = shown?.candidates.map(({ id, label }) => [label, id]);
  // Compared as maps because the order of the rows doesn't matter here, only which id each label
  // has.
  expect(new Map(rows as [string, string][])).toEqual(
    new Map([
      ['a', 'place 0'],
      ['c', 'place 2'],
      ['new', 'place 1'],
      ['newer', 'place 3'],
    ]),
  );
});

test('a later look into the index that knows less takes nothing from a source', () => {
  let shown: TitleStreamCandidates | undefined;
  const progress = new SearchProgress([], [], undefined, (found) => {
    shown = found;
  });
  const byName = { matchKind: 'titleFallback', confidence: 0.85 } as const;
  progress.addIndexed([candidateOf('film'), candidateOf('copy')]);
  // The weaker "film" doesn't replace the exact one, "copy" stays though this look lacks it, and
  // "another" is added.
  progress.addIndexed([candidateOf('film', byName), candidateOf('another', byName)]);
  // No source is named, but the added candidates are news enough to publish.
  progress.finish([]);
  expect(shown?.candidates.map(({ id, matchKind }) => [id, matchKind])).toEqual([
    ['film', 'tmdbExact'],
    ['copy', 'tmdbExact'],
    ['another', 'titleFallback'],
  ]);
});
