/*
 * Runs small made-up searches through mergeAndRank from end to end, and checks rankScore and
 * fallbackSearchWords by tables. A test builds items of the film database and entries of sources,
 * and reads from the two lists which entries went to which title, in what order the titles stand
 * and which entry is picked. No state is shared between tests, but the order of arguments matters:
 * an item's place takes a hundredth of a point each, which settles ties.
 */
import { expect, test } from 'vitest';
import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';
import { parseReleaseYear } from '../../titles/names/release_year.ts';
import { entryOf } from '../search_index/testing/entries.ts';
import type { TmdbListItem } from '../tmdb/tmdb_titles.ts';
import { mergeAndRank } from './merge_and_rank.ts';
import { rankScore, SearchQuery } from './rank_score.ts';
import { fallbackSearchWords } from './source_availability_provider.ts';

/**
 * The key has to begin with "tv" or "movie", since the media type is read from it. An entry with
 * tmdbId "1" belongs to "movie:1", because matchKnownTitles first takes entries by the key of the
 * item.
 */
const itemOf = (key: string, title: string, year?: string): TmdbListItem => ({
  key,
  title,
  overview: '',
  provider: 'tmdb',
  mediaType: key.startsWith('tv') ? 'tv' : 'movie',
  year,
  genreIds: [],
});

/**
 * The viewer's language is always English here, so an entry in English or in several languages
 * gains 6 points. The entries come last, as rest arguments, so that a test can leave them out.
 */
const found = (
  typed: string,
  known: readonly TmdbListItem[],
  ...entries: readonly SearchIndexEntry[]
) => {
  return mergeAndRank(SearchQuery.parse(typed), {
    known,
    entries,
    preferredLanguage: 'en',
    habitOf: () => 'none',
  });
};

// The first row is 100 for the same name, 18 for a source that has it, 12 for the right year and 6
// for the language. A wrong year costs 8, hence 92. "dunes" gets 75 and not 85, because 85 needs a
// space after the typed text. A name that lacks a typed word still gets 50, never nothing.
test.each([
  ['Dune 2021', 'dune', 2021, true, true, 136],
  ['Dune 2021', 'dune', 2021, true, false, 130],
  ['Dune 2021', 'dune', 1984, false, false, 92],
  ['dune', 'dune part two', undefined, false, false, 85],
  ['dune', 'dunes', undefined, false, false, 75],
  ['dune', 'the dune', undefined, false, false, 75],
  ['two dune', 'part dune two', undefined, false, false, 65],
  ['dune two', 'dune', undefined, false, false, 50],
])('searched "%s", "%s" of %s scores %i', (...values) => {
  const [typed, name, year, isLocal, isInPreferredLanguage, score] = values;
  // One name, place 0 and no atLeast: nothing is taken off for a second name or the place, and no
  // floor hides a low likeness.
  const title = { names: [name], year, isLocal, isInPreferredLanguage, position: 0 };
  expect(rankScore(SearchQuery.parse(typed), title)).toBe(score);
});

test('a title is listed once, whether its sources give its number, its year or its name alone', () => {
  const numbered = entryOf('Dune (2021) FHD', { id: 'a', tmdbId: '438631', releaseYear: 2021 });
  const dated = entryOf('Dune', { id: 'b', releaseYear: 2021, languageCodes: new Set(['en']) });
  const named = entryOf('Dune', { id: 'c' });
  const dune = itemOf('movie:438631', 'Dune', '2021');
  const { movies } = found('dune', [dune], numbered, dated);
  expect(movies).toMatchObject([
    { item: dune, localCount: 2, languageCodes: new Set(['en']), pickedEntry: { id: 'b' } },
  ]);
  // The entry without a year is found as well, since takeNamed looks for the name with the year
  // and then without it.
  expect(found('dune', [dune], numbered, named).movies).toMatchObject([{ localCount: 2 }]);
  // Also when the film database is away.
  expect(found('dune', [], numbered, dated).movies).toMatchObject([
    { item: { key: 'movie:438631', provider: 'tmdb', year: '2021' }, localCount: 2 },
  ]);
});

// An original title or a source's name counts one point less than the shown one. So "Crash" as
// original title gets 99, which beats "Crash Test" with 85 but not a film that is shown as
// "Crash".
test('a title counts by its best name', () => {
  const collision = { ...itemOf('movie:1', 'Collision', '2004'), originalTitle: 'Crash' };
  const dieHard = itemOf('movie:2', 'Die Hard', '1988');
  const entry = entryOf('Stirb langsam', { tmdbId: '2' });
  const first = (typed: string, ...known: readonly TmdbListItem[]) =>
    found(typed, known, entry).movies[0]?.item.key;
  expect(first('crash', itemOf('movie:3', 'Crash Test'), dieHard, collision)).toBe('movie:1');
  expect(first('crash', collision, dieHard, itemOf('movie:3', 'Crash'))).toBe('movie:3');
  expect(first('stirb langsam', itemOf('movie:3', 'Stirb langsam 2'), dieHard)).toBe('movie:2');
});

test('what the film database finds by names that it keeps for itself comes before guesses', () => {
  // The second part stands first and is in several languages, so it has every advantage. With the
  // usual floor of 65 it would get 65 + 18 + 6 = 89 and lead; as a sequel it gets 58 + 18 + 6 =
  // 82, just below the 82.99 that the first film has at least.
  const names = ['The Godfather Part II', 'The Godfather', 'The Pat'];
  const known = names.map((name, place) => itemOf(`movie:${place + 1}`, name));
  const entries = names.map((name, place) =>
    entryOf(name, { tmdbId: String(place + 1), languageMulti: place === 0 }),
  );
  // No floor holds for what only a source has: 50 + 18 + 6 less 0.03 is 73.97.
  const guess = entryOf('Der Sturm', { languageMulti: true });
  const { movies } = found('der pate', known, ...entries, guess);
  expect(movies.map(({ item }) => item.title)).toEqual([
    'The Godfather',
    'The Pat',
    'The Godfather Part II',
    'Der Sturm',
  ]);
});

// The last three rows guard against cutting too much: a word that merely resembles a mark, or a
// mark that is the whole name, has to stay.
test.each([
  ['Der Pate OmU', 'Der Pate', 1],
  ['Il padrino SUB ITA', 'Il padrino', 1],
  ['El padrino VOSE', 'El padrino', 1],
  ['The Godfather Eng Subs', 'The Godfather', 1],
  ['Urban Legends', 'Urban', 2],
  ['The Sub', 'The', 2],
  ['Omu', 'Vose', 2],
])('"%s" and "%s" are %i', (version, title, count) => {
  // Any search would do, as a low score doesn't remove a title. The version is given first on
  // purpose: groupVersions has to move the plain title before it, or the version would be picked.
  const { movies } = found('e', [], entryOf(version), entryOf(title));
  expect(movies).toHaveLength(count);
  if (count === 1) expect(movies).toMatchObject([{ item: { title }, pickedEntry: { title } }]);
});

test('a title that ends like a version is known by its whole name', () => {
  const known = [itemOf('movie:1', 'Omu', '2020'), itemOf('movie:2', 'Ala Omu', '2020')];
  // "Ala Omu" without its ending would be "Ala". It is therefore taken by its whole name before
  // groupVersions cuts endings, and namesOf keeps it whole, or takeRenamed would also take the
  // entry "Ala" for it.
  const entries = ['Omu', 'Ala', 'Ala Omu'].map((title) => entryOf(title, { releaseYear: 2020 }));
  const { movies } = found('omu', known, ...entries);
  expect(movies.map(({ item, pickedEntry }) => [item.title, pickedEntry?.title])).toEqual([
    ['Omu', 'Omu'],
    ['Ala Omu', 'Ala Omu'],
    ['Ala', 'Ala'],
  ]);
});

test('what a source calls as typed is the one title that was found under another name', () => {
  const angels = itemOf('movie:1', 'Angels & Demons', '2009');
  const entry = entryOf('Illuminati', { releaseYear: 2009 });
  const count = (typed: string, own: SearchIndexEntry, ...known: readonly TmdbListItem[]) =>
    found(typed, known, own).movies.map(({ localCount }) => localCount);
  expect(count('illuminati', entry, angels)).toEqual([1]);
  // Without a year the entry doesn't have the key that takeTyped looks for, so it stays a title of
  // its own. It leads with 100 + 18 points against the floor of 65.
  expect(count('illuminati', entryOf('Illuminati'), angels)).toEqual([1, 0]);
  // Of one that has a year all versions are the same film.
  const version = entryOf('Illuminati VOSTFR');
  expect(found('illuminati', [angels], entry, version).movies).toMatchObject([{ localCount: 2 }]);
  // Nobody knows which of the two.
  expect(count('illuminati', entry, angels, itemOf('movie:2', 'Up', '2009'))).toEqual([1, 0, 0]);
  // The year is part of the key, so an entry of 2009 is not given to a film of 2000.
  expect(count('illuminati', entry, itemOf('movie:1', 'Angels & Demons', '2000'))).toEqual([1, 0]);
  // This title has the typed word in its own name, which already explains why it was found. It is
  // thus not taken for a renamed one.
  expect(count('illuminati', entry, itemOf('movie:1', 'Illuminati: Night', '2009'))).toEqual([
    1, 0,
  ]);
  // Only the year tells that an article is missing.
  const heat = itemOf('movie:3', 'The Heat', '2013');
  // "The Heat" does contain "heat", so it doesn't count as renamed; it is matched because the two
  // names are alike but for the article.
  expect(count('heat', entryOf('Heat', { releaseYear: 2013 }), heat)).toEqual([1]);
  expect(count('heat', entryOf('Heat'), heat)).toEqual([1, 0]);
});

test("of a title's languages the viewer's comes first, wherever the source has it", () => {
  const entries = ['de', 'ar', 'es', 'en'].map((code) =>
    entryOf('Dune', { id: code, languageCodes: new Set([code]) }),
  );
  const [dune] = found('dune', [], ...entries).movies;
  // A set keeps the order in which its values were first added, so "en" moves to the front and
  // isn't repeated.
  expect([...dune!.languageCodes]).toEqual(['en', 'de', 'ar', 'es']);
});

test('a title that begins with a name in capitals is one with what sources write in capitals', () => {
  const miami = itemOf('tv:1620', 'CSI: Miami', '2002');
  const entry = entryOf('CSI: MIAMI', { mediaKind: 'series' });
  // Under the French title the original one is left for takeRenamed to look for the entry by.
  const french = { ...miami, title: 'Les Experts : Miami', originalTitle: miami.title };
  for (const item of [miami, french]) {
    expect(found('miami', [item], entry).series).toMatchObject([{ item, localCount: 1 }]);
  }
});

test("what is called as typed comes first, also if its name begins like a source's tag", () => {
  const first = itemOf('tv:1', 'CSI: Crime Scene Investigation', '2000');
  const held = entryOf('Crime Scene Investigation', { mediaKind: 'series', tmdbId: '1' });
  const vegas = entryOf('CSI: Vegas', { mediaKind: 'series' });
  const { series } = found('csi: vegas', [first], held, vegas);
  // The readings of the written title bring "CSI: Vegas" above the floor of 65 that the other
  // series has. Both are held by a source, so those 18 points decide nothing.
  expect(series.map(({ item }) => item.title)).toEqual(['CSI: Vegas', first.title]);
  // Of several that begin so the film database knows the first.
  expect(found('csi', [first], held, vegas).series).toMatchObject([{ item: first }, {}]);
  const english = entryOf('M', { tmdbId: '1' });
  const german = entryOf('M - Eine Stadt sucht einen Mörder');
  const { movies } = found('m - eine stadt', [itemOf('movie:1', 'M', '1931')], english, german);
  expect(movies.map(({ pickedEntry }) => pickedEntry)).toEqual([german, english]);
});

test('titles are one however they are spelled, but not for what follows a colon', () => {
  const notice = itemOf('movie:1', 'Red Notice', '2021');
  const sas = itemOf('movie:2', 'SAS: Red Notice', '2021');
  const water = itemOf('movie:3', 'Avatar: The Way of Water', '2022');
  const law = itemOf('movie:4', 'Law & Order', '2020');
  const jaws = itemOf('movie:5', 'Jaws', '1975');
  const titles = [
    'SAS: Red Notice (2021)',
    'Red Notice (2021)',
    'AVATAR: The Way of Water (2022)',
    'Law and Order (2020)',
    'VIX: Jaws (1975)',
  ];
  // The year has to be set apart from the title, because matching reads it from releaseYear.
  const entries = titles.map((title) => entryOf(title, { releaseYear: parseReleaseYear(title) }));
  const { movies } = found('e', [notice, sas, water, law, jaws], ...entries);
  // "SAS: Red Notice" goes by its whole name first. Were the part before the colon dropped at
  // once, both films of 2021 would be "Red Notice". "VIX: Jaws" finds nothing by its whole name
  // and is matched in the second pass.
  expect(movies.map(({ item, pickedEntry }) => [item.key, pickedEntry?.title])).toEqual([
    ['movie:1', titles[1]],
    ['movie:2', titles[0]],
    ['movie:3', titles[2]],
    ['movie:4', titles[3]],
    ['movie:5', titles[4]],
  ]);
});

test('a title is one with what sources write behind its name: the article that it begins with', () => {
  const titles = [
    ['The Lion King', 'Lion King, The (1994)', 'The Lion King'],
    ['La Haine', 'FR - Haine, La MULTI'],
    ["L'Exorciste", "Exorciste, L' (1973)", 'L’Exorciste'],
    ['Das Boot', 'Boot, Das 1981 1080p'],
    ['The Hobbit: An Unexpected Journey', 'Hobbit, The: An Unexpected Journey (2012)'],
    ['The Good, the Bad and the Ugly', 'The Good, the Bad and the Ugly'],
  ] as const;
  const known = titles.map(([name], place) => itemOf(`movie:${place + 1}`, name));
  // The first name of a row is the film database's and is left out here; the rest are what sources
  // write.
  const entries = titles.flatMap(([, ...written]) => written.map((title) => entryOf(title)));
  const { movies } = found('e', known, ...entries);
  const counts = movies.map(({ item, localCount }) => [item.title, localCount]);
  // Compared as maps, since the order of the titles doesn't matter here.
  expect(new Map(counts as [string, number][])).toEqual(
    new Map(titles.map(([name, ...written]) => [name, written.length])),
  );
  // Also when the film database is away.
  const [own] = found('the lion king', [], ...entries.slice(0, 2)).movies;
  expect(own).toMatchObject({ localCount: 2 });
});

test('without the film database sources that tell more or less of a title still tell of one', () => {
  const count = (...entries: readonly SearchIndexEntry[]) =>
    found('dune', [], ...entries).movies.map(({ localCount }) => localCount);
  const numbered = entryOf('Dune', { id: 'a', tmdbId: '438631' });
  const dated = entryOf('Dune', { id: 'b', releaseYear: 2021 });
  const named = entryOf('Dune', { id: 'c' });
  const old = entryOf('Dune', { id: 'd', releaseYear: 1984 });
  expect(count(numbered, dated, named)).toEqual([3]);
  // wholeGroups starts from numbered groups, so the order in which the entries come changes
  // nothing.
  expect(count(dated, named, numbered)).toEqual([3]);
  // With no number to start from, the name without a year takes the dated group, because there is
  // just one such year.
  expect(count(named, dated)).toEqual([2]);
  // Which of the two the number means nobody knows.
  expect(count(numbered, dated, old)).toEqual([1, 1, 1]);
  // The film database calls it as the app's language does, the sources in another.
  const french = itemOf('movie:438631', 'La dune', '2021');
  // The French item passes its year to namesOf, so "Dune" is looked for with 2021 and then without
  // a year, and 1984 is left. That one leads because "Dune" is its shown name, worth 100, while
  // for the French item it is a further name, worth 99.
  expect(found('dune', [french], numbered, dated, named, old).movies).toMatchObject([
    { localCount: 1, pickedEntry: { id: 'd' } },
    { item: french, localCount: 3 },
  ]);
});

test('series that only their countries tell apart are two, but to the film database', () => {
  const names = ['Ghosts (US)', 'EN - Ghosts (UK)', 'FR - Ghosts (US)', 'Ghosts'];
  const entries = names.map((name) => entryOf(name, { id: name, mediaKind: 'series' }));
  const listed = (...known: readonly TmdbListItem[]) =>
    found('ghosts', known, ...entries).series.map(({ item, localCount }) => [
      item.title,
      localCount,
    ]);
  expect(listed()).toEqual([
    ['Ghosts (US)', 3],
    ['Ghosts (UK)', 1],
  ]);
  // Groups are split by country in wholeGroups alone, which sees just what no known title has
  // taken.
  expect(listed(itemOf('tv:1', 'Ghosts', '2021'))).toEqual([['Ghosts', 4]]);
});

test('what only a source has is listed too, before what nobody can play', () => {
  // The number "0" doesn't become a key: the item is expected under "local:" with the id of its
  // entry.
  const own = entryOf('[FR] Holiday in Lorn (2019) 1080p', {
    id: 'x',
    tmdbId: '0',
    releaseYear: 2019,
  });
  const series = entryOf('Holiday', { mediaKind: 'series', tmdbId: '7' });
  const other = itemOf('movie:1', 'Holiday');
  const { movies, series: shows } = found('holiday', [other], own, series);
  // A longer name that can be played gets 85 + 18 less 0.01, more than the 100 of the exact name
  // that no source has.
  expect(movies).toMatchObject([
    { item: { key: 'local:x', title: 'Holiday in Lorn', provider: 'local', year: '2019' } },
    { item: other, localCount: 0, pickedEntry: undefined },
  ]);
  expect(shows).toMatchObject([{ item: { key: 'tv:7', mediaType: 'tv' } }]);
});

test('neither list has more than forty titles', () => {
  // The film comes last of 51 equal names, so it would be lost if the limit were applied before
  // films and series are parted.
  const many = Array.from({ length: 50 }, (_, index) => itemOf(`tv:${index + 1}`, 'Dune'));
  const { movies, series } = found('dune', [...many, itemOf('movie:1', 'Dune')]);
  expect([movies.length, series.length]).toEqual([1, 40]);
});

test.each([
  ['the dark knight rises', ['the dark knight', 'dark knight rises', 'dark', 'knight', 'rises']],
  ['up there', ['up', 'there']],
  ['france 3', ['france']],
  ['dune', []],
])('"%s" is also looked for as %j', (text, terms) => {
  // The order of the terms is checked too: the longer phrases stand before the single words.
  expect(fallbackSearchWords(text)).toEqual(terms);
});
