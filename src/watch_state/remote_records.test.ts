/*
 * Checks how progress and favourites are translated from the backend's JSON, and how progress is
 * translated back. Expected records come from progressOf and favoriteOf, so each test spells out
 * only what differs from their defaults.
 */
import { expect, test } from 'vitest';
import { readRemoteFavorite } from './remote_favorite.ts';
import { progressSyncIdentity, readRemoteProgress, remoteProgressData } from './remote_progress.ts';
import { favoriteOf, progressOf } from './testing/records.ts';

test('progress from the backend arrives in whole seconds, with what is missing filled in', () => {
  const json = {
    id: 'r1',
    media_type: 'episode',
    content_id: '1399',
    season_number: 1,
    episode_number: 2,
    position_seconds: 12.9,
    completed: 'true',
    updated_at: 'device 12',
    content: { title: '', rating: 8 },
  };
  // The comparison ignores undefined members, so an unknown duration need not be listed. The text
  // 'true' leaves completed at the false of progressOf, and 'device 12' is no time, which gives
  // the epoch.
  expect(readRemoteProgress(json)).toEqual(
    progressOf('1399', {
      remoteId: 'r1',
      identity: {
        provider: 'tmdb',
        mediaType: 'episode',
        contentId: '1399',
        seasonNumber: 1,
        episodeNumber: 2,
      },
      positionMs: 12_000,
      updatedAt: new Date(0),
      snapshot: { title: '1399', provider: 'tmdb', mediaType: 'tv', rating: 8 },
    }),
  );
  // A value of the wrong type is refused with an error, whereas a missing one is filled in or left
  // out.
  expect(() => readRemoteProgress({ ...json, content: { year: 1999 } })).toThrow(TypeError);
});

test('progress of a film is sent in whole seconds and without an episode', () => {
  const film = progressOf('603', { positionMs: 59_900, durationMs: 7_200_500, lastSourceId: 's' });
  // The parts stand in alphabetical order whatever order they were given in, and the undefined
  // season and episode do not appear.
  expect(progressSyncIdentity(film.identity).key).toBe(
    'content_id=603|media_type=movie|provider=tmdb',
  );
  expect(remoteProgressData(film)).toEqual({
    season_number: null,
    episode_number: null,
    position_seconds: 59,
    duration_seconds: 7200,
    completed: false,
    generation: 0,
    last_source_id: 's',
    last_source_name: null,
    last_candidate_id: null,
  });
});

test('a favourite from the backend is shown by its id until more is known', () => {
  const json = { content_id: 'c1', provider: 'live', media_type: 'live', created_at: 'yesterday' };
  // The unreadable created_at comes out as undefined, which equals the missing createdAt here. The
  // missing updated_at becomes the epoch.
  expect(readRemoteFavorite(json)).toEqual(
    favoriteOf('c1', {
      provider: 'live',
      mediaType: 'live',
      updatedAt: new Date(0),
      syncState: 'synced',
      snapshot: { title: 'c1', provider: 'live', mediaType: 'movie' },
    }),
  );
});
