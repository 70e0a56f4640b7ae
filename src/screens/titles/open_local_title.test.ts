/*
 * Opens each local row and checks the id it lands on, when favourites and progress were saved
 * under shorter series names than the playlist now gives. Every test gets its own world with a
 * signed-in session and a selected profile. The records are written before the rows are read and
 * opened, and the id in the router's path shows which one was chosen.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { createStreamsWorld, type StreamsWorld } from '../../catalog/testing/streams_world.ts';
import { signedInSessionProvider } from '../../core/session/account_session.ts';
import { selectedProfileIdProvider } from '../../core/session/selected_profile_id.ts';
import { sessionOf } from '../../core/session/testing/session_of.ts';
import { asyncProvider, override } from '../../platform/providers/providers.ts';
import { favoritesRepositoryProvider } from '../../watch_state/favorites_repository.ts';
import { playbackProgressRepositoryProvider } from '../../watch_state/playback_progress_repository.ts';
import { favoriteOf } from '../../watch_state/testing/records.ts';
import { localSourceRowsProvider } from '../home/data/local_source_rows.ts';
import { openLocalTitle } from './open_local_title.ts';
import { openTestHome } from './testing/open_test_home.ts';

let world: StreamsWorld;
beforeEach(async () => {
  const session = override(
    signedInSessionProvider,
    asyncProvider(() => sessionOf('anna')),
  );
  world = await createStreamsWorld([session]);
  world.providers.read(selectedProfileIdProvider.notifier).select('kids');
});
afterEach(() => world.end());

/**
 * For 'tides' this gives 'local:m3u_series_list_tides_', with the same 'list' that addTitles is
 * called with.
 */
const idOf = (name: string) => `local:m3u_series_list_${name}_`;

test("a playlist's series opens with what people kept of it before its name was read better", async () => {
  await world.addTitles('list', ['SALT - TIDES S01E01', 'ALIEN - DAWN S01E01', 'Lupin S01E01']);
  const favorite = { provider: 'local', mediaType: 'tv' };
  const favorites = world.providers.read(favoritesRepositoryProvider);
  // The third name begins like the second, so Lupin has two favourites that resemble it and must
  // still open under 'lupin'.
  for (const name of ['tides', 'lupin', 'lupin saison 2']) {
    await favorites.toggle(favoriteOf(idOf(name), favorite));
  }
  // Nobody marked 'dawn' as a favourite: a saved place alone must be enough to find the id. The
  // record is of an episode, but its contentId is that of the series.
  await world.providers.read(playbackProgressRepositoryProvider).saveProgress({
    identity: {
      provider: 'local',
      mediaType: 'episode',
      contentId: idOf('dawn'),
      seasonNumber: 1,
      episodeNumber: 1,
    },
    positionMs: 600_000,
    durationMs: 3_000_000,
    completed: false,
    snapshot: { title: 'DAWN', provider: 'local', mediaType: 'tv' },
  });
  const rows = await world.providers.read(localSourceRowsProvider.future);
  const opened = new Map<string, string | undefined>();
  for (const title of rows.flatMap(({ items }) => items)) {
    // Each title needs a fresh home, because a page that is covered by the one just opened no
    // longer resolves anything.
    const { router, home } = openTestHome();
    await openLocalTitle(world.providers, home, title);
    opened.set(title.title, router.state.pathParameters['id']);
  }
  expect(opened).toEqual(
    new Map([
      ['SALT - TIDES', idOf('tides')],
      ['ALIEN - DAWN', idOf('dawn')],
      ['Lupin', idOf('lupin')],
    ]),
  );
});
