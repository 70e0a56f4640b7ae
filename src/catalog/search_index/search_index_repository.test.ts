/*
 * Tests the repository of the search index against a real database file in a world that is made
 * anew for each test. Entries are written directly or staged and swapped in as a whole source,
 * then looked up by words, id, number or age. Many tests end by checking the word index against
 * the rows, because the two are stored apart and a faulty write could leave them in disagreement.
 * Others start from a file of an old version, an emptied word index or a busy database.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { changeAddresses } from '../../core/storage/source_database/change_addresses.ts';
import {
  checkIndex,
  countRows,
  createSourceDatabaseWorld,
  type SourceDatabaseWorld,
} from '../../core/storage/source_database/testing/source_database_world.ts';
import { Address } from '../../platform/address/address.ts';
import { HostError } from '../../platform/host/errors.ts';
import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';
import {
  SearchIndexRepository,
  type SearchIndexSink,
  type WantedNumber,
} from './search_index_repository.ts';
import { searchIndexEntryFromRow } from './search_index_row.ts';
import { entriesOf, entryOf } from './testing/entries.ts';

const FILE = 'orvy_source_search.db';
const INDEX = 'search_index_fts_v2';

let world: SourceDatabaseWorld;
let repository: SearchIndexRepository;
beforeEach(async () => {
  world = await createSourceDatabaseWorld();
  repository = new SearchIndexRepository(world.access);
});
afterEach(() => world.end());

/**
 * Looks for films only, in both sources, and returns at most nine titles; several expectations
 * below count on that limit.
 */
const find = async (...terms: string[]): Promise<string[]> => {
  const found = await repository.searchTitles('movie', terms, ['s1', 's2'], { limit: 9 });
  return found.map(({ title }) => title);
};

test('a source is replaced whole, but never by nothing', async () => {
  await repository.stageAndReplace('s1', (write) => write(entriesOf(700, 'old')));
  await repository.stageAndReplace('s2', (write) => write(entriesOf(1, 'other', 's2')));
  // The sink is given new rows while the source still has its old ones. Searches made before the
  // callback ends must see the old rows alone.
  await repository.stageAndReplace('s1', async (write) => {
    await write(entriesOf(600, 'new'));
    expect(await find('old x699')).toEqual(['old x699']);
    expect(await find('new')).toEqual([]);
  });
  expect([await find('old'), await find('new x599')]).toEqual([[], ['new x599']]);
  // 600 new rows of the first source and the single one of the second, which the replace must not
  // touch.
  expect(await countRows(await repository.open(), 'search_index_entries')).toBe(601);

  // A callback that writes nothing is taken for a failed read: the call rejects, and the rows of
  // before stay.
  const emptying = repository.stageAndReplace('s1', async () => undefined);
  await expect(emptying).rejects.toMatchObject({ code: 'NO_TITLES' });
  expect(await find('new x599')).toEqual(['new x599']);
  await checkIndex(repository, INDEX);
});

// Replacing one part must leave the other kinds of the same source alone. The three old films give
// way to two, and with the series and its episode that makes four entries.
test('films are replaced alone, and series keep their episodes', async () => {
  const series = { mediaKind: 'series', title: 'Salt Road' } as const;
  await repository.writeEntries([
    ...entriesOf(3, 'old'),
    entryOf('Salt Road', { ...series, id: 'series' }),
    entryOf('Salt Road E1', { id: 'episode', mediaKind: 'episode' }),
  ]);
  const films = (write: SearchIndexSink) => write(entriesOf(2, 'new'));
  await repository.stageAndReplace('s1', films, { part: 'movies' });
  const counts = { total: 4, movies: 2, series: 1, episodes: 1 };
  expect(await repository.countsForSource('s1')).toEqual(counts);
  expect([await find('old'), await find('new x1')]).toEqual([[], ['new x1']]);
  // The rule that nothing never replaces something holds for a part, too, although the source
  // still has films.
  const none = repository.stageAndReplace('s1', async () => undefined, { part: 'series' });
  await expect(none).rejects.toMatchObject({ code: 'NO_TITLES' });
  await checkIndex(repository, INDEX);
});

test('new titles are the first that are found, and the newest, and old ones stay where they are', async () => {
  const at = (time: string, entries: readonly SearchIndexEntry[]) =>
    repository.stageAndReplace('s1', (write) =>
      write(entries.map((entry) => ({ ...entry, lastIndexedAt: new Date(time) }))),
    );
  const old = entriesOf(200, 'film');
  // One old entry with another poster: its row has to be updated without losing its place.
  const changed = { ...old[9]!, posterUrl: 'http://panel.example/9.jpg' };
  const news = [entryOf('Film A'), entryOf('Film B')];
  // The rowid is the place of a row. Comparing it before and after shows that old rows were not
  // deleted and inserted again.
  const placesOfOld = async () =>
    (await repository.open()).query(
      `SELECT rowid, title FROM search_index_entries WHERE title LIKE 'film x%'`,
    );
  // Of an earlier version, which is lost with rows that come before the first ones.
  await repository.writeEntries([entryOf('Other', { sourceId: 's2' })]);
  await at('2026-03-05T07:00:00Z', old);
  const places = await placesOfOld();
  // The new films are written ahead of the old ones, as in a source that lists its latest titles
  // first. The copy made by `with` leaves the array of old entries as it was.
  await at('2026-03-05T19:00:00Z', [...news, ...old.with(9, changed)]);
  expect(await placesOfOld()).toEqual(places);
  expect((await find('film')).slice(0, 3)).toEqual(['Film A', 'Film B', 'film x0']);
  const newest = await repository.newestEntries('movie', 's1', 3);
  // Newest first goes by when an entry came in, and among those that came together the last
  // written leads: "Film B" before "Film A", then the last of the 200 old ones. These keep their
  // rank behind the new ones although they were written again with the later time.
  expect(newest.map(({ title }) => title)).toEqual(['Film B', 'Film A', 'film x199']);
  expect(await repository.entryById(changed.id)).toMatchObject({ posterUrl: changed.posterUrl });
  expect(await countRows(await repository.open(), 'search_index_entries WHERE rowid < 1')).toBe(0);
  await checkIndex(repository, INDEX);
});

test('words that an earlier version has lost are found once their source is read again, though it is the same', async () => {
  const films = entriesOf(3, 'film');
  await repository.writeEntries(films);
  // This FTS5 command empties the word index and leaves the table of entries as it is, so rows and
  // words no longer agree.
  await (await repository.open()).execute(`INSERT INTO ${INDEX}(${INDEX}) VALUES('delete-all')`);
  // The same entries once more: if unchanged rows were skipped altogether, their words would stay
  // lost.
  await repository.stageAndReplace('s1', (write) => write(films));
  expect(await find('film')).toHaveLength(3);
  await checkIndex(repository, INDEX);
});

test("the addresses of a source's own account change, and its words stay", async () => {
  // The underscore is deliberate: as a LIKE pattern it would match any character, and the account
  // "anana" below would be changed along with "an_na".
  const folder = 'http://panel/movie/an_na';
  const at = (id: string, account: string, sourceId = 's1') =>
    entryOf(id, { id, sourceId, streamUrl: Address.parse(`http://panel/movie/${account}/1.mkv`) });
  // The ids say what each row is for. "first" and "last" have 2500 others between them, so a
  // change that stops after a first batch would miss one. "older" has its percent sign encoded
  // once more and still belongs to the account, while "alike" and "other" differ in account and
  // source and must stay.
  await repository.writeEntries([
    at('first', 'an_na/50%25'),
    ...entriesOf(2500, 'old'),
    at('last', 'an_na/50%25'),
    at('alike', 'anana/50%25'),
    at('older', 'an_na/50%255'),
    at('other', 'an_na/50%25', 's2'),
  ]);
  // The part of the address right behind the parent is replaced by the name; the file name after
  // it is kept.
  await changeAddresses(repository, { sourceId: 's1', parent: `${folder}/`, name: 'é' });
  const database = await repository.open();
  const changed = await database.query(
    `SELECT id, stream_url FROM search_index_entries WHERE stream_url LIKE '%é%'`,
  );
  const ids = ['first', 'last', 'older'];
  expect(changed).toEqual(ids.map((id) => ({ id, stream_url: `${folder}/é/1.mkv` })));
  expect(await find('last')).toEqual(['last']);
  await checkIndex(repository, INDEX);
});

// The same id overwrites the row. The word index must drop "before" at that moment, or the entry
// would be found by a title it no longer has.
test('an entry that is written again is no longer found by its old words', async () => {
  await repository.writeEntries([entryOf('Before', { id: '1' })]);
  await repository.writeEntries([entryOf('After', { id: '1' })]);
  expect([await find('before'), await find('after')]).toEqual([[], ['After']]);
  await checkIndex(repository, INDEX);
});

test('entries are written though a large source is being replaced for longer than SQLite waits', async () => {
  // Opened beforehand, so that the busy error meets the write and not the opening of the file.
  await repository.open();
  // Fails once only; the write has to begin again by itself, and the second attempt reaches the
  // real database.
  vi.spyOn(world.access.host.databases, 'begin').mockRejectedValueOnce(
    new HostError('DATABASE_BUSY', 'The database is in use'),
  );
  await repository.writeEntries([entryOf('Dark')]);
  expect(await find('dark')).toEqual(['Dark']);
});

test('a title is found by all words of one term', async () => {
  const titles = ['Breaking Bad', 'Breakingbad Extras', 'Breaking Dawn', 'Bad Boys'];
  await repository.writeEntries(titles.map((title) => entryOf(title)));
  // Several terms are alternatives, but within a term all words are needed. "Breaking Dawn" and
  // "Bad Boys" have one word each of the first term and are left out.
  expect(await find('breaking bad', 'breakingbad')).toEqual(['Breaking Bad', 'Breakingbad Extras']);
  // What the index can't be asked for is compared as text.
  expect(await find('"bad')).toEqual([]);
  // A term without words excludes nothing, so all four titles come back.
  expect(await find(' ')).toHaveLength(4);
});

test('titles called as asked come before the many others that only begin alike', async () => {
  // Twenty titles that begin with "up" are written before the right one, more than the limit of
  // nine. Ranking must therefore take place before the results are cut; sorting the first nine
  // afterwards would miss it.
  const others = Array.from({ length: 20 }, (_, index) => entryOf(`Upside ${index}`));
  // Here the series has the wanted name, not the episode, and that has to count as well.
  const episode = entryOf('Pilot', {
    mediaKind: 'episode',
    searchTextNormalized: 'pilot up',
    normalizedSeriesTitle: 'up',
  });
  await repository.writeEntries([...others, entryOf('Up (2009)'), episode]);
  expect((await find('up'))[0]).toBe('Up (2009)');
  expect(await find('up')).toHaveLength(9);
  const [first] = await repository.searchTitles('episode', ['up'], ['s1'], { limit: 1 });
  expect(first?.title).toBe('Pilot');
  // Makes the search do without the word index. The comparison of plain text has to put the same
  // title first.
  repository.ftsReady = false;
  expect((await find('up'))[0]).toBe('Up (2009)');
});

// Sixty other films, twenty of them with "up" as a whole word in the middle of the name.
// "(Dublado)" behind the title keeps it from being equal to the term, and still it must come
// first.
test('a short name is found with its language behind it among many that only begin so', async () => {
  const others = ['Upside', 'Giving It Up Again', 'Upload'].flatMap((name) =>
    Array.from({ length: 20 }, (_, index) => entryOf(`${name} ${index}`)),
  );
  await repository.writeEntries([...others, entryOf('Up (2009) (Dublado)')]);
  const [first] = await repository.searchTitles('movie', ['up'], ['s1'], { names: [], limit: 9 });
  expect(first?.title).toBe('Up (2009) (Dublado)');
});

test('a file of the first version keeps its titles and gets an index of their words', async () => {
  // Lays down a file as version 1 with its old tables, trigger and one row. The table has a single
  // language code and no columns for an IMDb id or a group.
  await world.leaveFile(FILE, 1, [
    `CREATE TABLE search_index_entries (id TEXT PRIMARY KEY, source_id TEXT NOT NULL,
      media_kind TEXT NOT NULL, title TEXT NOT NULL, normalized_title TEXT NOT NULL,
      normalized_aliases TEXT NOT NULL, search_text_normalized TEXT NOT NULL, tmdb_id TEXT,
      series_title TEXT, normalized_series_title TEXT, season_number INTEGER,
      episode_number INTEGER, stream_id INTEGER, series_id INTEGER, episode_id INTEGER,
      stream_url TEXT, protocol TEXT NOT NULL, container_extension TEXT, quality_hint TEXT,
      language_code TEXT, language_signal TEXT NOT NULL, last_indexed_at TEXT NOT NULL)`,
    'CREATE VIRTUAL TABLE search_index_fts USING fts5(search_text_normalized)',
    `CREATE TRIGGER search_index_fts_ai AFTER INSERT ON search_index_entries BEGIN
      INSERT INTO search_index_fts(rowid, search_text_normalized)
      VALUES (new.rowid, new.search_text_normalized); END`,
    `INSERT INTO search_index_entries (id, source_id, media_kind, title, normalized_title,
      normalized_aliases, search_text_normalized, protocol, language_code, language_signal,
      last_indexed_at) VALUES ('1', 's1', 'movie', 'Old Film', 'old film', '[]', 'old film',
      'progressive', 'fr', 'explicit', 'long ago')`,
  ]);
  // The first search opens the file and thereby brings it up to date. The words are asked in
  // another order than in the title.
  expect(await find('film old')).toEqual(['Old Film']);
  expect(repository.ftsReady).toBe(true);
  // The one language code becomes a set of one, and "long ago", which is no date, is read as the
  // start of 1970.
  expect(await repository.entryById('1')).toMatchObject({
    languageCodes: new Set(['fr']),
    languageMulti: false,
    lastIndexedAt: new Date(0),
  });
  // Uses columns that the old table lacked, so the write succeeds only if they were added.
  await repository.writeEntries([entryOf('New Film', { imdbId: 'tt1', groupTitle: 'Films' })]);
  // Nothing feeds the index of that time any more.
  expect(await countRows(await repository.open(), 'search_index_fts')).toBe(1);
});

test('an entry comes back as it was written, and a damaged row as far as it can be read', async () => {
  // Nearly every field has a value of its own, so a column that is lost or mixed up with its
  // neighbour shows in the comparison.
  const entry: SearchIndexEntry = entryOf('Stranger Things S01E02', {
    mediaKind: 'episode',
    normalizedAliases: ['things'],
    tmdbId: '66732',
    imdbId: 'tt4574334',
    seriesTitle: 'Stranger Things',
    normalizedSeriesTitle: 'stranger things',
    seasonNumber: 1,
    episodeNumber: 2,
    streamId: 3,
    seriesId: 4,
    episodeId: 5,
    streamUrl: Address.parse('http://panel.example/series/5.mkv'),
    containerExtension: 'mkv',
    qualityHint: '1080p',
    groupTitle: 'Series',
    releaseYear: 2016,
    posterUrl: 'http://panel.example/5.jpg',
    languageCodes: new Set(['en', 'fr']),
    languageMulti: true,
    languageSignal: 'explicit',
  });
  await repository.writeEntries([entry]);
  expect(await repository.entryById(entry.id)).toEqual(entry);

  // A row with most columns absent. The unknown kind falls back to a film, the broken JSON to no
  // aliases, and the empty part between the two commas is dropped instead of becoming a language.
  const damaged = { media_kind: 'film', normalized_aliases: '{', language_codes: 'fr,,en' };
  expect(searchIndexEntryFromRow(damaged)).toMatchObject({
    id: '',
    mediaKind: 'movie',
    normalizedAliases: [],
    languageCodes: new Set(['fr', 'en']),
    protocol: 'unknown',
    lastIndexedAt: new Date(0),
  });
});

test('an episode is found by its number and the title or id of its series', async () => {
  const episode = (season: number, number: number) =>
    entryOf(`Dark S${season}E${number}`, {
      mediaKind: 'episode',
      tmdbId: '70523',
      imdbId: 'tt5753856',
      seriesId: 7,
      seasonNumber: season,
      episodeNumber: number,
    });
  // Episode 2 exists only in season 1, and the film has the same name as the series. A search that
  // ignored season, episode or kind would bring back more than one title.
  await repository.writeEntries([episode(1, 1), episode(1, 2), episode(2, 1), entryOf('Dark')]);
  const wanted = { season: 1, episode: 2 };
  const found = await Promise.all([
    repository.searchEpisodeTitles(['dark'], ['s1'], wanted),
    repository.episodesByTmdb('70523', ['s1'], wanted),
    repository.episodesByImdb('tt5753856', ['s1'], wanted),
    repository.episodesByImdb('tt5753856', ['s2'], wanted),
  ]);
  expect(found.map((entries) => entries.map(({ title }) => title))).toEqual([
    ['Dark S1E2'],
    ['Dark S1E2'],
    ['Dark S1E2'],
    [],
  ]);
  // Series 8 has no episodes at all, so it must be missing from each answer. The number may be
  // left out or given in part.
  const having = async (number?: Partial<WantedNumber>) => [
    ...(await repository.seriesWithEpisodes('s1', [7, 8], number)),
  ];
  expect([await having(), await having({ season: 2 }), await having(wanted)]).toEqual([
    [7],
    [7],
    [7],
  ]);
  // Season 2 exists and so does an episode 2, but not in the same row. Both conditions have to
  // hold for one episode.
  expect([await having({ season: 3 }), await having({ season: 2, episode: 2 })]).toEqual([[], []]);
  // Counts go by the kind of the rows themselves: three episodes share a series id, yet no series
  // entry was written.
  expect(await repository.countsForSource('s1')).toEqual({
    total: 4,
    movies: 1,
    series: 0,
    episodes: 3,
  });
});

test('an episode of a series that is called like a year is found behind a tag that only its source has', async () => {
  const number = { seasonNumber: 1, episodeNumber: 2 };
  // The normalized name has lost "1923", taken for a year, and kept only the tag. The episode can
  // be found only if the search also considers the rest of what is stored.
  const series = { seriesTitle: 'VIX - 1923', normalizedSeriesTitle: 'vix' };
  const episode = entryOf('VIX - 1923 - S01E02', { mediaKind: 'episode', ...series, ...number });
  await repository.writeEntries([episode]);
  const found = await repository.searchEpisodeTitles(['1923'], ['s1'], { season: 1, episode: 2 });
  expect(found.map(({ id }) => id)).toEqual([episode.id]);
});

test('a film that is called like a tag is found with its language behind it', async () => {
  // The normalized title kept the language and lost the name, so "max" has to be found through
  // something else than that field.
  const film = entryOf('Max | ITA', { normalizedTitle: 'ita' });
  await repository.writeEntries([film]);
  const found = await repository.searchTitles('movie', ['max'], ['s1'], { limit: 5 });
  expect(found.map(({ id }) => id)).toEqual([film.id]);
});
