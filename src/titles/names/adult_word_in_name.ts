import { foldTitle } from '../../core/letters/title_accents.ts';
import { looksAdult } from '../channels/adult_names.ts';
import { isSeparatorEntry } from '../channels/separator_entry.ts';
import { isKnownPrefixTag } from '../language/language_tags.ts';
import { ADULT_GROUP_WORDS, EXPLICIT_WORDS } from '../words/adult_words.ts';
import { wordSet } from '../words/word_tables.ts';
import { normalizeTitle } from './normalize_title.ts';
import { parseReleaseYear } from './release_year.ts';

const ADULT_WORD = /\b(?:xxx|sexe?|adulte?s?)\b/;
/** As the film is written: "xXx: State of the Union". */
const XXX_BEFORE_TITLE = /\bxXx(?= ?\d? ?:)/;
/** What stands beside such a word in marks: "Adults only", "Film pour adultes". */
const WORDS_OF_MARKS = wordSet(
  'only for pour reserve aux film films movie movies video videos content',
);
const BETWEEN_PARTS = /[^\p{L}\p{N}\s.,;&'’/!?+-]+|\s-+|-+\s/u;
const BETWEEN_WORDS = /[^\p{L}\p{N}]+/u;
const NUMBER = /^\d+$/;

/** "Films X", "Sexy", "FSK 18", "21+" */
const ADULT_GROUP = /\bxx?(?![\w-])|\bsex|(?<!\d)18(?!\d)|\+ ?21\b|\b21 ?\+|\u{1f51e}/u;
const MARKS = /\p{M}/gu;
const NO_LETTERS = /[^a-z\d]/g;
const OTHER_LETTER = /[^\P{L}a-z]/u;

/**
 * Whether a title that looks like one for adults is only called so: "Sex Education" and "xXx", but not "XXX - Hot
 * Night", "Night (Adult)" or "Hot Sex".
 */
export function hasAdultWordInName(title: string): boolean {
  const text = foldTitle(title.replace(XXX_BEFORE_TITLE, ' ').normalize('NFKC'));
  const [adultWord = ''] = ADULT_WORD.exec(text) ?? [];
  if (looksAdult(text.replace(adultWord, ' ')) || isSeparatorEntry(title)) return false;
  const isWholeName = normalizeTitle(title) === adultWord;
  if (isWholeName) return title.includes('xXx') || parseReleaseYear(title) !== undefined;
  const parts = text.split(BETWEEN_PARTS).map((part) => part.split(BETWEEN_WORDS).filter(Boolean));
  const isOfMark = (word: string): boolean =>
    word === adultWord || WORDS_OF_MARKS.has(word) || NUMBER.test(word) || isKnownPrefixTag(word);
  const isMark = (words: readonly string[]): boolean =>
    words.includes(adultWord) && words.every(isOfMark);
  const isExplicit = parts.flat().some((word) => EXPLICIT_WORDS.has(word));
  return adultWord !== 'xxx' && !isExplicit && !parts.some(isMark);
}

/** Whether a group is none for adults, as far as it can be read: "FILMS HD", but neither "A D U L T" nor "للكبار". */
export function isGroupForEverybody(name: string): boolean {
  const text = foldTitle(name.normalize('NFKD').replace(MARKS, ''));
  const letters = text.replace(NO_LETTERS, '');
  const isForAdults =
    ADULT_GROUP.test(text) || [...ADULT_GROUP_WORDS].some((word) => letters.includes(word));
  return !isForAdults && !OTHER_LETTER.test(text);
}
