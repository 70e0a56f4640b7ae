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
const XXX_BEFORE_TITLE = /\bxXx(?= ?[\d²³]? ?:)/;
const YEAR_OF_XXX = 2002;
/** "ADULT Night", "Night SEX", but not "SEX EDUCATION". */
const MARK_IN_CAPITALS = /\p{Ll} (?:SEXE?|ADULTE?S?)\b|\b(?:SEXE?|ADULTE?S?)[ .,'-]+\p{Lu}?\p{Ll}/u;
/** What stands beside such a word in marks: "Adults only", "Film pour adultes". */
const WORDS_OF_MARKS = wordSet(`
  only for pour reserve aux film films movie movies video videos content contents contenu seulement vod version edition
  cut series web webseries
`);
const BETWEEN_PARTS = /[^\p{L}\p{N}\s.,;&'’/!?+-]+|\s[-/]+|[-/]+\s|\b(?:19|20)\d{2}\b/u;
const BETWEEN_WORDS = /[^\p{L}\p{N}]+/u;
const NUMBER = /^\d+$/;

/** "Films X", "Sexy", "Hot", "FSK 18", "21+" */
const ADULT_SIGN =
  /(?<![a-z\d])(?:sex|(?:xx?|hot)(?![a-z\d]))|(?<!\d)18(?!\d)|\+ ?21\b|\b21 ?\+|[🔞❌✖×💋🍑🍆]/u;
const MARKS = /\p{M}/gu;
const NO_LETTERS = /[^a-z\d]/g;
/** Also such as "🅰". */
const OTHER_LETTER = /[^\P{Alphabetic}a-z]/u;

/**
 * Whether a title that looks like one for adults is only called so: "Sex Education" and "xXx", but not "XXX - Hot
 * Night", "Night (Adult)" or "Hot Sex".
 */
export function hasAdultWordInName(title: string): boolean {
  const text = foldTitle(title.replace(XXX_BEFORE_TITLE, ' ').normalize('NFKC'));
  const [adultWord = ''] = ADULT_WORD.exec(text) ?? [];
  const otherText = text.replace(adultWord, ' ');
  if (looksAdult(otherText) || isForAdults(otherText) || isSeparatorEntry(title)) return false;
  if (normalizeTitle(title) === adultWord) {
    const year = parseReleaseYear(title);
    return adultWord === 'xxx' ? title.includes('xXx') || year === YEAR_OF_XXX : year !== undefined;
  }
  const parts = text.split(BETWEEN_PARTS).map((part) => part.split(BETWEEN_WORDS).filter(Boolean));
  const isOfMark = (word: string): boolean =>
    word === adultWord || WORDS_OF_MARKS.has(word) || NUMBER.test(word) || isKnownPrefixTag(word);
  const isMark = (words: readonly string[]): boolean => {
    const place = words.indexOf(adultWord);
    const neighbours = [words[place - 1], words[place + 1]];
    const isPhrase = neighbours.some((word = '') => WORDS_OF_MARKS.has(word));
    return place >= 0 && (isPhrase || words.every(isOfMark));
  };
  const isExplicit = parts.flat().some((word) => EXPLICIT_WORDS.has(word));
  const isMarked = parts.some(isMark) || MARK_IN_CAPITALS.test(title);
  return adultWord !== 'xxx' && !isExplicit && !isMarked;
}

/** Whether a group is none for adults, as far as it can be read: "FILMS HD", but neither "A D U L T" nor "للكبار". */
export function isGroupForEverybody(name: string): boolean {
  const text = foldTitle(name.normalize('NFKD').replace(MARKS, ''));
  return !isForAdults(text) && !OTHER_LETTER.test(text);
}

function isForAdults(text: string): boolean {
  const letters = text.replace(NO_LETTERS, '');
  return ADULT_SIGN.test(text) || [...ADULT_GROUP_WORDS].some((word) => letters.includes(word));
}
