/*
 * Checks when a title still has to be looked up, by putting the same snapshot through the rule for
 * progress and the one for favourites.
 */
import { expect, test } from 'vitest';
import type { ContentSnapshot } from './content_snapshot.ts';
import { needsFavoriteEnrichment, needsProgressEnrichment } from './snapshot_quality.ts';
import { favoriteOf, progressOf } from './testing/records.ts';

// The booleans are the answers for progress and for favourites, in that order. They differ for a
// text alone, which is enough for progress but not for a favourite.
test.each<[string, Partial<ContentSnapshot>, boolean, boolean]>([
  ['named by its id', { title: '603', backdrop: 'b' }, true, true],
  ['without a picture or a text', { title: 'Film' }, true, true],
  ['with a text alone', { title: 'Film', overview: 'o' }, false, true],
  ['with a picture', { title: 'Film', poster: 'p' }, false, false],
])('a title %s is looked up where it is needed', (_, shown, progress, favorite) => {
  const snapshot = { title: '', provider: 'tmdb', mediaType: 'movie', ...shown };
  expect(needsProgressEnrichment(progressOf('603', { snapshot }))).toBe(progress);
  expect(needsFavoriteEnrichment(favoriteOf('603', { snapshot }))).toBe(favorite);
  expect(needsFavoriteEnrichment(favoriteOf('603', { snapshot, provider: 'live' }))).toBe(false);
});
