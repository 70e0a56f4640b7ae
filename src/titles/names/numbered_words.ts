import { plainDigits } from '../../core/letters/plain_digits.ts';
import { foldTitle } from '../../core/letters/title_accents.ts';
import {
  EPISODE_LETTERS,
  EPISODE_WORDS,
  EPISODE_WORDS_BEHIND_SEASON,
  SEASON_LETTERS,
  SEASON_WORDS,
  SHORT_SEASON_WORDS,
  SPOKEN_NUMBERS,
  UNSPACED_EPISODE_WORDS,
  UNSPACED_SEASON_WORDS,
} from '../words/episode_words.ts';
import { hasOnlyTags } from './title_tags.ts';
import { APOSTROPHES } from './title_words.ts';

type Counted = 'season' | 'episode';

/** A number and the word that says what it counts: "Season 2", "2. Bölüm", "S02". */
export interface NumberedWord {
  readonly counted: Counted;
  readonly number: number;
  /** Whether the word counts episodes only behind a season: "x" of "S1x02". */
  readonly needsSeason: boolean;
  /** Where both stand in the text. */
  readonly start: number;
  readonly end: number;
}

interface Word {
  readonly counted: Counted;
  readonly needsSeason?: boolean;
  readonly start: number;
  readonly end: number;
}

const NUMBERS = /\d+/g;
const MAX_DIGITS = 4;
const MAX_BETWEEN = 3;
const TAG_ENDING = /[-:] /;
const BRACKET_BEHIND = ')'.charCodeAt(0);
const BETWEEN = new Uint8Array(0x100);
for (const sign of ' .:_-#^ªº°') BETWEEN[sign.charCodeAt(0)] = 1;
/** Between two numbers: "1x02", "1-02". */
const PAIR_SIGNS = new Set('xX×-');
const LETTER = /[\p{L}\p{M}]/u;
/** What numbers end in when they are spoken: "2nd Season", "1ère saison". */
const NUMBER_ENDINGS = new Set([
  'st',
  'nd',
  'rd',
  'th',
  'e',
  're',
  'er',
  'eme',
  'ere',
  'a',
  'ci',
  'ος',
  'ο',
  'η',
  'й',
  'я',
]);
/** "第2話", "제2화". */
const BEFORE_NUMBERS = new Set('第제');
const WORDS = new Map<string, Counted>([
  ...[...SEASON_WORDS].map((word) => [word, 'season'] as const),
  ...[...EPISODE_WORDS, 'e'].map((word) => [word, 'episode'] as const),
]);
const UNSPACED_WORDS: readonly (readonly [string, Counted])[] = [
  ...[...UNSPACED_SEASON_WORDS].map((word) => [word, 'season'] as const),
  ...[...UNSPACED_EPISODE_WORDS].map((word) => [word, 'episode'] as const),
];
/** "Saison 1" of "24 Saison 1 Épisode 2". */
const NUMBER_BEHIND = /[ .:_#-]{0,3}(\d{1,3})(?![\p{L}\d])/uy;
/** Those of Arabic and Persian, and the letters between them. */
const FIRST_OTHER_DIGIT = 0x660;
const LAST_OTHER_DIGIT = 0x6f9;
const FIRST_UNSPACED = 0x0e00;

const DIGITS = new Map(
  SPOKEN_NUMBERS.flatMap((words, place) => [...words].map((word) => [word, place + 1] as const)),
);
const SPOKEN = new RegExp(
  `(?<=(?:${[...SEASON_WORDS].filter((word) => word > '\u0600').join('|')}) )(?:${[...DIGITS.keys()].join('|')})(?!\\p{L})|(?<=第)[一二三四五六七八九](?=[季集期话話])`,
  'gu',
);
const HAS_OTHER_NUMBERS = /[\u0600-\u06ff\u4e00-\u9fff]/;
/** Which two letters the words begin and end with. */
const BEGINNINGS = new Uint8Array(0x10000);
const ENDINGS = new Uint8Array(0x10000);
for (const word of WORDS.keys()) {
  BEGINNINGS[pairOf(word, 0)] = 1;
  ENDINGS[pairOf(word, word.length - 2)] = 1;
}
for (const ending of NUMBER_ENDINGS) BEGINNINGS[pairOf(`${ending} `, 0)] = 1;

/**
 * Whether a title may have such a number. Playlists have hundreds of thousands of films, and a look at the letters
 * around their numbers is all that most of them need.
 */
export function mayBeNumbered(title: string): boolean {
  for (let start = 0; start < title.length; start++) {
    const code = title.charCodeAt(start);
    if (code >= FIRST_OTHER_DIGIT && code <= LAST_OTHER_DIGIT) return true;
    if (!isDigit(code)) continue;
    let end = start + 1;
    while (isDigit(title.charCodeAt(end))) end++;
    const isInBrackets = title.charCodeAt(end) === BRACKET_BEHIND && title[start - 1] === '(';
    if (isInBrackets || end - start > MAX_DIGITS) {
      start = end;
      continue;
    }
    let before = start - 1;
    while (start - before <= MAX_BETWEEN && isBetween(title.charCodeAt(before))) before--;
    let behind = end;
    while (behind - end < MAX_BETWEEN && isBetween(title.charCodeAt(behind))) behind++;
    if (isPartOfWord(title, before - 1, ENDINGS) || isPartOfWord(title, behind, BEGINNINGS))
      return true;
    const isShort = isLatin(title.charCodeAt(before)) && !isLatin(title.charCodeAt(before - 1));
    if (isShort || (isDigit(title.charCodeAt(end + 1)) && PAIR_SIGNS.has(title[end]!))) return true;
    start = end;
  }
  return false;
}

/** Letters beyond ASCII need a closer look. */
function isPartOfWord(title: string, place: number, pairs: Uint8Array): boolean {
  return (
    title.charCodeAt(place) >= 0x80 ||
    title.charCodeAt(place + 1) >= 0x80 ||
    pairs[pairOf(title, place)] === 1
  );
}

function pairOf(text: string, place: number): number {
  return ((text.charCodeAt(place) | 0x20) << 8) | text.charCodeAt(place + 1) | 0x20;
}

function isDigit(code: number): boolean {
  return code >= 0x30 && code <= 0x39;
}

function isLatin(code: number): boolean {
  return (code | 0x20) >= 0x61 && (code | 0x20) <= 0x7a;
}

/** "Nº 2", "Ep. 2", "1-сезон". */
function isBetween(code: number): boolean {
  return BETWEEN[code] === 1;
}

/** Writes numbers as digits without moving anything: "الموسم الأول" and "第一季", too. */
export function withDigits(text: string): string {
  if (!HAS_OTHER_NUMBERS.test(text)) return text;
  return plainDigits(text).replace(SPOKEN, (word) => String(DIGITS.get(word)).padEnd(word.length));
}

/** All numbers of seasons and episodes in a small-lettered text, in their order. */
export function numberedWordsIn(text: string): readonly NumberedWord[] {
  const found: NumberedWord[] = [];
  let free = 0;
  NUMBERS.lastIndex = 0;
  for (let match = NUMBERS.exec(text); match; match = NUMBERS.exec(text)) {
    const [digits] = match;
    if (digits.length > MAX_DIGITS) continue;
    const start = match.index;
    const end = start + digits.length;
    const word = wordBefore(text, start, free) ?? ownWordBehind(text, end);
    if (!word) continue;
    free = Math.max(word.end, end);
    const first = BEFORE_NUMBERS.has(text[start - 1]!) ? start - 1 : start;
    const { counted, needsSeason = false } = word;
    const number = Number(digits);
    found.push({ counted, number, needsSeason, start: Math.min(word.start, first), end: free });
  }
  return found;
}

function wordBefore(text: string, numberStart: number, free: number): Word | undefined {
  let end = numberStart;
  if (end > free && BEFORE_NUMBERS.has(text[end - 1]!)) end--;
  while (end > free && numberStart - end < MAX_BETWEEN && isBetween(text.charCodeAt(end - 1)))
    end--;
  let start = end;
  while (start > free && isLetter(text, start - 1)) start--;
  if (start === end) return undefined;
  const letters = text.slice(start, end);
  const isNext = end === numberStart;
  if (isNext && EPISODE_LETTERS.has(letters) && isDigit(text.charCodeAt(start - 1))) {
    return { counted: 'episode', needsSeason: true, start, end };
  }
  // "S.01 E.02", "S 01 E 02", but not "Grandma's 12 E02"
  const isSeason = SEASON_LETTERS.has(letters) && end >= numberStart - 1;
  if (isSeason && (text[start - 1] ?? '').search(APOSTROPHES) < 0) {
    return { counted: 'season', start, end };
  }
  if (SHORT_SEASON_WORDS.has(letters)) {
    // "SE - 24 E02" is Swedish, but "Beck SE-02 EP-03" has seasons.
    const isTag =
      TAG_ENDING.test(text.slice(end, numberStart)) && hasOnlyTags(text.slice(0, start));
    return isTag ? undefined : { counted: 'season', start, end };
  }
  const counted = WORDS.get(foldTitle(letters));
  if (counted) return { counted, start, end };
  if ((isNext && EPISODE_LETTERS.has(letters)) || EPISODE_WORDS_BEHIND_SEASON.has(letters)) {
    return { counted: 'episode', needsSeason: true, start, end };
  }
  const unspaced = unspacedWord(letters, (word) => letters.endsWith(word));
  return unspaced && { counted: unspaced[1], start: end - unspaced[0].length, end };
}

/** In "24 Saison 1" the word has another number: that of the name stands alone. */
function ownWordBehind(text: string, numberEnd: number): Word | undefined {
  const word = wordBehind(text, numberEnd);
  return word && !hasNumberBehind(text, word.end) ? word : undefined;
}

function hasNumberBehind(text: string, wordEnd: number): boolean {
  NUMBER_BEHIND.lastIndex = wordEnd;
  if (!NUMBER_BEHIND.test(text)) return false;
  // "1. Sezon 2. Bölüm": that number has a word of its own.
  const next = wordBehind(text, NUMBER_BEHIND.lastIndex);
  return !next || hasNumberBehind(text, next.end);
}

function wordBehind(text: string, numberEnd: number): Word | undefined {
  let end = numberEnd;
  for (let pass = 0; pass < 2; pass++) {
    let start = end;
    while (start - end < MAX_BETWEEN && isBetween(text.charCodeAt(start))) start++;
    end = start;
    while (end < text.length && isLetter(text, end)) end++;
    if (start === end) return undefined;
    const letters = text.slice(start, end);
    const folded = foldTitle(letters);
    const counted = folded.length > 1 ? WORDS.get(folded) : undefined;
    if (counted) return { counted, start, end };
    const unspaced = unspacedWord(letters, (word) => letters.startsWith(word));
    if (unspaced) return { counted: unspaced[1], start, end: start + unspaced[0].length };
    if (!NUMBER_ENDINGS.has(folded)) return undefined;
  }
  return undefined;
}

function unspacedWord(letters: string, isThere: (word: string) => boolean) {
  if (letters.charCodeAt(0) < FIRST_UNSPACED) return undefined;
  return UNSPACED_WORDS.find(([word]) => isThere(word));
}

function isLetter(text: string, place: number): boolean {
  const code = text.charCodeAt(place);
  if (code < 0x80) return code >= 0x61 && code <= 0x7a;
  return !isBetween(code) && LETTER.test(text[place]!);
}
