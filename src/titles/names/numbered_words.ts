import { foldTitle } from '../../core/letters/title_accents.ts';
import {
  EPISODE_WORDS,
  SEASON_WORDS,
  UNSPACED_EPISODE_WORDS,
  UNSPACED_SEASON_WORDS,
} from '../words/episode_words.ts';

type Counted = 'season' | 'episode';

/** A number and the word that says what it counts: "Season 2", "2. Bölüm", "S02". */
export interface NumberedWord {
  readonly counted: Counted;
  readonly number: number;
  /** Where both stand in the text. */
  readonly start: number;
  readonly end: number;
}

interface Word {
  readonly counted: Counted;
  readonly start: number;
  readonly end: number;
}

const NUMBERS = /\d+/g;
const MAX_DIGITS = 4;
const MAX_BETWEEN = 3;
/** "Nº 2", "Ep. 2", "1-сезон". */
const BETWEEN = new Set(' .:_-#ªº°');
const LETTER = /[\p{L}\p{M}]/u;
/** What numbers end in when they are spoken: "2nd Season", "1ère saison". */
const NUMBER_ENDINGS = new Set(['st', 'nd', 'rd', 'th', 'e', 're', 'er', 'eme', 'ere', 'a', 'ci', 'η']);
/** "第2話", "제2화". */
const BEFORE_NUMBERS = new Set('第제');
/** Right before their numbers only. */
const SHORT_WORDS = new Map<string, Counted>([
  ['s', 'season'],
  ['t', 'season'],
  ['x', 'episode'],
]);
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
const FIRST_UNSPACED = 0x0e00;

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
    const { counted } = word;
    found.push({ counted, number: Number(digits), start: Math.min(word.start, first), end: free });
  }
  return found;
}

function wordBefore(text: string, numberStart: number, free: number): Word | undefined {
  let end = numberStart;
  if (end > free && BEFORE_NUMBERS.has(text[end - 1]!)) end--;
  while (end > free && numberStart - end < MAX_BETWEEN && BETWEEN.has(text[end - 1]!)) end--;
  let start = end;
  while (start > free && isLetter(text, start - 1)) start--;
  if (start === end) return undefined;
  const letters = text.slice(start, end);
  const isShort = end === numberStart && SHORT_WORDS.has(letters);
  const counted = isShort ? SHORT_WORDS.get(letters) : WORDS.get(foldTitle(letters));
  if (counted) return { counted, start, end };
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
    while (start - end < MAX_BETWEEN && BETWEEN.has(text[start]!)) start++;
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
  return !BETWEEN.has(text[place]!) && LETTER.test(text[place]!);
}
