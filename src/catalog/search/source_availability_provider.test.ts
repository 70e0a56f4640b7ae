/*
 * Tests the search from typed words to published results, in a world with panels, named titles and
 * a film database that can be made slow or broken. Each test fills the sources first and then
 * reads the provider for a query, so the index is in place when the search starts. Several tests
 * also look at the requests that the film database got, to show how often it was asked. The world
 * is made anew for each test, which keeps cached answers and counted requests apart.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { films } from '../../../test/world/titles.ts';
import { hasBackendProvider } from '../../core/backend/backend_url.ts';
import { AsyncValue, overrideValue } from '../../platform/providers/providers.ts';
import { searchIndexRepositoryProvider } from '../search_index/search_index_providers.ts';
import { entryOf } from '../search_index/testing/entries.ts';
import { createStreamsWorld, type StreamsWorld } from '../testing/streams_world.ts';
import { sourceAvailabilityProvider } from './source_availability_provider.ts';

const [lamp] = films;
let world: StreamsWorld;
beforeEach(async () => {
  world = await createStreamsWorld();
});
afterEach(() => world.end());

const search = (query: string) => world.providers.read(sourceAvailabilityProvider(query).future);

test('a film that one source has by number and another by name is one result', async () => {
  await world.addPanel('s1');
  await world.coordinator.syncNow('s1');
  await world.addTitles('s2', ['[VF] The Lamp at Grey Point (2021)']);
  // One entry of each source makes the count 2, and the languages of both are joined in one
  // result.
  expect((await search(' lamp at grey ')).movies).toMatchObject([
    { item: { key: `movie:${lamp!.number}` }, localCount: 2, languageCodes: new Set(['en', 'fr']) },
  ]);
  expect((await search(lamp!.imdbId)).movies).toHaveLength(1);
  expect(await search(' ')).toEqual({ movies: [], series: [] });
});

test('titles are found by their words, whatever signs stand between these', async () => {
  await world.addTitles('s1', [
    "Le Fabuleux Destin d'Amélie Poulain (2001)",
    'FR - L’Auberge espagnole',
    'Exorciste, L´ (1973)',
    'S.W.A.T. (2003)',
    '9-1-1 S01E01',
    'Spiderman',
  ]);
  // "spider-man" reaches "Spiderman" because the search also tries the text without signs that
  // stand between letters. With "uk" behind them, the titles are found by only a part of what was
  // typed.
  const typed = [
    'amelie',
    'auberge',
    "l'auberge",
    "l'exorciste",
    'swat',
    '911',
    'spider-man',
    '9-1-1 uk',
    's.w.a.t. uk',
  ];
  const found = await Promise.all(typed.map(search));
  // Films and series are counted together, as "9-1-1 S01E01" is a series and the others are films.
  expect(found.map(({ movies, series }) => [...movies, ...series].length)).toEqual(
    typed.map(() => 1),
  );
});

test('titles that have only some of the words are guesses', async () => {
  await world.addTitles('s1', ['Cinema Paradiso (1988)']);
  const typed = ['cinema', 'canal cinema', 'lamp cinema'];
  const found = await Promise.all(typed.map(search));
  // "cinema" is found at the first attempt. The other two have a word that the title lacks, so
  // only the looser terms find it and the result is marked as a guess.
  expect(found.map(({ movies, areGuesses }) => [movies.length, areGuesses])).toEqual([
    [1, false],
    [1, true],
    [1, true],
  ]);
});

test('while titles for adults are hidden, those that only sound so are found', async () => {
  await world.addTitles('s1', ['Sex Education S01E01', 'XXX - Hot Education', 'xXx (2002)']);
  const shown = async (query: string) => {
    const { movies, series } = await search(query);
    return [...movies, ...series].map(({ item }) => item.title);
  };
  expect(await shown('education')).toEqual(['Sex Education']);
  expect(await shown('xxx')).toEqual(['xXx']);
});

test('a film is there in every language, whatever its sources call it', async () => {
  await world.addTitles('s1', ['Port']);
  const [, harbour] = films;
  const tmdbId = String(harbour!.number);
  // Only the French entry may count: the second is hidden as a title for adults, the third is a
  // series, and the source of the fourth was never added.
  const numbered = [
    entryOf(harbour!.frenchTitle, { tmdbId, languageCodes: new Set(['fr']) }),
    entryOf('XXX - Port', { tmdbId }),
    // A series may have a film's number.
    entryOf('Port', { id: 'series', tmdbId, mediaKind: 'series' }),
    entryOf('El puerto', { tmdbId, sourceId: 'gone' }),
  ];
  await world.providers.read(searchIndexRepositoryProvider).writeEntries(numbered);
  expect(await search('long harbour')).toMatchObject({
    movies: [{ item: { key: `movie:${tmdbId}` }, localCount: 1, languageCodes: new Set(['fr']) }],
    series: [],
  });
  // The number in the film database's one answer is enough to find the entry, although its title
  // has none of the typed words.
  expect(world.filmDatabase.requests).toHaveLength(1);
});

test('a film is also there under a name that nobody typed, but its remakes and namesakes are not', async () => {
  const titles = ['EN - Meadow (2016)', 'Meadow (1994)', 'Meadow', 'Meadow (2016) S01E01'];
  await world.addTitles('s1', titles);
  // Only the first title is the same film: 1994 is another year, the third names no year, and
  // S01E01 makes the last a series.
  const meadow = { item: { title: 'Meadow' }, localCount: 1, pickedEntry: { title: titles[0] } };
  expect(await search('la prairie')).toMatchObject({ movies: [meadow], series: [] });
  expect(world.filmDatabase.requests).toHaveLength(1);
});

test("the user's own titles wait only so long for the film database", async () => {
  await world.addTitles('s1', ['The Lamp at Grey Point']);
  const stopHanging = world.filmDatabase.disturb(/./, { delayMs: 60_000 });
  let shown: string[] | undefined;
  world.providers.listen(sourceAvailabilityProvider('lamp'), ({ value }) => {
    shown = value?.movies.map(({ item }) => item.provider);
  });
  await vi.waitFor(() => expect(world.filmDatabase.requests).toHaveLength(1));
  await vi.waitFor(async () => {
    // Each try lets two more seconds pass, and the provider waits 3000 ms for the film database,
    // so one try may not be enough.
    await world.time.pass(2_000);
    expect(shown).toEqual(['local']);
  });
  stopHanging();
});

test('a film database that fails is no search without results, and is asked again the next time', async () => {
  await world.addTitles('s1', ['The Lamp at Grey Point']);
  const repair = world.filmDatabase.disturb(/./, { answer: { status: 500 } });
  // No source has a "meadow", so there is nothing to show instead and the error comes through.
  // "lamp" meets the same failure but has an entry of its own.
  await expect(search('meadow')).rejects.toThrow('HTTP_500');
  const own = () => search('lamp').then(({ movies }) => movies.map(({ item }) => item.provider));
  expect(await own()).toEqual(['local']);
  repair();
  // Asking again gives the better answer only because a failed search is not kept for the usual
  // minute.
  await vi.waitFor(async () => expect(await own()).toEqual(['tmdb']));
  await expect(search('meadow')).resolves.toMatchObject({ movies: [{ localCount: 0 }] });
});

test('without a backend nobody is asked for films, and nothing fails', async () => {
  // The override has to be there when the world is made, so the first one is ended here and
  // afterEach ends its successor.
  await world.end();
  world = await createStreamsWorld([overrideValue(hasBackendProvider, AsyncValue.data(false))]);
  expect(await search('meadow')).toMatchObject({ movies: [], series: [] });
  expect(world.filmDatabase.requests).toEqual([]);
});
