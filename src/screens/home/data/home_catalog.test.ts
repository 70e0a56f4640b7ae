/*
 * Runs the home catalogue with its real providers over a world whose film database, clock and
 * sources the tests control. Each test builds its world through openHome, disturbs the film
 * database or writes to the index where needed, then opens the home or reads its lists and checks
 * what is shown. Clock time moves only through world.time, while waits for asynchronous work poll
 * in real time. The variable world is shared by the helpers and replaced by each openHome call, so
 * a test opens one home.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { continueWatchingProvider } from '../../../account/watching/continue_watching.ts';
import { searchIndexRepositoryProvider } from '../../../catalog/search_index/search_index_providers.ts';
import { entryOf } from '../../../catalog/search_index/testing/entries.ts';
import { createStreamsWorld, type StreamsWorld } from '../../../catalog/testing/streams_world.ts';
import { hasBackendProvider } from '../../../core/backend/backend_url.ts';
import { platformLocaleProvider } from '../../../core/environment/platform_locale.ts';
import { signedInSessionProvider } from '../../../core/session/account_session.ts';
import { sessionOf } from '../../../core/session/testing/session_of.ts';
import { appSettingsProvider } from '../../../core/settings/app_settings_notifier.ts';
import { AsyncValue, type Override, overrideValue } from '../../../platform/providers/providers.ts';
import { favoriteRecordsProvider } from '../../../watch_state/favorite_records_provider.ts';
import { favoriteOf, progressOf } from '../../../watch_state/testing/records.ts';
import { homeCatalogLoadingProvider, homeCatalogProvider } from './home_catalog.ts';
import { homeContinueEntriesProvider, homeFavoritesProvider } from './home_lists.ts';
import { homeDegradedProvider } from './home_state.ts';
import { tmdbHomeCatalogProvider } from './tmdb_home_catalog.ts';

const TRENDING = /^\/tmdb\/trending\//;
/**
 * An online session keeps the local fallback off while the film database is merely slow, so a test
 * with it takes another path than a guest does.
 */
const signedIn = overrideValue(signedInSessionProvider, AsyncValue.data(sessionOf('anna')));

let world: StreamsWorld;
afterEach(() => world.end());

/** The home of somebody with a film of their own; the answer tells what it shows. */
async function openHome(titles: readonly string[] = ['Holiday in Lorn'], ...more: Override[]) {
  world = await createStreamsWorld(more);
  // Passing undefined picks the default title, which is how tests reach the overrides; only an
  // explicit empty list leaves the user without titles.
  if (titles.length > 0) await world.addTitles('s1', titles);
  return {
    open: () => world.providers.listen(homeCatalogProvider, () => undefined),
    // Undefined until the catalogue has its first value, which tells a home that still waits from
    // one that has no rows.
    rows: () => world.providers.read(homeCatalogProvider).value?.rows.map(({ id }) => id),
    isDegraded: () => world.providers.read(homeDegradedProvider),
  };
}

/**
 * Tries again until the deep comparison holds, for 5000 ms at most. The value is read anew each
 * time, hence a function.
 */
const becomes = (read: () => unknown, expected: unknown) =>
  vi.waitFor(() => expect(read()).toEqual(expected), 5000);

test('a guest waits 3 s for the film database, then sees the own titles, which stay the last rows', async () => {
  const home = await openHome();
  // Far longer than the patience of 3000 ms, so that no answer to these requests comes in before
  // the fallback.
  const endSilence = world.filmDatabase.disturb(TRENDING, { delayMs: 60_000 });
  home.open();
  // The slow flag is armed before the requests go out, so once six are there its countdown runs.
  // Time passed earlier might not count towards it.
  await becomes(() => world.filmDatabase.requests.length, 6);
  await world.time.pass(2999);
  expect([home.rows(), home.isDegraded()]).toEqual([undefined, false]);
  // 2999 + 1 = 3000 ms, exactly the flag's patience: the millisecond before still showed nothing.
  await world.time.pass(1);
  await becomes(home.rows, ['local-movies']);
  expect(home.isDegraded()).toBe(true);
  endSilence();
  // A new load gets its answer at once, whereas the first one would still sit out its delay.
  world.providers.invalidate(tmdbHomeCatalogProvider);
  await becomes(() => home.rows()?.at(0), 'trending');
  // A value from the film database ends the fallback, and local rows are appended behind its rows.
  expect([home.rows()?.at(-1), home.isDegraded()]).toEqual(['local-movies', false]);
});

test('a film database that fails is asked again later and later, and nothing moves meanwhile', async () => {
  const home = await openHome();
  const repair = world.filmDatabase.disturb(TRENDING, { answer: { status: 500 } });
  home.open();
  const states = new Set<string>();
  // Collects what the listener is told, so a retry that brought the loading state back would leave
  // 'true' in the set.
  world.providers.listen(homeCatalogLoadingProvider, (isLoading) => states.add(String(isLoading)));
  const waits: number[] = [];
  for (let attempt = 1; attempt <= 5; attempt++) {
    await becomes(home.rows, ['local-movies']);
    await vi.waitFor(() => expect(world.time.delaysMs.length).toBeGreaterThan(0));
    // Each load sends six requests, so the third attempt has come at 18. This ties the delay read
    // next to the current attempt.
    await vi.waitFor(() => expect(world.filmDatabase.requests.length).toBe(6 * attempt));
    const wait = await vi.waitFor(() => {
      // The 3000 ms belong to the slow flag, whose timer may run beside that of the retry. With no
      // other timer the default 0 fails the check below, and waitFor tries again.
      const [longest = 0] = world.time.delaysMs
        .filter((ms) => ms !== 3000)
        .toSorted((a, b) => b - a);
      expect(longest).toBeGreaterThan(0);
      return longest;
    });
    waits.push(wait / 1000);
    // Mended before the last wait passes, so that the sixth load is the first to succeed.
    if (attempt === 5) repair();
    await world.time.pass(wait);
  }
  // Seconds: the delay doubles from 5 to 20 and then stays at 30. It grows across loads because
  // the backoff lives in a provider of its own.
  expect(waits).toEqual([5, 10, 20, 30, 30]);
  await becomes(() => home.rows()?.at(0), 'trending');
  expect([...states]).toEqual(['false']);
});

test('the titles of the day are asked for again on a home that stays open', async () => {
  const home = await openHome([]);
  home.open();
  await becomes(() => home.rows()?.at(0), 'trending');
  // Nothing is invalidated by hand here; the renewal planned by the successful load has to bring
  // the further requests.
  await world.time.pass(6 * 3_600_000);
  await becomes(() => world.filmDatabase.requestsTo(TRENDING).length, 12);
});

test('without a backend there is no film database to wait for, and nobody is offline', async () => {
  const home = await openHome(undefined, overrideValue(hasBackendProvider, AsyncValue.data(false)));
  home.open();
  // Without a backend the catalogue resolves to no rows before the flag is armed. That is a value,
  // not a failure, so the home goes on to the local rows without being degraded.
  await becomes(home.rows, ['local-movies']);
  expect([home.isDegraded(), world.filmDatabase.requests]).toEqual([false, []]);
});

test('who has titles of their own waits for nothing; live channels are none', async () => {
  // The favourites of the home leave live channels out, so this one must not count as content that
  // can be shown at once.
  const live = [favoriteOf('tf1', { mediaType: 'live' })];
  const home = await openHome(
    undefined,
    signedIn,
    overrideValue(continueWatchingProvider, AsyncValue.data([])),
    overrideValue(favoriteRecordsProvider, AsyncValue.data(live)),
  );
  world.filmDatabase.disturb(TRENDING, { delayMs: 60_000 });
  home.open();
  await becomes(() => world.filmDatabase.requests.length, 6);
  // Were the channel counted as a title, the catalogue would have stopped waiting by now.
  expect(home.rows()).toBeUndefined();
  // With an online session it is the overdue flag together with existing local rows that ends the
  // wait.
  await world.time.pass(3000);
  await becomes(home.rows, ['local-movies']);
});

test('titles for adults make room for others, each shown once', async () => {
  const adult = Array.from({ length: 200 }, (_, index) => `Adult ${index} (2020)`);
  const others = Array.from({ length: 30 }, (_, index) => `Quay ${index} (2020)`);
  // The titles listed last count as the newest, so the first look at 144 entries meets nothing but
  // adult ones. The second look, at up to 1152, takes in all the titles and reaches the others.
  const home = await openHome([...others, ...others, ...adult]);
  world.filmDatabase.disturb(TRENDING, { answer: { status: 500 } });
  home.open();
  const titles = () =>
    world.providers.read(homeCatalogProvider).value?.rows[0]?.items.map(({ title }) => title);
  // Cutting 7 characters removes " (2020)". Reversed and cut to 24, the row runs from Quay 29 down
  // to Quay 6, without the repeated ones.
  await becomes(
    titles,
    others
      .map((title) => title.slice(0, -7))
      .toReversed()
      .slice(0, 24),
  );
  // The local rows watch this setting, so saving it is enough to build them again, now from the
  // unfiltered first look.
  await world.providers.read(appSettingsProvider.notifier).save({ showAdultContent: true });
  await becomes(() => titles()?.[0], 'Adult 199');
});

test('thousands of titles for adults, in several groups, hide no film without a group', async () => {
  const home = await openHome(['Old Quay (2020)']);
  const lastIndexedAt = new Date();
  // Two groups of 1200 make 2400 entries, more than the second look of 1152 can get past. Only a
  // query that leaves these groups out finds the films.
  const adult = ['XXX', 'Adultes'].flatMap((groupTitle) =>
    Array.from({ length: 1200 }, (_, index) =>
      entryOf(`${groupTitle} ${index}`, { groupTitle, lastIndexedAt }),
    ),
  );
  // The ferryman has no group title, so leaving out groups must not drop entries that lack one.
  await world.providers
    .read(searchIndexRepositoryProvider)
    .writeEntries([entryOf('The Winter Ferryman', { lastIndexedAt }), ...adult]);
  world.filmDatabase.disturb(TRENDING, { answer: { status: 500 } });
  home.open();
  await becomes(home.rows, ['local-movies']);
  const row = world.providers.read(homeCatalogProvider).value?.rows[0];
  expect(row?.items.map(({ title }) => title)).toEqual(['The Winter Ferryman', 'Old Quay']);
});

test("a film of one's own is called as it is in the viewer's language", async () => {
  // Nothing else in this test sets a language, so the expected title follows from this locale.
  const device = overrideValue(platformLocaleProvider, new Intl.Locale('es-ES'));
  const home = await openHome(['Old Quay'], device);
  const index = world.providers.read(searchIndexRepositoryProvider);
  // The shared number makes the three entries versions of one film; they differ in title and
  // language only.
  const inLanguage = (title: string, code: string) =>
    entryOf(title, { tmdbId: '571', languageSignal: 'explicit', languageCodes: new Set([code]) });
  await index.writeEntries([
    inLanguage('Les Oiseaux', 'fr'),
    inLanguage('Los pájaros', 'es'),
    inLanguage('Die Vögel', 'de'),
  ]);
  world.filmDatabase.disturb(TRENDING, { answer: { status: 500 } });
  home.open();
  const titles = () =>
    world.providers.read(homeCatalogProvider).value?.rows[0]?.items.map(({ title }) => title);
  // The row also holds Old Quay, hence a check for containment instead of equality.
  await vi.waitFor(() => expect(titles()).toContain('Los pájaros'), 5000);
});

test('a film of two sources is one title, also when only one of them knows its number', async () => {
  const home = await openHome(['The Winter Ferryman (2023)']);
  await world.addPanel('s2');
  await world.coordinator.syncNow('s2');
  world.filmDatabase.disturb(TRENDING, { answer: { status: 500 } });
  home.open();
  const items = () => world.providers.read(homeCatalogProvider).value?.rows[0]?.items ?? [];
  // Gathers the key of every item with this title: two unmerged sources would give two keys, and a
  // merge that lost the number would give another one.
  await becomes(
    () => items().flatMap(({ title, key }) => (title === 'The Winter Ferryman' ? [key] : [])),
    ['movie:410023'],
  );
});

test('the home lists the newest 20 titles, a series once', async () => {
  // Both episodes carry the content id of the series, which is what the list tells titles apart
  // by.
  const episode = (episodeNumber: number) => ({
    identity: {
      provider: 'tmdb',
      mediaType: 'episode',
      contentId: 'tv:1',
      seasonNumber: 1,
      episodeNumber,
    },
    snapshot: { title: 'Salt Road', provider: 'tmdb', mediaType: 'tv' },
  });
  // 25 are more than the 20 that either list may hold.
  const numbers = Array.from({ length: 25 }, (_, index) => `movie:${index}`);
  const address = 'local:http://panel.example/anna/lamp/1.mkv';
  await openHome(
    [],
    overrideValue(
      continueWatchingProvider,
      AsyncValue.data([
        // Of another device's title nothing is known yet but where its source has it.
        progressOf(address, {
          snapshot: { title: address, provider: 'local', mediaType: 'movie' },
        }),
        progressOf('', episode(2)),
        progressOf('', episode(1)),
        ...numbers.map((id) => progressOf(id)),
      ]),
    ),
    overrideValue(
      favoriteRecordsProvider,
      AsyncValue.data([
        favoriteOf('tf1', { mediaType: 'live' }),
        ...numbers.map((id) => favoriteOf(id)),
      ]),
    ),
  );
  const entries = world.providers.read(homeContinueEntriesProvider);
  // The series takes one place and 19 films the rest. The record with the placeholder title is
  // skipped before the cut and costs no place.
  expect(entries.map(({ contentId }) => contentId)).toEqual(['tv:1', ...numbers.slice(0, 19)]);
  // Episode 2 comes first in the records, and the first record of a title wins.
  expect(entries[0]?.progress.identity.episodeNumber).toBe(2);
  const favorites = world.providers.read(homeFavoritesProvider);
  // The live channel is dropped before the cut, so movie:0 to movie:19 fill all 20 places.
  expect(favorites.map(({ key }) => key)).toEqual(numbers.slice(0, 20));
});
