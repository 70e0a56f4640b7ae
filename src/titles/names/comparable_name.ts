import { plainDigits } from '../../core/letters/plain_digits.ts';
import { foldTitle } from '../../core/letters/title_accents.ts';
import {
  ARTICLES,
  FIRST_NUMBERS,
  JOINING_WORDS,
  PARTS,
  SHORT_PARTS,
  SEQUEL_NUMBERS,
} from '../words/name_words.ts';
import { APOSTROPHES } from './title_words.ts';

const ASCII_ONLY = /^[\0-\x7f]*$/;
const SEPARATORS = /[^\p{L}\p{M}\p{N}]+/u;
const ARTICLE_BEHIND = /^(.+), ?(\p{L}{1,3}['\u2019]?)$/su;
const SEQUELS = new Map(
  SEQUEL_NUMBERS.flatMap((words, place) => [...words].map((word) => [word, String(place + 2)])),
);
/** In Roman digits and in English. */
const SPOKEN = new Map(
  SEQUEL_NUMBERS.map((words, place) => [String(place + 2), [...words].slice(0, 2)] as const),
);
const INITIALS = /(?<!\S)\p{L}(?: \p{L}(?!\S))+/gu;
/** Of a film among its sequels. */
const PLACE = /^\d$/;
const NUMBER = /^\d+$/;

/**
 * A name as it is told from others, however it is spelled: "S.W.A.T." is "SWAT", "Law & Order" is "Law and
 * Order", "Godfather, The" is "The Godfather" and "Part Two" is "Part 2".
 */
export function comparableName(name: string): string {
  return wordsOf(name).join('');
}

/**
 * The same of what says less or more of a film among its sequels: "Godfather" is "The Godfather", "Saw 1" and
 * "Saw 3D" are "Saw", and "Thor 3 Ragnarok" is "Thor: Ragnarok".
 */
export function looseName(name: string): string {
  const words = withoutArticle(wordsOf(name));
  if (words.length > 1 && words.at(-1) === '3d') words.pop();
  const isPlace = (word: string, place: number): boolean => {
    const [before = '1', behind] = [words[place - 1], words[place + 1]];
    if (!PLACE.test(word) || NUMBER.test(before)) return false;
    return behind === undefined ? word === '1' : !NUMBER.test(behind);
  };
  return words.filter((word, place) => !isPlace(word, place)).join('');
}

function withoutArticle(words: readonly string[]): string[] {
  return words.length > 1 && ARTICLES.has(words[0]!) ? words.slice(1) : [...words];
}

/** How else a source may write the words of a name, for those who look for words. */
export function otherSpellings(name: string): string[] {
  const words = wordsOf(name);
  const bare = withoutArticle(words);
  const forms = [words, ...(bare.length > 1 ? [bare] : [])];
  const sequel = words.findLastIndex((word, place) => place > 0 && SPOKEN.has(word));
  const spoken = SPOKEN.get(words[sequel] ?? '') ?? [];
  return [...forms, ...spoken.map((word) => words.with(sequel, word))].map(joinInitials);
}

/** "s w a t" is written "swat", too. */
function joinInitials(words: readonly string[]): string {
  return words.join(' ').replace(INITIALS, (letters) => letters.replaceAll(' ', ''));
}

function wordsOf(name: string): string[] {
  const plain = ASCII_ONLY.test(name) ? name : plainDigits(name.normalize('NFKC'));
  const [, rest, article = ''] = ARTICLE_BEHIND.exec(plain.trim()) ?? [];
  const isMoved = rest !== undefined && ARTICLES.has(foldTitle(article).replace(APOSTROPHES, ''));
  const words = foldTitle(isMoved ? `${article} ${rest}` : plain)
    .replace(APOSTROPHES, '')
    .split(SEPARATORS)
    .filter(Boolean);
  return words.flatMap((word, place) => {
    const before = words[place - 1];
    const behind = words[place + 1];
    if (before === undefined) return [SHORT_PARTS.get(word) ?? word];
    const isInitial = word.length === 1 && (before.length === 1 || behind?.length === 1);
    if (isInitial) return [word];
    if (behind !== undefined && JOINING_WORDS.has(word)) return [];
    if (FIRST_NUMBERS.has(word) && PARTS.has(SHORT_PARTS.get(before) ?? before)) return ['1'];
    return [SEQUELS.get(word) ?? SHORT_PARTS.get(word) ?? word];
  });
}
