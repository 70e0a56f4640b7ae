/*
 * Runs the title matcher over entries built in memory and checks which one it takes for the wanted
 * film or series. Spellings and their similarity are tested first, then whole matches: the matcher
 * reads each entry's written name, adds what year and episode title say, and sorts by confidence.
 * A confidence of exactly 1 means surely the title, while whatever is merely called alike is
 * capped just below it. That is why most tables ask only whether the confidence equals 1. Some
 * tests also pass a function that tells how often a source writes a word beside names.
 */
import { expect, test } from 'vitest';
import { normalizeTitle } from '../../titles/names/normalize_title.ts';
import { matchEpisodesByTitle, matchMoviesByTitle, tellApartByYear } from './match_by_title.ts';
import { entryOf } from './testing/entries.ts';
import { titleSimilarity, titleVariants } from './title_match.ts';

// Each title gives its normalized spelling and the same without spaces. A spelling that is already
// there is not added again: the repeated title gives nothing new, "dark" is the same in one piece,
// and " - " normalizes to nothing and is left out.
test('a title is looked for in words and in one piece', () => {
  expect(titleVariants('Breaking Bad', ['Breaking Bad', 'Dark', ' - '])).toEqual([
    'breaking bad',
    'breakingbad',
    'dark',
  ]);
});

// Only the presence of the one spelling is checked, so a title may have further variants. The rows
// cover a hyphen that joins two words, a subtitle left off after a number, a dropped "Vol." and a
// digit written as a word.
test.each([
  ['Spider-Man: Homecoming', 'spiderman homecoming'],
  ['Home Alone 2: Lost in New York', 'home alone 2'],
  ['Kill Bill: Vol. 2', 'kill bill 2'],
  ['3 Idiots', 'three idiots'],
])('%j is looked for as %j, too', (title, spelling) => {
  expect(titleVariants(title)).toContain(spelling);
});

// The order of the arguments matters: "office us" begins with the wanted "office" and gets 850,
// but for the wanted "the office" it shares a single word and gets 100. A candidate that has the
// wanted words only further in gets 700, and an empty one 0.
test.each([
  ['the office', 'the office', 1000],
  ['office us', 'office', 850],
  ['the office', 'office', 700],
  ['office us', 'the office', 100],
  ['dark', 'the office', 0],
  ['', 'office', 0],
])('"%s" is like "%s" by %i', (candidate, wanted, similarity) => {
  expect(titleSimilarity(candidate, wanted)).toBe(similarity);
});

// The wanted year stands in the title only. "Pilot" has the right series but loses 0.15 for 1978.
// "Bastille Day" shares two words with the series, 100 each, which makes 0.2. "Other" shares just
// "the" with the alternative title, and its year takes the sum below zero, where it is clamped to
// 0. It still stays in the list, since entries are dropped by name before the year counts.
// "Nothing" shares no word and is gone.
test('the surest episodes come first, judged by series, episode title and year', () => {
  const episode = (title: string, series: string, releaseYear?: number) =>
    entryOf(title, { mediaKind: 'episode', normalizedSeriesTitle: series, releaseYear });
  const entries = [
    episode('Other', 'the end', 2001),
    episode('Pilot', 'battlestar galactica', 1978),
    episode('Bastille Day', 'galactica 1980 battlestar'),
    episode('Water', 'battlestar galactica', 2004),
    episode('Nothing', 'dark'),
  ];
  const found = matchEpisodesByTitle(entries, {
    title: 'Battlestar Galactica (2004)',
    alternativeTitles: ['The Beginning'],
  });
  expect(found.map(({ entry, confidence }) => [entry.title, confidence])).toEqual([
    ['Water', 1],
    ['Pilot', 0.85],
    ['Bastille Day', 0.2],
    ['Other', 0],
  ]);
  expect(found[0]).toMatchObject({
    matchKind: 'titleFallback',
    matchedTitle: 'battlestar galactica',
  });
  // An equal episode title adds half of a full score to that of the series.
  const [best] = matchEpisodesByTitle(entries, {
    title: 'Galactica',
    alternativeTitles: [],
    episodeTitle: 'Bastille Day',
  });
  expect(best?.entry.title).toBe('Bastille Day');
});

// The equal episode title lifts "lost in space" and the "lost" of 1974 above a full score, so both
// are cut to the same value just below 1. The sort is stable and leaves those two in the order
// they were given.
test('only what is called exactly so is surely the title, whatever else it shares', () => {
  const pilot = (series: string, releaseYear?: number) =>
    entryOf(`${series} Pilot`, {
      normalizedTitle: 'pilot',
      normalizedSeriesTitle: series,
      releaseYear,
    });
  const found = matchEpisodesByTitle(
    [pilot('lost in space', 2004), pilot('lost', 1974), pilot('lost', 2004)],
    { title: 'Lost (2004)', alternativeTitles: [], episodeTitle: 'Pilot' },
  );
  expect(found.map(({ entry, confidence }) => [entry.title, confidence < 1])).toEqual([
    ['lost Pilot', false],
    ['lost in space Pilot', true],
    ['lost Pilot', true],
  ]);
});

// The films of 2022 and 2021 tie at 1 and keep the order they were given in, so the exact year
// does not come first here. The one of 1984 loses 0.15 and can't be sure.
test('a remake is not taken for the film, which other countries may have seen a year later', () => {
  const film = (releaseYear: number) => entryOf(`Dune (${releaseYear})`, { releaseYear });
  const wanted = { title: 'Dune', alternativeTitles: [], releaseYear: 2021 };
  const found = matchMoviesByTitle([film(1984), film(2022), film(2021)], wanted);
  expect(found.map(({ entry, confidence }) => [entry.releaseYear, confidence])).toEqual([
    [2022, 1],
    [2021, 1],
    [1984, 0.85],
  ]);
});

test('a source with films of one name from two years tells by the year which is meant', () => {
  const film = (title: string, releaseYear?: number) => entryOf(title, { releaseYear });
  // One film of the wanted year, one of the year after and one without a year, all of the same
  // source, because years are compared within a source only.
  const entries = [film('Dune (2022)', 2022), film('Dune 4K'), film('Dune (2021) Hindi', 2021)];
  const wanted = { title: 'Dune', alternativeTitles: [], releaseYear: 2021 };
  const surely = (some: typeof entries) =>
    tellApartByYear(matchMoviesByTitle(some, wanted), 2021)
      .filter(({ confidence }) => confidence === 1)
      .map(({ entry }) => entry.title);
  // The source has both 2021 and 2022, so the entry without a year may be either film and is no
  // longer sure, nor is the one of 2022.
  expect(surely(entries)).toEqual(['Dune (2021) Hindi']);
  // Without the film of 2021 there is a single known year, nothing to tell apart, and both entries
  // stay sure.
  expect(surely(entries.slice(0, 2))).toEqual(['Dune (2022)', 'Dune 4K']);
});

// A number may be part of a name or a year: "2049" makes another film of "Blade Runner", and
// "1917" is a title although it looks like a year. "Trailer" does no harm where the wanted title
// has the word itself, but behind "Park Boys" it marks something else than the film.
test.each([
  ['Blade Runner', 1982, 'Blade Runner (1982) HD', true],
  ['Blade Runner', 1982, 'Blade Runner 2049 HD', false],
  ['Blade Runner', undefined, 'Blade.Runner.2049.2017.1080p.mkv', false],
  ['Blade Runner 2049', 2017, 'Blade Runner 2049 (2017)', true],
  ['Blade Runner 2049', 2017, 'Blade Runner HD', false],
  ['1917', 2019, '1917.2019.1080p.mkv', true],
  ['CSI: Miami', 2002, 'CSI: MIAMI HD', true],
  ['CSI: Miami', 2002, 'FR | CSI: Miami HD', true],
  ['CSI: Miami', 2002, 'Miami', false],
  ['Alien: Romulus', 2024, 'ALIEN - ROMULUS (2024)', true],
  ['Trailer Park Boys', 2006, 'Trailer Park Boys HD', true],
  ['Park Boys', 2006, 'Park Boys (Trailer)', false],
])('of %j (%s) the entry %j is surely the film itself: %j', (title, releaseYear, entry, isSo) => {
  const wanted = { title, alternativeTitles: [], releaseYear };
  const [match] = matchMoviesByTitle([entryOf(entry)], wanted);
  // The false rows need a match as well, one below 1. If nothing were found, this line would throw
  // instead of passing for "not sure".
  expect(match!.confidence === 1).toBe(isSo);
});

// "WEB" counts as a word about the file only in company such as "WEB-DL" or behind the year; right
// after the name, even before "1080p", it may belong to the title. Numerals, "US" and "Part 2"
// make the name another one, also where the year is right.
test.each([
  ['Zero Hour Bakery HD', true],
  ['Zero Hour Bakery ᵁᴴᴰ', true],
  ['FR| Zero Hour Bakery VF HD', true],
  ['Zero Hour Bakery 2022 1080p WEB-DL', true],
  ['Zero Hour Bakery (2022) Blu-Ray H.265', true],
  ['Zero.Hour.Bakery.2022.1080p.x264-GROUP.mkv', true],
  ['Zero.Hour.Bakery.2022.FRENCH.WEB.DDP5.1.H.264-GROUP', true],
  ['ZERO HOUR BAKERY (2022) | EN', true],
  ['Zero Hour Bakery en castellano', true],
  ['Zero Hour Bakery II', false],
  ['Zero Hour Bakery VI 1080p', false],
  ['Zero Hour Bakery US', false],
  ['ZERO HOUR BAKERY WEB', false],
  ['Zero Hour Bakery Web 1080p', false],
  ['Zero Hour Bakery Stories HD', false],
  ['Zero Hour Bakery Stories (2022)', false],
  ['Zero Hour Bakery 2022 Part 2', false],
  ['The Zero Hour Bakery Murders 4K', false],
])('%j is called exactly like the film, apart from words about the file: %j', (title, isSo) => {
  const wanted = { title: 'Zero Hour Bakery', alternativeTitles: [], releaseYear: 2022 };
  const [match] = matchMoviesByTitle([entryOf(title)], wanted);
  expect(match!.confidence === 1).toBe(isSo);
});

const redNotice = { title: 'Red Notice', alternativeTitles: ['Alerta roja'], releaseYear: 2021 };
const chapterTwo = {
  title: 'It Chapter Two',
  alternativeTitles: ['It: Chapter Two'],
  releaseYear: 2019,
};
const killBill = { title: 'Kill Bill: Vol. 2', alternativeTitles: [], releaseYear: 2004 };
/**
 * The table below takes it with and without "Saga 7: The End". That alternative title is what lets
 * the bare "Saga 7" stand for this part, given the right year.
 */
const lastSaga = {
  title: 'Saga: Part 2',
  alternativeTitles: ['Saga 7 - Part 2', 'Saga 7: The End'],
  releaseYear: 2011,
};
const us = { title: 'Ghosts', alternativeTitles: [], releaseYear: 2021 };

// No habits of the source are passed, so a word before the name is judged by itself: "NF" and
// "LAT" may stand there, "SAS" may not, even with the right year. In brackets a language is fine,
// but a country such as "UK" names another version unless the year or an alternative title
// confirms it. A number counts by its company: "AAC 2.0" is sound, "Ghosts 2.0" another title.
test.each([
  [redNotice, 'NF - Red Notice (2021)', true],
  [redNotice, 'SAS: Red Notice (2021)', false],
  [redNotice, 'SAS - RED NOTICE (2021)', false],
  [redNotice, 'LAT - Alerta roja 4K', true],
  [redNotice, 'Red Notice (2021) Hindi Dubbed', true],
  [redNotice, 'Red Notice (2021) Trailer', false],
  [chapterTwo, 'IT: Chapter Two (2019)', true],
  [chapterTwo, 'EN - IT: CHAPTER 2 4K', true],
  [{ title: 'It', alternativeTitles: [], releaseYear: 2017 }, 'IT - 2017', true],
  [{ title: 'It', alternativeTitles: [], releaseYear: 2017 }, 'IT 2017 HD', true],
  [{ title: '2012', alternativeTitles: [], releaseYear: 2009 }, 'FR - 2012 FHD', true],
  [killBill, 'Kill Bill 2 (2004)', true],
  [killBill, 'Kill Bill (2004)', false],
  [us, 'Ghosts (UK)', false],
  [us, 'Ghosts [FR]', true],
  [us, 'Ghosts (VF)', true],
  [us, 'Ghosts (DE)', true],
  [us, 'IT: Ghosts', true],
  [us, '(FR) Ghosts', true],
  [us, '4K Ghosts 2021', true],
  [us, 'Ghosts (Norsk tale) Full HD 5.1', true],
  [us, 'Ghosts (German Part 2)', false],
  [us, 'Ghosts 2021 CAM', true],
  [us, '2021: Ghosts', true],
  [us, '🎥 FR - Ghosts', true],
  [us, 'FR / Ghosts', true],
  [us, 'HBO Max - Ghosts-2021', true],
  [us, 'Ghosts [7.8] AAC 2.0', true],
  [us, 'Ghosts 2.0', false],
  [us, 'Ghosts (2021) Behind the Scenes', false],
  [us, 'Ghosts (2020) II', false],
  [us, 'Ghosts (2021) Making Of', false],
  [{ ...lastSaga, alternativeTitles: ['Saga 7 - Part 2'] }, 'Saga 7 (2010)', false],
  [lastSaga, 'Saga 7 (2011)', true],
  [us, 'Ghosts (US) (2021)', true],
  [{ ...us, alternativeTitles: ['Ghosts (US)'] }, 'Ghosts (US)', true],
  [{ ...us, alternativeTitles: ['Ghosts (US)'] }, 'Ghosts (UK)', false],
  [
    { title: 'Chapter Two', alternativeTitles: [], releaseYear: 1979 },
    'It - Chapter Two HD',
    false,
  ],
  [{ title: 'Quasi amici', alternativeTitles: [], releaseYear: 2011 }, 'IT - Quasi amici HD', true],
  // A missing article is no other film if the year says so.
  [{ title: 'The Heat', alternativeTitles: [], releaseYear: 2013 }, 'HEAT 4K', false],
  [{ title: 'The Godfather', alternativeTitles: [], releaseYear: 1972 }, 'Godfather (1972)', true],
  [
    {
      title: 'The Lord of the Rings: The Return of the King',
      alternativeTitles: [],
      releaseYear: undefined,
    },
    'The Lord of the Rings and the Return of a King',
    false,
  ],
])('of %j, %j is surely the title: %j', (wanted, written, isSo) => {
  const [match] = matchMoviesByTitle([entryOf(written)], wanted);
  expect(match!.confidence === 1).toBe(isSo);
});

// Here the source is said to write any word beside many names. That makes room for tags like
// "PLUTO TV", though some of them still need the right year behind the name. Trailers, a
// "Making-of" and parts like "2/2" are not the film whatever the habit.
test.each([
  ['2001 - Ghosts', false],
  ['2024 - Ghosts (2021)', true],
  ['PREMIUM - Ghosts (2021)', true],
  ['POKEMON - Ghosts', false],
  ['PLUTO TV - Ghosts', false],
  ['PLUTO TV - Ghosts (2021)', true],
  ['[GOLD] Ghosts', true],
  ['Box Office | Ghosts', true],
  ['Ghosts (2021) Dansk tale', true],
  ['Ghosts 2021 Netflix', true],
  ['Ghosts Version Française', true],
  ['Ghosts (2021) Making-of', false],
  ['Ghosts (2021) Tráiler', false],
  ['Ghosts (2021) Behind the Scenes', false],
  ['Ghosts (2021) 2/2', false],
  ['Ghosts 2021 Part2', false],
  ['Thriller: Ghosts', false],
])('in a source that writes many titles so, %j is surely that of 2021: %j', (written, isSo) => {
  const [match] = matchMoviesByTitle([entryOf(written)], us, () => 'many');
  expect(match!.confidence === 1).toBe(isSo);
});

test.each([
  ['none', []],
  ['some', ['SAS - Red Notice (2021)']],
  ['many', ['SAS - Red Notice', 'SAS - Red Notice (2021)', 'SAS - Red Notice (2022)']],
] as const)(
  'where a source writes "SAS" beside names (%s), it plays %j, but unasked behind the film itself only with its year',
  (habit, playing) => {
    // Without a year, with the wanted one, and with the one after it.
    const entries = ['', ' (2021)', ' (2022)'].map((year) => entryOf(`SAS - Red Notice${year}`));
    // The habit under test is given for "SAS" alone; for other words the answer is "known", so
    // that they don't influence the result.
    const surely = (some: typeof entries) =>
      matchMoviesByTitle(some, redNotice, (_, { word }) => (word === 'SAS' ? habit : 'known'))
        .filter(({ confidence }) => confidence === 1)
        .map(({ entry }) => entry.title);
    expect(surely(entries)).toEqual(playing);
    const others = ['Red Notice', 'Red Notice German'].map((title) => entryOf(title));
    // Once an entry is surely the film without any doubt, those in much doubt lose their
    // certainty. With the habit "many" the entry of 2021 keeps it, and with "some" even that one
    // is given up.
    const dated = habit === 'many' ? ['SAS - Red Notice (2021)'] : [];
    expect(surely([...others, ...entries])).toEqual(['Red Notice', 'Red Notice German', ...dated]);
  },
);

const dune = { title: 'Dune', alternativeTitles: ['Diuna', 'Dune: Part One'], releaseYear: 2021 };
const samurai = { title: 'Seven Samurai', alternativeTitles: ['Sept samouraïs'] };
const castAway = { title: 'Cast Away - Verschollen', alternativeTitles: ['Cast Away'] };
/**
 * Title and alternative title are such that a name said twice makes another title.
 */
const sing = { title: 'Sing', alternativeTitles: ['New York'], releaseYear: 2016 };

// Two names side by side are sure if both belong to the title, also when they are the same one
// around a slash. "Sing Sing" and "New York, New York" merely repeat a name and are something
// else. A wrong year outweighs two right names, whereas "Seven" is wanted without a year, so 1995
// can't contradict it.
test.each([
  [dune, 'Diuna / Dune (2021)', true],
  [dune, 'PL | Diuna (Dune) (2021) Lektor PL', true],
  [dune, 'Diuna - Dune: Part One', true],
  [dune, 'Dune / Dune', true],
  [{ title: 'Seven', alternativeTitles: ['Sieben'] }, 'VF | Sieben - Seven (1995)', true],
  [samurai, 'FR - Sept samouraïs (Seven Samurai)', true],
  [castAway, 'Cast Away - Verschollen | Cast Away', true],
  [dune, 'Diuna / Dune (1984)', false],
  [dune, 'Diuna / Dune: Part Two', false],
  [dune, 'Diuna / Messiah', false],
  [sing, 'EN - Sing Sing', false],
  [sing, 'EN | New York, New York', false],
])('of %j, %j has two names at once: %j', (wanted, written, isSo) => {
  const [match] = matchMoviesByTitle([entryOf(written)], wanted);
  expect(match!.confidence === 1).toBe(isSo);
});

// A language behind the name is ignored, but not where it belongs to the wanted name itself. "The
// English" must not shrink to "The" and then pass for a series of that name.
test.each([
  ['Ertugrul Ghazi', 'Ertugrul Ghazi Urdu', true],
  ['The English', 'The English', true],
  ['The', 'The English', false],
])('of the series %j, %j is surely a name: %j', (title, seriesTitle, isSo) => {
  const episode = entryOf('Pilot', { seriesTitle, normalizedSeriesTitle: seriesTitle });
  const [match] = matchEpisodesByTitle([episode], { title, alternativeTitles: [] });
  expect(match!.confidence === 1).toBe(isSo);
});

// "Files" is an ordinary word of a name, unlike "HD" or the leading "FR". The wrong series is
// given first, so the result also shows that the sure one is moved ahead.
test('an episode belongs surely to a series whose name says more of the file only', () => {
  const episode = (seriesTitle: string) =>
    entryOf('Pilot', { seriesTitle, normalizedSeriesTitle: normalizeTitle(seriesTitle) });
  const found = matchEpisodesByTitle([episode('Salt Road Files'), episode('FR - Salt Road HD')], {
    title: 'Salt Road',
    alternativeTitles: [],
  });
  expect(found.map(({ entry, confidence }) => [entry.seriesTitle, confidence === 1])).toEqual([
    ['FR - Salt Road HD', true],
    ['Salt Road Files', false],
  ]);
});
