import { afterEach, beforeEach, expect, test } from 'vitest';
import { userScopeReaderProvider } from '../../core/session/user_scope.ts';
import { overrideValue } from '../../platform/providers/providers.ts';
import { playbackProgressRepositoryProvider } from '../../watch_state/playback_progress_repository.ts';
import { progressOf } from '../../watch_state/testing/records.ts';
import { createStreamsWorld, type StreamsWorld } from '../testing/streams_world.ts';
import { watchedEpisodesProvider } from './watched_episodes.ts';

const anna = { accountId: 'anna', profileId: 'kids' };

let world: StreamsWorld;
beforeEach(async () => {
  world = await createStreamsWorld([overrideValue(userScopeReaderProvider, async () => anna)]);
});
afterEach(() => world.end());

test.each([
  ['salt path part 2', 2, 1],
  ['salt path', 1, undefined],
])('what was seen of "%s" is in season %i', async (name, seasonNumber, keptSeason) => {
  await world.addTitles('list', ['Salt Path S01E03', 'Salt Path Part 2 E03']);
  const contentId = `local:m3u_series_list_${name}_`;
  const series = { provider: 'local', mediaType: 'episode', contentId };
  const identity = { ...series, seasonNumber: 1, episodeNumber: 3 };
  const progress = world.providers.read(playbackProgressRepositoryProvider);
  await progress.store(anna, [progressOf('', { identity })]);
  const [watched] = await world.providers.read(watchedEpisodesProvider(series).future);
  expect(watched?.identity).toEqual({ ...identity, seasonNumber });
  expect(watched?.keptSeason).toBe(keptSeason);
});

test('an episode that is kept in both seasons is where it was seen last', async () => {
  await world.addTitles('list', ['Salt Path Part 2 E03']);
  const contentId = 'local:m3u_series_list_salt path part 2_';
  const series = { provider: 'local', mediaType: 'episode', contentId };
  const third = (seasonNumber: number) => ({ ...series, seasonNumber, episodeNumber: 3 });
  const before = { completed: true, updatedAt: new Date('2026-12-20T19:00:00Z') };
  await world.providers
    .read(playbackProgressRepositoryProvider)
    .store(anna, [
      progressOf('', { identity: third(1), ...before }),
      progressOf('', { identity: third(2), positionMs: 90_000 }),
    ]);
  const watched = await world.providers.read(watchedEpisodesProvider(series).future);
  expect(watched).toMatchObject([{ positionMs: 90_000, keptSeason: 2 }]);
});
