/*
 * Pins the words that headlineTexts derives from a request. Rows overlay changes on a request
 * titled 'stream', so 'stream' in a result shows that the request's own title was the fallback.
 */
import { expect, test } from 'vitest';
import { requestFor } from '../testing/player_stage.ts';
import { headlineTexts } from './headline_texts.ts';

const identity = {
  provider: 'tmdb',
  mediaType: 'episode',
  contentId: 'tv:1',
  seasonNumber: 2,
  episodeNumber: 5,
};
const harbour = { title: ' Harbour ', provider: 'tmdb', mediaType: 'tv' };

test.each([
  [{ mediaInfo: harbour }, 'Harbour', undefined],
  [{}, 'stream', undefined],
  [{ identity, mediaInfo: harbour, episodeTitle: 'The Lamp' }, 'Harbour', 'S2 E5', 'The Lamp'],
  [{ identity, mediaInfo: harbour }, 'Harbour', 'S2 E5', 'stream'],
  [{ identity, mediaInfo: harbour, title: 'harbour' }, 'Harbour', 'S2 E5'],
  [{ identity, mediaInfo: harbour, title: 'EN - Harbour S02 E05 720p' }, 'Harbour', 'S2 E5'],
  [{ identity }, 'stream', 'S2 E5'],
])('%j is called %s, %s, %s', (changes, title, episodeTag?: string, episodeTitle?: string) => {
  // toEqual treats an undefined property as absent, so rows without an episode pass although the
  // function then returns a title alone.
  expect(headlineTexts(requestFor('stream', changes))).toEqual({ title, episodeTag, episodeTitle });
});
