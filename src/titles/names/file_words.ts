import { foldTitle } from '../../core/letters/title_accents.ts';
import { tellsLanguage } from '../language/language_names.ts';
import { isIgnoredTag } from '../language/language_tags.ts';
import {
  ARTICLES,
  BEFORE_LANGUAGES,
  DISCS,
  LANGUAGE_ENDINGS,
  PARTS,
  SEQUEL_NUMBERS,
  SHORT_PARTS,
  VERSION_WORDS,
} from '../words/name_words.ts';
import { CAPITAL_FILE_WORDS } from '../words/release_tokens.ts';
import { AMBIGUOUS_TAGS } from '../words/tags.ts';
import {
  isExtra,
  isFileMark,
  isYearToken,
  releaseTokenKey,
  splitDottedTitle,
  splitWords,
  stripFileEnding,
} from './title_words.ts';

const SMALL_LETTER = /\p{Ll}/u;
const CAPITALS = /\p{Lu}{2}/u;
/** "LOGAN [L]" */
const BRACKETED_CAPITALS = /^[([]\p{Lu}+[)\]]$/u;
const SEQUELS = new Set(SEQUEL_NUMBERS.flatMap((words) => [...words]));
/** "2", "2nd", but neither "8bit" nor "7.8". */
const SHORT_NUMBER = /^\d{1,2}(?:\p{L}{1,2})?$/u;
const LAST_DIGITS = /\d+$/;
const SIGNS = /[^\p{L}\p{N}]+/u;
const DASH = /^[-–:]+$/;

/**
 * A name without what a source writes behind it of the file: "Film HD", "Film 2019 Hindi". A year stays: it may
 * belong to the name. Behind that of a series its language stands alone.
 */
export function withoutEnding(
  words: readonly string[],
  isOfSeries = false,
  length = words.length,
): readonly string[] {
  let end = length;
  const isLast = (place: number): boolean =>
    isBehindName(words, place) ||
    isBeforeLanguage(words, place) ||
    (isOfSeries && isLanguageOfSeries(words, place));
  while (end > 1 && isLast(end - 1)) end--;
  return words.slice(0, end);
}

/** But "The English" is a name, also in "2022 - The English". */
function isLanguageOfSeries(words: readonly string[], place: number): boolean {
  const isFirst = place === 1 || isFileMark(words[place - 2] ?? '');
  const isName = isFirst && ARTICLES.has(releaseTokenKey(words[place - 1] ?? ''));
  return !isName && isLanguageWord(words[place]!);
}

function isBehindName(words: readonly string[], place: number): boolean {
  const key = releaseTokenKey(words[place]!);
  if (isYearToken(key) || isExtra(key)) return false;
  return (
    isFileWord(words, place) ||
    isEach(words[place]!, (part) => LANGUAGE_ENDINGS.has(part)) ||
    isMarkedWord(words, place)
  );
}

/** "Hindi", "Cut" and "CAM" may end a name, but not behind its year or a quality. */
function isMarkedWord(words: readonly string[], place: number): boolean {
  const [before = '', word = ''] = words.slice(place - 1);
  // "IT | CAM" may be the film "CAM".
  const isTag = isTagInCapitals(word) && before !== '|';
  if (place < 2 || !(isTag || isLanguageWord(word) || isVersionWord(word))) return false;
  return (isFileMark(before) && !DASH.test(before)) || isMarkedWord(words, place - 1);
}

/** "Cut" of "Director's Cut" */
export function isVersionWord(word: string): boolean {
  return VERSION_WORDS.has(releaseTokenKey(word));
}

function isTagInCapitals(word: string): boolean {
  return isIgnoredTag(releaseTokenKey(word)) && !SMALL_LETTER.test(word);
}

/** The last word of a name if it may be a tag or the language: "german" of "Logan German", "fr" of "LOGAN FR". */
export function doubtfulEnding(name: readonly string[]): string | undefined {
  const word = name.at(-1) ?? '';
  const parts = partsOf(word);
  if (name.length < 2) return undefined;
  const standsOut =
    BRACKETED_CAPITALS.test(word) || (SMALL_LETTER.test(name.join('')) && CAPITALS.test(word));
  const isTag =
    !SMALL_LETTER.test(word) && !parts.some(isSequel) && (standsOut || parts.every(isKnownEnding));
  return isTag || isLanguageWord(word) ? parts.join(' ') : undefined;
}

/** Whether a word behind a name may make it another one: "II", "2nd", "1/2", "Part2", "Making-of". */
export function tellsOtherTitle(word: string): boolean {
  const parts = partsOf(word);
  if (parts.some(isExtra)) return true;
  const isNumbering = (part: string) =>
    SHORT_NUMBER.test(part) || isSequel(part) || isPartWord(part);
  return !isFileMark(word) && parts.some(isNumbering);
}

/** The same of what stands before a name: "Making of", "CD2", "Part 2". */
export function tellsExtraOrPart(text: string): boolean {
  const parts = partsOf(text);
  return parts.some(isExtra) || [...parts, parts.join('')].some(isPartWord);
}

function isPartWord(word: string): boolean {
  const bare = word.replace(LAST_DIGITS, '');
  // "PT" alone is a language, and "DVD" a quality.
  return PARTS.has(bare) || (bare !== word && (SHORT_PARTS.has(bare) || DISCS.has(bare)));
}

function isSequel(word: string): boolean {
  return SEQUELS.has(word);
}

function isKnownEnding(word: string): boolean {
  return CAPITAL_FILE_WORDS.has(word) || isIgnoredTag(word);
}

/** "en" of "en français", but "EN" is a tag. */
export function isBeforeLanguage(words: readonly string[], place: number): boolean {
  return BEFORE_LANGUAGES.has(words[place]!) && isLanguageWord(words[place + 1] ?? '');
}

/** Whether a word is how sources tell the language of a film, or two: "Hindi", "Hindi-English". */
export function isLanguageWord(word: string): boolean {
  return isEach(word, tellsLanguage);
}

function isEach(word: string, isOne: (part: string) => boolean): boolean {
  const parts = partsOf(word);
  return parts.length > 0 && parts.every(isOne);
}

export function partsOf(word: string): string[] {
  return foldTitle(word).split(SIGNS).filter(Boolean);
}

/** Whether a text names nothing: "1080p", "- FR", "Latino", "2012 CAM", "1923 (Version longue)". */
export function hasOnlyFileWords(text: string): boolean {
  const words = wordsOf(text);
  return words.every(
    (word, place) =>
      isFileWord(words, place) ||
      isLanguageWord(word) ||
      isBeforeLanguage(words, place) ||
      (place > 0 && (isTagInCapitals(word) || isVersionWord(word))),
  );
}

function wordsOf(title: string): string[] {
  const written = stripFileEnding(title);
  const spaced = splitDottedTitle(written);
  const words = splitWords(spaced);
  if (spaced === written) return words;
  // The dots of a file's name cut its other words to pieces too: "DDP5.1.H.264".
  const firstMark = words.findIndex((word, place) => place > 0 && isFileMark(word));
  return firstMark < 0 ? words : words.slice(0, firstMark);
}

function isFileWord(words: readonly string[], place: number): boolean {
  const word = words[place]!;
  if (isFileMark(word)) return true;
  const key = releaseTokenKey(word);
  if (!CAPITAL_FILE_WORDS.has(key) || SMALL_LETTER.test(word)) return false;
  // "DARK WEB" is a name, and so may "Between US" be.
  const before = words.slice(0, place);
  const standsOut = SMALL_LETTER.test(before.join('')) && !AMBIGUOUS_TAGS.has(key);
  return place === 0 || standsOut || isFileWord(words, place - 1);
}
