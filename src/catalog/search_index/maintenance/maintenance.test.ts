/*
 * These tests run the upkeep of the search index against a database made anew for each test:
 * labelling titles by language, writing back other names and reading the episodes of series. Most
 * write entries for sources such as `s1` and `s2`, run a step and read the rows back, often with
 * the count it answers. Where episodes are read, a panel world serves `get_series_info` and keeps
 * the actions it was asked for, so the tests can tell how often it was asked as well as what came
 * of it. Such a world is ended by the test that made it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  checkIndex,
  createSourceDatabaseWorld,
  type SourceDatabaseWorld,
} from '../../../core/storage/source_database/testing/source_database_world.ts';
import { RecentAnswers } from '../../../sources/adapters/recent_answers.ts';
import { sourceOf } from '../../../sources/testing/source_of.ts';
import { createPanelWorld, type PanelWorld } from '../../../sources/xtream/testing/panel_world.ts';
import { SearchIndexRepository } from '../search_index_repository.ts';
import { entryOf } from '../testing/entries.ts';
import { writeBackTmdbAliases } from './add_aliases.ts';
import { ensureEpisodeIndex } from './ensure_episode_index.ts';
import { findIncomplete } from './incomplete_series.ts';
import { relabelLanguages } from './relabel_languages.ts';
import { fetchXtreamSeriesEpisodes } from './xtream_episodes.ts';

let databases: SourceDatabaseWorld;
/**
 * Replaced before each test, so helpers must read it when they are called and not keep an earlier
 * one.
 */
let index: SearchIndexRepository;
beforeEach(async () => {
  databases = await createSourceDatabaseWorld();
  index = new SearchIndexRepository(databases.access);
});
afterEach(() => databases.end());

/**
 * Looks only among the movies of `s1`, so a series that has the same words never shows up here.
 */
const find = async (text: string): Promise<string[]> => {
  const found = await index.searchTitles('movie', [text], ['s1'], { limit: 9 });
  return found.map(({ title }) => title);
};

// Of the numbers 0 to 1199 every third has the tag, which makes 400 titles, and "First" and
// "Second" make it 402. The group "QQ| Films Deutsch" is what tells that QQ is German. `s2` has a
// title with the same tag but no such group, so it gets nothing: hints don't pass from one source
// to another.
test('titles without a language get what the tags of their source mean, as far as they have one', async () => {
  await index.writeEntries([
    ...Array.from({ length: 1200 }, (_, number) =>
      entryOf(number % 3 ? `Film x${number}` : `QQ - Film x${number}`),
    ),
    entryOf('First', { groupTitle: 'QQ| Films Deutsch' }),
    entryOf('Second', { groupTitle: 'Films English' }),
    entryOf('QQ - Elsewhere', { sourceId: 's2' }),
  ]);
  expect([await relabelLanguages(index, 's1'), await relabelLanguages(index, 's2')]).toEqual([
    402, 0,
  ]);
  // "QQ - Film x1197" is the 1198th entry, so it gets its language only if the pages of 500 rows
  // go on to the third. "Film x1" has neither tag nor group and must stay without one.
  const titles = ['QQ - Film x0', 'Film x1', 'QQ - Film x1197', 'First', 'Second'];
  const entries = await Promise.all(titles.map((title) => index.entryById(`s1_${title}`)));
  expect(entries.map((entry) => [...(entry?.languageCodes ?? [])])).toEqual([
    ['de'],
    [],
    ['de'],
    ['de'],
    ['en'],
  ]);
  await checkIndex(index, 'search_index_fts_v2');
});

// The film names no language that the index knows by itself; only the group of the other entry
// explains its tag. Both entries are written anew each time, and both count: 2 when the group
// begins to tell something, 0 when it tells the same, 2 when it tells another language. With
// "Films" nothing is told any more, and both lose theirs. That works because `relabelLanguages`
// goes through the rows it guessed before it may return for want of hints.
test('a language that was told by others goes with what told it, and is not written again until then', async () => {
  const film = entryOf('QQ - Film');
  const read = async (groupTitle: string): Promise<unknown> => {
    await index.stageAndReplace('s1', (write) => write([film, entryOf('Other', { groupTitle })]));
    const written = await relabelLanguages(index, 's1');
    return [written, [...(await index.entryById(film.id))!.languageCodes].join()];
  };
  expect(await read('QQ| Films Deutsch')).toEqual([2, 'de']);
  expect(await read('QQ| Films Deutsch')).toEqual([0, 'de']);
  expect(await read('QQ| Films English')).toEqual([2, 'en']);
  expect(await read('Films')).toEqual([2, '']);
});

// Each series has a group of its own name, which `relabelLanguages` leaves out when it gathers
// group titles. Otherwise "Mexico" after the colon could pass for what this source calls a
// language.
test('a group that is called like its series tells nothing of the others', async () => {
  const series = ['Narcos: Mexico', 'Queer Eye: Mexico'];
  await index.writeEntries([
    ...series.map((name) => entryOf(name, { mediaKind: 'series', groupTitle: name })),
    entryOf('Heat', { groupTitle: 'Films' }),
  ]);
  expect(await relabelLanguages(index, 's1')).toBe(0);
});

// In `s1` eight different names follow "IT -", more than the 5 that are needed, so all 8 get
// Italian. "NO - Chapter Two" stands alone and gets nothing. In `s2` six names follow the tag, but
// those that begin with a word for a chapter aren't counted, and too few are left.
test('a word before many names of a source is a tag', async () => {
  const names = ['Jaws', 'Heat', 'Alien', 'Gravity', 'Up', 'Drive', 'Dune', 'Logan'];
  const titles = names.map((name) => `IT - ${name}`);
  const words = [
    'Chapter One',
    'Chapter Two',
    'Kapitel 2',
    'Capítulo 2',
    'Capitolo due',
    'Il film',
  ];
  const chapters = words.map((word) => `IT - ${word}`);
  await index.writeEntries([
    ...[...titles, 'NO - Chapter Two'].map((title) => entryOf(title)),
    ...chapters.map((title) => entryOf(title, { sourceId: 's2' })),
  ]);
  expect([await relabelLanguages(index, 's1'), await relabelLanguages(index, 's2')]).toEqual([
    8, 0,
  ]);
  // A tag that is recognised counts as explicit, so later passes over neutral rows don't take this
  // one up again.
  const jaws = await index.entryById('s1_IT - Jaws');
  expect(jaws).toMatchObject({ languageCodes: new Set(['it']), languageSignal: 'explicit' });
});

// TMDB numbers films and series separately, so the same number on both entries doesn't make them
// the same title.
test('a title is found by its other names, and a film is not given those of a series', async () => {
  await index.writeEntries([
    entryOf('Money Heist', { id: 'series', mediaKind: 'series', tmdbId: '71446' }),
    entryOf('Some Film', { id: 'film', tmdbId: '71446' }),
  ]);
  const sources = [sourceOf('s1')];
  const titles = ['La Casa de Papel', 'Money', '???'];
  await writeBackTmdbAliases(index, { titles, sources, tmdbId: '71446', kind: 'series' });
  // Writing the same names twice must not double them. "???" has no letters to search by and is
  // dropped. "Money" becomes an alias, but adds nothing to the search text, which has the word
  // already.
  await writeBackTmdbAliases(index, { titles, sources, tmdbId: '71446', kind: 'series' });
  expect(await index.entryById('series')).toMatchObject({
    normalizedAliases: ['la casa de papel', 'money'],
    searchTextNormalized: 'money heist la casa de papel',
  });
  // The film has the same number, but names written for a series must not reach it. Without a
  // `kind` the next call writes them to the film.
  expect(await find('casa papel')).toEqual([]);
  await writeBackTmdbAliases(index, { titles, sources, tmdbId: '71446' });
  expect(await find('casa papel')).toEqual(['Some Film']);
  await checkIndex(index, 'search_index_fts_v2');
});

/**
 * Each call makes new `unanswered` and `episodeReadings`, so calls of `ensureEpisodeIndex` share
 * what they remember only when a test hands them the same context.
 */
const contextOf = ({ host }: PanelWorld, reportSourceFailure = vi.fn()) => ({
  index,
  host,
  options: { userAgent: 'test', timeoutMs: 5000 },
  reportSourceFailure,
  unanswered: new Set<string>(),
  episodeReadings: new RecentAnswers(),
});

test('the episodes of a series are read when somebody looks for one, and only once', async () => {
  const world: PanelWorld = await createPanelWorld();
  // Besides two good episodes, season 2 has one without a number and one that is no object. The
  // key "specials" is no number, and season 3 is no list at all.
  world.panel.lists.get_series_info = {
    episodes: {
      2: [
        {
          id: '7',
          episode_num: '3',
          container_extension: '.MKV',
          info: { video: { height: 1080 } },
        },
        { id: 8, title: 'Without a number' },
        { id: 9, episode_num: 4, title: 'The End 720p', container_extension: 'ts' },
        'damaged',
      ],
      specials: [{ id: 10, episode_num: 1, title: 'Extra' }],
      3: 'damaged',
    },
  };
  await index.writeEntries([
    entryOf('Salt Road', { mediaKind: 'series', seriesId: 901, tmdbId: '55' }),
    entryOf('Salt Road', { mediaKind: 'series', seriesId: 902, sourceId: 'broken' }),
  ]);
  const reportSourceFailure = vi.fn();
  const context = contextOf(world, reportSourceFailure);
  const number = { season: 2, episode: 3 };
  const sources = [
    sourceOf('broken'),
    sourceOf('s1', { configValues: world.panel.config }),
    sourceOf('list', { type: 'm3u' }),
  ];
  const series = { title: 'Salt Road', alternativeTitles: [] };
  const added = sources.map((source) => ensureEpisodeIndex(context, source, series, number));
  // `broken` has the series but no usable configuration, which is reported and answers false
  // instead of failing the others. `list` is no panel, so it is neither asked nor reported.
  expect(await Promise.all(added)).toEqual([false, true, false]);
  const known = { ...series, tmdbId: '55' };
  // Nothing is added the second time, and the panel isn't asked again, though the series is now
  // looked for by its number, too.
  expect(await ensureEpisodeIndex(context, sources[1]!, known, number)).toBe(false);
  expect(world.actions()).toEqual(['get_series_info']);
  expect(reportSourceFailure.mock.calls).toMatchObject([
    [{ id: 'broken' }, { code: 'INVALID_SOURCE' }],
  ]);

  // The panel itself is read anew, which takes its episodes away.
  const [row] = await index.entriesForSources(['s1'], {
    clauses: ["media_kind = 'series'"],
    limit: 1,
  });
  await index.stageAndReplace('s1', (write) => write([row!]), { part: 'series' });
  // The context is the same as before, so what it remembers of the first reading must not keep the
  // panel from being asked once the episodes are gone.
  expect(await ensureEpisodeIndex(context, sources[1]!, known, number)).toBe(true);
  expect(world.actions()).toEqual(['get_series_info', 'get_series_info']);

  const { baseUrl } = world.panel.config;
  // The panel gave no title, so it is made of the series name and the number. The season comes
  // from the key "2", and ".MKV" loses its dot and capitals.
  expect(await index.entryById('xtream_episode_s1_7')).toMatchObject({
    title: 'Salt Road E3',
    tmdbId: '55',
    seriesTitle: 'Salt Road',
    seasonNumber: 2,
    episodeNumber: 3,
    containerExtension: 'mkv',
    protocol: 'progressive',
    qualityHint: '1080p',
  });
  // Without `info` the quality is taken from the name, here "The End 720p".
  const end = await index.entryById('xtream_episode_s1_9');
  expect(String(end?.streamUrl)).toBe(`${baseUrl}/series/anna/lamp/9.ts`);
  expect(end).toMatchObject({ protocol: 'mpegTs', qualityHint: '720p' });
  // An episode under a key that is no number is kept, only without a season.
  expect((await index.entryById('xtream_episode_s1_10'))?.seasonNumber).toBeUndefined();
  // These are 7, 9 and 10. The one without a number, the damaged one and the damaged season leave
  // no entries.
  expect((await index.countsForSource('s1')).episodes).toBe(3);
  await world.end();
});

// A few refusals don't end the reading: after 3 of them the other versions are still asked. When
// the panel goes on refusing, it is left alone after 4 requests.
test.each([
  { refusals: 3, asked: 20 },
  { refusals: 20, asked: 4 },
])('with $refusals refusals a panel is asked for $asked of 20 versions', async (panel) => {
  const world: PanelWorld = await createPanelWorld();
  // An object without seasons is still an answer, unlike "busy", so only the disturbed requests
  // count as refusals. No version has the wanted episode.
  world.panel.lists.get_series_info = { episodes: {} };
  const answer = { body: 'busy' };
  world.panel.server.disturb('/player_api.php', { answer, times: panel.refusals });
  const versions = Array.from({ length: 20 }, (_, place) =>
    entryOf('Salt Road', { id: `version ${place}`, mediaKind: 'series', seriesId: 900 + place }),
  );
  await index.writeEntries(versions);
  const context = contextOf(world);
  const source = sourceOf('s1', { configValues: world.panel.config });
  const series = { title: 'Salt Road', alternativeTitles: [] };
  await ensureEpisodeIndex(context, source, series, { season: 1, episode: 1 });
  const asked = world.actions().filter((action) => action === 'get_series_info');
  expect(asked).toHaveLength(panel.asked);
  await world.end();
});

// The series get the numbers 1 to 4 in this order. Only their episodes are written to the index,
// since `findIncomplete` is handed the series rows.
test('only those series of a panel are read again that may have the wanted episode by now', async () => {
  const known = {
    German: [[1, 1]],
    French: [
      [1, 1],
      [1, 2],
    ],
    English: [
      [1, 1],
      [1, 2],
      [1, 3],
    ],
    Unread: [],
  };
  const rows = Object.keys(known).map((title, row) =>
    entryOf(title, { mediaKind: 'series', seriesId: row + 1 }),
  );
  await index.writeEntries(
    Object.entries(known).flatMap(([title, numbers], row) =>
      numbers.map(([seasonNumber, episodeNumber]) =>
        entryOf(`${title} ${seasonNumber}x${episodeNumber}`, {
          mediaKind: 'episode',
          seriesId: row + 1,
          seasonNumber,
          episodeNumber,
        }),
      ),
    ),
  );
  const incomplete = async (season: number, episode: number) => {
    const found = await findIncomplete(index, 's1', rows, { season, episode });
    return found.map(({ row }) => row.title).join(' ');
  };
  // All that were read have the first episode, so only the one that was never read is left.
  expect(await incomplete(1, 1)).toBe('Unread');
  // French and English have 1x2. German has 1x1, the one before, so it may have gone on since.
  expect(await incomplete(1, 2)).toBe('German Unread');
  // English has 1x3 and French has 1x2. German ends at 1x1, two behind, and isn't worth asking.
  expect(await incomplete(1, 3)).toBe('French Unread');
  // Nobody has 1x4 or 2x1, so no version shows that the episode is out, and how far each one got
  // no longer matters.
  expect(await incomplete(1, 4)).toBe('German French English Unread');
  expect(await incomplete(2, 1)).toBe('German French English Unread');
});

const explicitly = (language: string) =>
  ({ languageCodes: new Set([language]), languageSignal: 'explicit' }) as const;

// Where the series tells its language, only a clear mark such as VOSTFR overrules it, and "Dan -"
// doesn't. Where it tells none, a tag before the episode or "(VF)" after the series name does.
// Words within the name itself, such as "Spanish", tell nothing.
test.each([
  ['Salt Road', explicitly('fr'), 'Salt Road - S01E01', 'fr'],
  ['Salt Road', explicitly('de'), 'Salt Road VOSTFR', 'fr'],
  ['Salt Road', explicitly('fr'), 'Dan - The Beginning', 'fr'],
  ['Salt Road', {}, 'FR - Salt Road - S01E01', 'fr'],
  ['Salt Road (VF)', {}, 'Salt Road - S01E01', 'fr'],
  ['The Office (US)', {}, 'Pilot', ''],
  ['The Spanish Princess', {}, 'The New World', ''],
  ['The Spanish Princess', explicitly('en'), 'The New World', 'en'],
])('an episode of %j with %j called %j is in %j', async (name, language, title, spoken) => {
  const world: PanelWorld = await createPanelWorld();
  world.panel.lists.get_series_info = { episodes: { 1: [{ id: 7, episode_num: 1, title }] } };
  const options = { userAgent: 'test', timeoutMs: 5000 };
  const series = entryOf(name, { mediaKind: 'series', seriesId: 901, ...language });
  const { config } = world.panel;
  const episodes = await fetchXtreamSeriesEpisodes(world.host, config, options, series);
  expect([...episodes![0]!.languageCodes].join()).toBe(spoken);
  await world.end();
});

const inSeason = (id: number, season?: number | string) => ({ id, episode_num: 1, season });

// In the first list the empty place 0 makes places 1 and 2 the seasons. The second begins at place
// 0, so the episodes' own seasons, 1 and "2", must win. In an object the key wins over the 9 they
// claim, and a season may be an object itself.
test.each([
  ['a list without numbers', [[], [inSeason(7)], [inSeason(8)]]],
  ['a list that begins with season 1', [[inSeason(7, 1)], [inSeason(8, '2')]]],
  ['an object', { 1: [inSeason(7, 9)], 2: { 4: inSeason(8, 9) } }],
])('episodes that come in %s have their seasons', async (_, seasons) => {
  const world: PanelWorld = await createPanelWorld();
  world.panel.lists.get_series_info = { episodes: seasons };
  const options = { userAgent: 'test', timeoutMs: 5000 };
  const series = entryOf('Salt Road', { mediaKind: 'series', seriesId: 901 });
  const { config } = world.panel;
  const episodes = await fetchXtreamSeriesEpisodes(world.host, config, options, series);
  expect(episodes?.map(({ episodeId, seasonNumber }) => [episodeId, seasonNumber])).toEqual([
    [7, 1],
    [8, 2],
  ]);
  await world.end();
});
