/*
 * Checks which languages are found for a title, its group and the hints drawn from a source's
 * other groups. Most tests are tables that pass through languagesOf, which shortens a verdict to
 * one line of text. The first tables look at titles and groups by themselves, the later tests at
 * groups named after a series and at LanguageHints. Many rows expect "neutral", because a wrong
 * guess from an ordinary word counts as an error just as a missed tag does.
 */
import { expect, test } from 'vitest';
import { detectContentLanguage } from './content_language.ts';
import { LanguageHints } from './language_hints.ts';

/**
 * The title comes first here, but detectContentLanguage takes the group first.
 */
function languagesOf(title: string, group?: string, hints?: LanguageHints): string {
  const { signal, languages, multi } = detectContentLanguage(group, title, hints);
  // "multi" hides the signal and the languages. Otherwise the languages follow in the order of
  // their set, so "explicit sr hr bs" also fixes that order.
  return multi ? 'multi' : [signal, ...languages].join(' ');
}

// The first clear word decides, so VOSTFR before MULTI gives French and the reverse gives multi.
// DUAL means several languages in a group but nothing in a title. A group can also change a tag:
// TL is tl by itself and te beside IN.
test.each([
  ['Le Film VOSTFR MULTI', undefined, 'explicit fr'],
  ['Le Film MULTI VOSTFR', undefined, 'multi'],
  ['Film ALTYAZILI', undefined, 'explicit tr'],
  ['Movie DUAL', undefined, 'neutral'],
  ['Movie', 'Films DUAL', 'multi'],
  ['[MULTI] Movie', undefined, 'multi'],
  ['TL - Movie', undefined, 'explicit tl'],
  ['TL - Movie', '[IN] Movies', 'explicit te'],
  ['EXYU: Film', undefined, 'explicit sr hr bs'],
  ['┃FR┃ Film', undefined, 'explicit fr'],
  ['FR ★ Film', undefined, 'explicit fr'],
  ['FR – Film', undefined, 'explicit fr'],
  ['It – Chapter Two', undefined, 'neutral'],
  ['TL - Movie', '┃IN┃ Movies', 'explicit te'],
  ['AF - Film', 'FR | Films', 'explicit fr'],
  ['Movie', 'FR | Films 4K', 'explicit fr'],
  ['Movie', 'AF | Films', 'explicit en af'],
  ['Movie', 'EXYU FILMOVI', 'explicit sr hr bs'],
  ['Movie', 'Nordic', 'explicit sv da no'],
  ['Movie', 'SLOVENSKÉ FILMY', 'explicit sk'],
  ['Movie', 'DİZİ', 'explicit tr'],
  ['NF - Movie', 'VOD', 'neutral'],
  ['NF - FR - Film', undefined, 'explicit fr'],
  ['4K-FR - Film', undefined, 'explicit fr'],
  ['FR 4K ▎ Film', undefined, 'explicit fr'],
  ['4K PT 109', undefined, 'neutral'],
  ['SCI-FI - Dune', undefined, 'neutral'],
  ['4K | SCI-FI | Dune', undefined, 'neutral'],
  ['D+ - MS. MARVEL', undefined, 'neutral'],
  ['4K - BEN-HUR (1959)', undefined, 'neutral'],
  ['4K - PAN (2015)', undefined, 'neutral'],
  ['Кино', undefined, 'explicit ru'],
  ['Кіно', undefined, 'explicit uk'],
  ['Меѓу нас', undefined, 'explicit mk'],
  ['Анђео', undefined, 'explicit sr'],
  ['فیلم', undefined, 'explicit fa'],
  ['فلم', undefined, 'explicit ar'],
  ['千と千尋の神隠し', undefined, 'explicit ja'],
  ['The 电影', undefined, 'explicit zh'],
  ['Một người thầm lặng', undefined, 'neutral'],
  ['Số Đỏ', undefined, 'explicit vi'],
])('%s in group %s is %s', (title, group, languages) => {
  expect(languagesOf(title, group)).toBe(languages);
});

// The title "Movie" says nothing about a language, so each answer comes from the group alone.
test.each([
  [
    'fr',
    'VOD | FR | ACTION',
    'ACTION (FR)',
    'Netflix (fr)',
    'FRANCE FILMS',
    'CANAL+ FR',
    'FILMS VF 2024',
    'SÉRIE TURQUE VF',
  ],
  [
    'en',
    'NETFLIX EN',
    'UK TV SHOWS',
    'VOD | UK | ACTION',
    'MOVIES [ENG]',
    'AMERICAN MOVIES',
    'BRITISH CRIME',
  ],
  ['de', '4K-DE | KINO', 'ACTION DE', 'Deutsches Kino', 'VOD GERMANY'],
  ['it', 'FILM IT', 'DISNEY+ IT', 'ACTION - IT', 'Film italiani'],
  ['no', 'VIAPLAY NO', 'Norske filmer'],
  // Germans say "Filme", and Poles "Filmy", too.
  ['ro', 'FILME RO', 'Filme romanesti'],
  ['cs', 'FILMY CZ', 'České filmy'],
])('%s is the language of these groups', (language, ...groups) => {
  expect(groups.map((group) => languagesOf('Movie', group))).toEqual(
    groups.map(() => `explicit ${language}`),
  );
});

// Each text holds several groups, parted by "; ". They contain short words that look like tags, or
// name a country of origin or the language of subtitles.
test.each([
  'SCI-FI | 2024; FILMS EN 4K; CINE DE 2024; AU CINÉMA; LES FILMS EN FAMILLE; JO 2024; BD & MANGA; KILL BILL PT. 2',
  'BEAT IT; LOOK AT US; NEW IN; SHOW ME; NO LIMIT; AL PACINO; AMERICAN PIE COLLECTION; TOUR DE FRANCE',
  // Where a series is from, and what its subtitles are in.
  'The Office (US); SHAMELESS UK; FILMS VOST FR; FILMS VOSTFR; SUB ES; CZ TITULKY; NL ONDERTITELD',
])('no language of these groups is known: %s', (groups) => {
  // Keeps the groups that told something, so a failure lists them by name.
  const told = groups.split('; ').filter((group) => languagesOf('Movie', group) !== 'neutral');
  expect(told).toEqual([]);
});

// A group that the title begins with may be the name of a series. "Russian Doll (2019)" loses its
// year, matches the title and is then ignored, as "Doll" names no language. Letters in brackets,
// as in "Dexter (IT)", make the group count again, and so does a name of one word such as
// "Español".
test.each([
  ['Narcos: Mexico S01E01', 'Narcos: Mexico', 'neutral'],
  ['NCIS: LA - 1x01', 'NCIS: LA', 'neutral'],
  ['Russian Doll S01E01', 'Russian Doll (2019)', 'neutral'],
  ['Dexter VF S01E01', 'Dexter VF', 'explicit fr'],
  ['FR Dexter S01E01', 'FR Dexter', 'explicit fr'],
  ['Dexter German S01E01', 'Dexter German', 'explicit de'],
  ['Dexter (IT) S01E01', 'Dexter (IT)', 'explicit it'],
  ['Dexter (French) S01E01', 'Dexter (French)', 'explicit fr'],
  ['French Movies: Heat', 'French Movies', 'explicit fr'],
  ['Español para todos', 'Español', 'explicit es'],
])('%s in the group %s is %s, which may be named after it', (title, group, languages) => {
  expect(languagesOf(title, group)).toBe(languages);
});

// EN ACTION and FR ACTION are the same once the tag is taken out, and MOVIES and FILMS count as
// the same kind of word. The two CINE groups match each other as well, but neither DE nor EN is a
// clear tag, so they teach nothing.
test('a word is a tag in a group where others have tags in its place', () => {
  const groups = [
    'EN ACTION',
    'FR ACTION',
    'MOVIES EN 2024',
    'FILMS FR 2024',
    'CINE DE CASA',
    'CINE EN CASA',
  ];
  const hints = LanguageHints.fromGroupTitles(groups);
  expect(groups.map((group) => languagesOf('Movie', group, hints))).toEqual([
    'explicit en',
    'explicit fr',
    'explicit en',
    'explicit fr',
    'neutral',
    'neutral',
  ]);
});

test('a tag that is also an English word counts when the groups of the source carry it', () => {
  expect(languagesOf('IT - Film')).toBe('explicit it');
  // Empty hints differ from no hints: they say that the source was looked at and no group carries
  // the tag, so "IT" is taken for a word.
  expect(languagesOf('IT - Film', undefined, LanguageHints.empty)).toBe('neutral');
  const hints = LanguageHints.fromGroupTitles(['IT | Cinema']);
  expect(languagesOf('IT - Film', undefined, hints)).toBe('explicit it');
});

test('a source mostly in one language lends it to what names none', () => {
  // Three of four groups are French, which is enough to lend the language; two of three, as below,
  // are not. The signal stays neutral, since the item itself told nothing.
  const french = LanguageHints.fromGroupTitles(['FR - A', 'FR - B', 'FR - C', 'EN - D']);
  expect(languagesOf('Movie', 'Films', french)).toBe('neutral fr');
  const mixed = LanguageHints.fromGroupTitles(['FR - A', 'FR - B', 'EN - C']);
  expect(languagesOf('Movie', 'Films', mixed)).toBe('neutral');
});

test('a tag seen with two languages teaches nothing', () => {
  // XX stands beside French once and English once, so it is remembered as seen but gets no
  // language. One group for each also leaves no dominant language, and the blank group adds
  // nothing.
  const hints = LanguageHints.fromGroupTitles(['XX - French films', 'XX - English films', ' ']);
  expect(hints).toMatchObject({
    tagsSeen: new Set(['xx']),
    tagLanguages: new Map(),
    dominantLanguage: undefined,
  });
});
