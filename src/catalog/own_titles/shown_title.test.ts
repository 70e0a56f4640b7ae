/*
 * Checks what a title's page shows when the film database fails, is silent, is late or doesn't
 * know the title. Each test runs in a fresh world with one synced panel, changes how servers
 * answer, opens a page by listening to its provider, and polls until the expected state is there.
 * Panels, playlists and addons take turns as the source of the details, and some tests go on to
 * the streams of an episode. Disturbances have to be set before the page is opened or its data
 * invalidated, since requests start then.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { eveningManifest } from '../../../test/world/addons/addon_documents.ts';
import { jsonAnswer } from '../../../test/world/backend/answers.ts';
import { films, saltRoad } from '../../../test/world/titles.ts';
import type { Provider } from '../../platform/providers/providers.ts';
import { localSourceRowsProvider } from '../../screens/home/data/local_source_rows.ts';
import {
  itemsKeyOf,
  stremioCatalogItemsProvider,
  stremioHomeCatalogsProvider,
} from '../../sources/stremio/catalog/home_catalogs.ts';
import { awaitCompleteCandidates } from '../discovery/await_complete_candidates.ts';
import { episodeCandidatesProvider } from '../discovery/episode_candidates.ts';
import { resolveNextEpisodeFor } from '../episodes/resolve_episode.ts';
import { searchIndexRepositoryProvider } from '../search_index/search_index_providers.ts';
import { createStreamsWorld, type StreamsWorld } from '../testing/streams_world.ts';
import { seriesDetailsProvider } from '../tmdb/tmdb_providers.ts';
import { ownSeriesProvider } from './own_title_details.ts';
import {
  shownEpisodesProvider,
  shownMovieProvider,
  shownSeriesProvider,
  type ShownTitle,
} from './shown_title.ts';

const HOUR_MS = 3_600_000;

let world: StreamsWorld;
// The panel is indexed before the test begins, so a test that changes its lists has to sync again
// with force.
beforeEach(async () => {
  world = await createStreamsWorld();
  await world.addPanel('panel');
  await world.coordinator.syncNow('panel');
});
afterEach(async () => {
  // The clock is put back first, as a test may have moved the system time.
  vi.useRealTimers();
  await world.end();
});

/** Keeps a page open; the answer tells what it shows. */
function open<Details>(title: Provider<ShownTitle<Details>>): () => ShownTitle<Details> {
  // The listener only keeps the provider in use. The returned function reads anew at each call, so
  // it can be polled.
  world.providers.listen(title, () => undefined);
  return () => world.providers.read(title);
}

const lamp = { id: `movie:${films[0]!.number}`, idProvider: 'tmdb' };
const salt = { id: `tv:${saltRoad.number}`, idProvider: 'tmdb' };

test('without the film database the sources tell of their titles, until it answers', async () => {
  // The pattern fits every path, so all requests to the database fail until repair is called.
  const repair = world.filmDatabase.disturb(/./, { answer: { status: 500 } });
  const film = open(shownMovieProvider(lamp));
  const series = open(shownSeriesProvider(salt));
  await vi.waitFor(() => expect([film().status, series().status]).toEqual(['ready', 'ready']));
  // A bare year as the release date marks details from the sources.
  expect(film()).toMatchObject({ details: { title: films[0]!.title, releaseDate: '2021' } });
  expect(series()).toMatchObject({
    details: { name: saltRoad.title, seasons: [{ seasonNumber: 1, episodeCount: 2 }] },
  });
  repair();
  world.providers.invalidate(seriesDetailsProvider(salt));
  // Details from the sources carry no seasonCount, so this field tells that the database's answer
  // has taken over.
  await vi.waitFor(() => expect(series()).toMatchObject({ details: { seasonCount: 2 } }));
});

test('the episodes of a source stay until those of the season have arrived', async () => {
  const repair = world.filmDatabase.disturb(/./, { answer: { status: 500 } });
  const series = open(shownSeriesProvider(salt));
  await vi.waitFor(() => expect(series().status).toBe('ready'));
  const season = shownEpisodesProvider({ ...salt, seasonNumber: 1 });
  const shown: (readonly string[] | undefined)[] = [];
  // With immediate the value of this moment is recorded too, so the list has an entry right after
  // this call.
  world.providers.listen(season, ({ value }) => shown.push(value?.map(({ name }) => name)), {
    immediate: true,
  });
  const own = shown.at(-1);
  expect(own).toHaveLength(2);
  // The delay is set before the repair: the series then arrives while its season is still on the
  // way, which is the gap this test looks at.
  world.filmDatabase.disturb(/season/, { delayMs: 500 });
  repair();
  world.providers.invalidate(seriesDetailsProvider(salt));
  await vi.waitFor(() => expect(series()).toMatchObject({ details: { seasonCount: 2 } }));
  await vi.waitFor(() => expect(shown.at(-1)).toContain('The Second Tide'));
  // Everything recorded before the last value must be the source's list. An undefined or empty
  // list in between would fail here.
  expect(shown.slice(0, -1)).toEqual(shown.slice(0, -1).map(() => own));
});

test('a silent film database is waited for for three seconds', async () => {
  // Sixty seconds are far beyond the three that pass below, so only the sources can make the page
  // ready.
  world.filmDatabase.disturb(/./, { delayMs: 60_000 });
  const film = open(shownMovieProvider(lamp));
  expect(film().status).toBe('loading');
  await world.time.pass(3000);
  await vi.waitFor(() => expect(film().status).toBe('ready'));
});

test('after some hours a series is asked for again when somebody opens it, and shown as it was until then', async () => {
  const close = world.providers.listen(shownSeriesProvider(salt), () => undefined);
  const shown = () => world.providers.read(shownSeriesProvider(salt));
  await vi.waitFor(() => expect(shown().status).toBe('ready'));
  // From here nobody listens, so the hours that follow pass without an open page.
  close();
  // The pattern ends after the number, so requests for single seasons don't count.
  const asked = () => world.filmDatabase.requestsTo(/^\/tmdb\/tv\/\d+$/).length;
  await world.time.pass(7 * HOUR_MS);
  // Still the first request: age alone doesn't cause another while the page is closed.
  expect(asked()).toBe(1);

  const repair = world.filmDatabase.disturb(/./, { answer: { status: 500 } });
  const page = open(shownSeriesProvider(salt));
  await vi.waitFor(() => expect(asked()).toBe(2));
  // Waits until the failure has arrived. Otherwise the next check could pass merely because the
  // request was still running.
  await vi.waitFor(() =>
    expect(world.providers.read(seriesDetailsProvider(salt)).hasError).toBe(true),
  );
  expect(page()).toMatchObject({ status: 'ready', details: { seasonCount: 2 } });
  repair();
  world.filmDatabase.disturb(/\/tv\/\d+$/, {
    answer: jsonAnswer({ name: 'Salt Road', number_of_seasons: 3 }),
  });
  // This time the page stays open, and the hours alone bring the new answer with three seasons.
  await world.time.pass(7 * HOUR_MS);
  await vi.waitFor(() => expect(page()).toMatchObject({ details: { seasonCount: 3 } }));
});

test('what nobody has or knows says why', async () => {
  // Neither the database nor the panel has this number, so the page must end in an error instead
  // of loading for ever.
  const film = open(shownMovieProvider({ id: 'movie:1', idProvider: 'tmdb' }));
  await vi.waitFor(() => expect(film().status).toBe('error'));
});

test('a series that only a panel knows has its own episodes, not those of a namesake', async () => {
  const series = (id: number) => ({ series_id: id, name: 'Twins', category_id: '1' });
  world.panel.lists['get_series'] = [series(31), series(32)];
  // The panel gives this answer whichever series is asked for. Which of the namesakes was meant
  // shows only in the requests checked at the end.
  world.panel.lists['get_series_info'] = {
    episodes: { 2: [{ id: 7, episode_num: 4, title: 'Twins - S02E04 - The Return' }] },
  };
  await world.coordinator.syncNow('panel', { force: true });
  const index = world.providers.read(searchIndexRepositoryProvider);
  // The id of the index entry is looked up by the panel's number, since the name fits both series.
  const [first] = await index.entriesForSources(['panel'], {
    clauses: ['series_id = ?'],
    values: [31],
    limit: 1,
  });
  const twins = { id: `local:${first!.id}`, idProvider: 'local' };
  const page = open(shownSeriesProvider(twins));
  await vi.waitFor(() => expect(page().status).toBe('ready'));
  expect(page()).toMatchObject({ details: { seasons: [{ seasonNumber: 2, name: '' }] } });
  const season = shownEpisodesProvider({ ...twins, seasonNumber: 2 });
  world.providers.listen(season, () => undefined);
  // Read without waiting: once the page is ready, the episodes of its season must be there too.
  expect(world.providers.read(season).value).toMatchObject([
    { episodeNumber: 4, name: 'The Return' },
  ]);
  const found = await awaitCompleteCandidates(
    world.providers,
    episodeCandidatesProvider({
      seriesContentId: twins.id,
      seriesTitle: 'Twins',
      seasonNumber: 2,
      episodeNumber: 4,
      episodeTitle: '',
    }),
    8000,
  );
  expect(found?.candidates).toHaveLength(1);
  const asked = world.server.requests.filter(
    ({ query }) => query.get('action') === 'get_series_info',
  );
  // One request in all, for series 31. Its namesake 32 was never asked for, and the search for
  // streams used the episodes already read.
  expect(asked.map(({ query }) => query.get('series_id'))).toEqual(['31']);
});

test('a playlist is enough for the series in it, each with its own episodes', async () => {
  const titles = [
    'EN - Pocket Dinosaurs S01 E01',
    'EN - Pocket Dinosaurs Files S01 E01 1080p',
    'EN - Pocket Dinosaurs S02 E03 - The Egg 720p',
    'Pocket Dinosaurs (1999) 1x01',
  ];
  const readCards = async () => {
    await world.addTitles('list', titles);
    await world.coordinator.syncNow('list', { force: true });
    const rows = await world.providers.read(localSourceRowsProvider.future);
    const cards = rows.find(({ id }) => id === 'local-series')?.items ?? [];
    return cards.filter(({ title }) => title.startsWith('Pocket'));
  };
  const cards = await readCards();
  // Four lines make three series: the two seasons of "Pocket Dinosaurs" join, while "Files" and
  // the year 1999 each set a series apart.
  expect(cards.map(({ title, year = '' }) => `${title} ${year}`).toSorted()).toEqual([
    'Pocket Dinosaurs ',
    'Pocket Dinosaurs 1999',
    'Pocket Dinosaurs Files ',
  ]);
  expect(await world.record('list')).toMatchObject({ lastIndexSeriesCount: 3 });
  const dinosaurs = cards.find(({ title, year }) => title === 'Pocket Dinosaurs' && !year)!;

  // Places and favourites are kept under its key.
  titles.unshift('Another One S01E01');
  // The new line comes first and moves all the others down by one, so a key made from the position
  // in the list would change here.
  expect((await readCards()).map(({ key }) => key)).toContain(dinosaurs.key);
  expect(await world.record('list')).toMatchObject({ lastIndexSeriesCount: 4 });
  const page = open(shownSeriesProvider({ id: dinosaurs.key, idProvider: 'local' }));
  await vi.waitFor(() => expect(page().status).toBe('ready'));
  expect(page()).toMatchObject({
    details: { seasons: [{ seasonNumber: 1 }, { seasonNumber: 2 }] },
  });
  const egg = { seasonNumber: 2, episodeNumber: 3, episodeTitle: '' };
  const streams = episodeCandidatesProvider({
    seriesContentId: dinosaurs.key,
    seriesTitle: dinosaurs.title,
    ...egg,
  });
  const found = await awaitCompleteCandidates(world.providers, streams, 8000);
  // The line with the egg stood at index 2 and moved to 3 when a title was put before it.
  expect(found?.candidates).toMatchObject([{ label: titles[3] }]);
});

const pilot = { id: 7, episode_num: 1 };

// Each row gives what the panel lists later and the episode counts by season that the page must
// reach. In the second row season 1 doesn't grow, so the new episode isn't the one that follows
// the last known.
test.each([
  ['episode', { 1: [pilot, { id: 8, episode_num: 2 }] }, [2]],
  ['season', { 1: [pilot], 2: [{ id: 8, episode_num: 1 }] }, [1, 1]],
])(
  'a new %s in a panel appears on an open page, which waits for no panel',
  async (_, later, counts) => {
    const { lists } = world.panel;
    lists['get_series'] = [{ series_id: 31, name: 'Twins' }];
    lists['get_series_info'] = { episodes: { 1: [pilot] } };
    await world.coordinator.syncNow('panel', { force: true });
    const twins = { id: 'local:xtream_series_panel_31', idProvider: 'local' };
    // Puts the pilot into the index, so that the page has something to show while the panel is
    // held back.
    await world.providers.read(ownSeriesProvider(twins.id).future);
    // Before the time passes: the first reading may still ask whether there is more.
    const answer = world.server.hold('/player_api.php');
    // Changed while answers are held, so the page can't learn of it before they are let go.
    lists['get_series_info'] = { episodes: later };
    await world.time.pass(60 * 60_000);
    const page = open(shownSeriesProvider(twins));
    const shows = (...seasons: readonly number[]) =>
      vi.waitFor(() =>
        expect(page()).toMatchObject({
          details: { seasons: seasons.map((episodeCount) => ({ episodeCount })) },
        }),
      );
    // The panel hasn't answered yet, and still the page shows the one known episode.
    await shows(1);
    // Lets the held requests go. The background check then finds more episodes and has the page's
    // details read again.
    answer();
    await shows(...counts);
  },
);

test("what people kept of a playlist's series is found although its name is read better now", async () => {
  const titles = [
    '┃FR┃ Salt Road S01E01',
    'SALT - TIDES S01E01',
    '1923 HD S01E01',
    'Lupin S01E03',
    'Lupin Saison 2 E03',
    'Tom &amp; L&#039;Ami S01E01',
    'Télé Lune S01E01',
    'Gece 2. Sezon E03',
    'DUAL 2022 S01E01',
    'FR - 1899 FHD S01E01',
    'Nine Lives - Chapter 9 - S02E01',
    'Sector B13 S02E01',
    'PARAMOUNT+ - 1971 S01E01',
    'WESTERN - VF S01E01',
    'FR 4K ▎ Low Tide S01E01',
  ];
  await world.addTitles('list', titles);
  await world.coordinator.syncNow('list', { force: true });
  // Builds an id as it was once kept: source, name without signs, then the year or nothing.
  // "tides" gives "local:m3u_series_list_tides_", whose last underscore must stay for the id to be
  // recognised.
  const idOf = (name: string, year = '') => `local:m3u_series_list_${name}_${year}`;
  const pageOf = async (name: string, year?: string) => {
    const page = open(shownSeriesProvider({ id: idOf(name, year), idProvider: 'local' }));
    // Waits for any end, not for ready, as one of the names below has to end in an error.
    await vi.waitFor(() => expect(page().status).not.toBe('loading'));
    return page();
  };
  expect(await pageOf('fr salt road')).toMatchObject({ details: { name: 'Salt Road' } });
  expect(await pageOf('tides')).toMatchObject({ details: { name: 'SALT - TIDES' } });
  expect(await pageOf('vf')).toMatchObject({ details: { name: 'WESTERN' } });
  expect(await pageOf('fr low tide')).toMatchObject({ details: { name: 'Low Tide' } });
  expect(await pageOf('hd')).toMatchObject({ details: { name: '1923 HD' } });
  // Here the id's year is really the name. An entry without a release year is found because its
  // normalized title equals "1971".
  expect(await pageOf('paramount', '1971')).toMatchObject({ details: { name: '1971' } });
  // "saison 2" is cut from the name and becomes the season, so season 1 of "Lupin" in the same
  // list must not show.
  expect(await pageOf('lupin saison 2')).toMatchObject({
    details: { name: 'Lupin', seasons: [{ seasonNumber: 2 }] },
  });
  // The kept name came from the escaped title: "&amp;" left "amp" and "&#039;" left "039" once the
  // signs were gone.
  expect(await pageOf('tom amp l 039 ami')).toMatchObject({ details: { name: "Tom & L'Ami" } });
  expect(await pageOf('gece 2 sezon')).toMatchObject({
    details: { name: 'Gece', seasons: [{ seasonNumber: 2 }] },
  });
  expect(await pageOf('2022', '2022')).toMatchObject({ details: { name: 'DUAL 2022' } });
  expect(await pageOf('1899', '1899')).toMatchObject({ details: { name: '1899' } });
  // The chapter is cut off like an episode number, but it sets no season.
  expect(await pageOf('nine lives chapter 9')).toMatchObject({ details: { name: 'Nine Lives' } });
  // Only "saison 2" is cut; "b13" belongs to the name.
  expect(await pageOf('sector b13 saison 2')).toMatchObject({ details: { name: 'Sector B13' } });
  // Its letters were in Latin-1.
  expect(await pageOf('t l lune')).toMatchObject({ details: { name: 'Télé Lune' } });
  // "SALT - TIDES" was kept as "tides", and "Salt Road" is another name, so nothing answers to
  // "salt" alone.
  expect(await pageOf('salt')).toMatchObject({ status: 'error' });

  // It was the third episode of a first season.
  const place = { seasonNumber: 1, episodeNumber: 3, episodeTitle: '' };
  // The list also has "Lupin S01E03", which fits this place exactly. Finding only the line of
  // "Saison 2" shows that the id's season decides.
  const streams = episodeCandidatesProvider({
    seriesContentId: idOf('lupin saison 2'),
    seriesTitle: 'Lupin Saison 2',
    ...place,
  });
  const found = await awaitCompleteCandidates(world.providers, streams, 8000);
  expect(found?.candidates).toMatchObject([{ label: 'Lupin Saison 2 E03' }]);
});

test('what addons list opens and plays without the film database', async () => {
  world.filmDatabase.disturb(/./, { delayMs: 60_000 });
  await world.addAddon('evening');
  const ofAddon = (id: string) => ({ id, idProvider: 'stremio_catalog' });
  // For the first film just title and year are expected, for the second also running time, rating,
  // genres and cast.
  const [listed, described] = ['tt1000001', 'tt1000002'].map((id) =>
    open(shownMovieProvider(ofAddon(id))),
  );
  const summer = ofAddon('tt2000001');
  const series = open(shownSeriesProvider(summer));
  // Passes the three seconds for which a silent film database is waited for.
  await world.time.pass(3000);
  await vi.waitFor(() => expect(series().status).toBe('ready'));
  // The order matters in this check: season 0 holds the specials and comes after the numbered
  // seasons.
  expect(series()).toMatchObject({
    details: {
      name: 'Été',
      firstAirDate: '2022',
      seasons: [{ seasonNumber: 1 }, { seasonNumber: 2 }, { seasonNumber: 0 }],
    },
  });
  await vi.waitFor(() => expect([listed!().status, described!().status]).not.toContain('loading'));
  expect(listed!()).toMatchObject({ details: { title: 'The Long Harbour', releaseDate: '2019' } });
  expect(described!()).toMatchObject({
    details: { runtimeMinutes: 94, rating: 7.1, genres: ['Drama'], cast: [{ name: 'Ada Quill' }] },
  });
  const season = shownEpisodesProvider({ ...summer, seasonNumber: 1 });
  world.providers.listen(season, () => undefined);
  expect(world.providers.read(season).value).toMatchObject([
    { episodeNumber: 1, name: 'The Heat', overview: 'Nobody sleeps.', airDate: '2022-06-21' },
    { episodeNumber: 2, name: 'The Rain' },
  ]);

  const rain = { provider: 'stremio_catalog', mediaType: 'episode', contentId: summer.id };
  // Season 1 ends with episode 2, so the next one has to be the first of season 2.
  const next = await resolveNextEpisodeFor(world.providers, {
    ...rain,
    seasonNumber: 1,
    episodeNumber: 2,
  });
  expect(next).toMatchObject({
    seasonNumber: 2,
    episodeNumber: 1,
    episode: { name: 'Back Again' },
  });
  const streams = episodeCandidatesProvider({
    seriesContentId: summer.id,
    seriesTitle: 'Été',
    seasonNumber: 2,
    episodeNumber: 1,
    episodeTitle: '',
  });
  const shown = world.open(streams);
  await vi.waitFor(() =>
    expect(shown().at(-1)?.candidates).toMatchObject([{ sourceName: 'evening' }]),
  );
  // "%3A" is an encoded colon: the addon is asked for series, season and episode as
  // "tt2000001:2:1".
  expect(world.addons.server.requests.at(-1)?.path).toContain('tt2000001%3A2%3A1');
});

test('a silent addon keeps nobody from a film that another one lists', async () => {
  world.filmDatabase.disturb(/./, { answer: { status: 500 } });
  await world.addAddon('evening');
  await world.addAddon('silent', `${world.server.origin}/silent`);
  // Only the details of this addon are held back; its other answers come as usual.
  world.server.disturb(/^\/silent\/meta/, { delayMs: 60_000 });
  const film = open(shownMovieProvider({ id: 'tt1000001', idProvider: 'stremio_catalog' }));
  const asked = () => world.server.requests.some(({ path }) => path.startsWith('/silent/meta'));
  // The request must be under way before time passes, or the three seconds could be over before
  // the wait for the addon begins.
  await vi.waitFor(() => expect(asked()).toBe(true));
  await world.time.pass(3000);
  await vi.waitFor(() => expect(film()).toMatchObject({ details: { title: 'The Long Harbour' } }));
});

test.each([
  ['was never read', 'The Long Harbour'],
  ['was read before', 'Le Long Port'],
])(
  'a film in the lists of two addons opens at once while the first one, which %s, is silent',
  async (past, title) => {
    const { providers, server } = world;
    world.filmDatabase.disturb(/./, { answer: { status: 500 } });
    server
      .serve('/port/manifest.json', jsonAnswer(eveningManifest))
      .serve(
        /^\/port\/catalog/,
        jsonAnswer({ metas: [{ id: 'tt1000001', name: 'Le Long Port' }] }),
      );
    // Added before the other addon, so its list is the first of the two that hold the film.
    await world.addAddon('port', `${server.origin}/port`);
    await world.addAddon('evening');
    if (past === 'was read before') {
      const catalogs = await providers.read(stremioHomeCatalogsProvider.future);
      const lists = catalogs.map((one) => stremioCatalogItemsProvider(itemsKeyOf(one)));
      // Reads every list once while both addons still answer, which gives the first one a past to
      // fall back on.
      await Promise.all(lists.map((list) => providers.read(list.future)));
      // Until then its documents count.
      vi.setSystemTime(Date.now() + 30_000);
      // Drops the lists themselves, so opening the film has to go through them again.
      providers.invalidate(stremioCatalogItemsProvider);
    }
    // Set only now, so that the reading above could still succeed.
    server.disturb(/^\/port\/catalog/, { delayMs: 60_000 });
    const film = open(shownMovieProvider({ id: 'tt1000001', idProvider: 'stremio_catalog' }));
    // The test lets no time pass here: the title must come from the other addon, or from the first
    // one's earlier answer, without waiting out the silence.
    await vi.waitFor(() => expect(film()).toMatchObject({ details: { title } }));
  },
);
