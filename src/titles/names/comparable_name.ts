import { plainDigits } from '../../core/letters/plain_digits.ts';
import { plainScript } from '../../core/letters/plain_script.ts';
import { foldTitle } from '../../core/letters/title_accents.ts';
import {
  ARTICLES,
  FIRST_NUMBERS,
  JOINING_WORDS,
  ORDINAL_ENDINGS,
  ORDINALS,
  PARTS,
  SHORT_PARTS,
  SEQUEL_NUMBERS,
} from '../words/name_words.ts';
import { APOSTROPHES } from './title_words.ts';

const ASCII_ONLY = /^[\0-\x7f]*$/;
const SEPARATORS = /[^\p{L}\p{M}\p{N}]+/u;
/** "Hobbit, The: An Unexpected Journey", but not "The Good, the Bad and the Ugly". */
const ARTICLE_BEHIND =
  /^(.+), ?(\p{L}{1,3}['\u2019\u02bc`\u00b4]?)(?=\s*(?:$|[:|([]|(?:19|20)\d{2}(?!\d))|\s[–-]\s)/su;
const SEQUELS = new Map(
  SEQUEL_NUMBERS.flatMap((words, place) => [...words].map((word) => [word, String(place + 2)])),
);
/** Roman digits begin no name: "X-Men". */
const FIRST_WORDS = new Map(
  SEQUEL_NUMBERS.flatMap((words, place) =>
    [...words].slice(1).map((word) => [word, String(place + 2)] as const),
  ),
);
const ORDINAL_WORDS = new Map(
  ORDINALS.flatMap((words, place) => [...words].map((word) => [word, String(place + 1)] as const)),
);
const ORDINAL = new RegExp(`^(\\d{1,2})(?:${[...ORDINAL_ENDINGS].join('|')})?$`);
/** In Roman digits and in English. */
const SPOKEN = new Map([
  ['1', ['i', 'one']] as const,
  ...SEQUEL_NUMBERS.map((words, place) => [String(place + 2), [...words].slice(0, 2)] as const),
]);
const NUMBERED_BEFORE_SUBTITLE = /^(.+ (?:\d{1,2}|[IVX]+)) ?(?::| [-–]) (.*\p{L}.*)/u;
const INITIALS = /(?<!\S)\p{L}(?: \p{L}(?!\S))+/gu;
const INITIAL = /^\p{L}$/u;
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
 * "Saw 3D" are "Saw", "Kill Bill 2" is "Kill Bill: Vol. 2", and "Thor 3 Ragnarok" is "Thor: Ragnarok".
 */
export function looseName(name: string): string {
  const words = withoutParts(withoutArticle(wordsOf(name)));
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

function withoutParts(words: readonly string[]): string[] {
  return words.filter((word, place) => place === 0 || !isPart(word, place, words));
}

function isPart(word: string, place: number, words: readonly string[]): boolean {
  return PARTS.has(word) && NUMBER.test(words[place + 1] ?? '');
}

/** "Home Alone 2: Lost in New York" is mostly called "Home Alone 2", but "Saga 7 - Part 2" isn't "Saga 7". */
export function nameBeforeSubtitle(name: string): string | undefined {
  const [, before, subtitle = ''] = NUMBERED_BEFORE_SUBTITLE.exec(name) ?? [];
  return wordsOf(subtitle).some(isPart) ? undefined : before;
}

/** How else a source may write the words of a name, for those who look for words. */
export function otherSpellings(name: string): string[] {
  const words = wordsOf(name);
  const bare = withoutArticle(words);
  const short = nameBeforeSubtitle(name);
  const forms = [
    words,
    ...(bare.length > 1 ? [bare] : []),
    withoutParts(words),
    ...(short === undefined ? [] : [wordsOf(short)]),
  ];
  const sequel = words.length > 1 ? words.findLastIndex((word) => SPOKEN.has(word)) : -1;
  const spoken = SPOKEN.get(words[sequel] ?? '') ?? [];
  return [...forms, ...spoken.map((word) => words.with(sequel, word))].map(joinInitials);
}

/** "s w a t" is written "swat", too. */
function joinInitials(words: readonly string[]): string {
  return words.join(' ').replace(INITIALS, (letters) => letters.replaceAll(' ', ''));
}

function wordsOf(name: string): string[] {
  const plain = ASCII_ONLY.test(name) ? name : plainScript(plainDigits(name.normalize('NFKC')));
  const words = foldTitle(withArticleFirst(plain.trim()))
    .replace(APOSTROPHES, '')
    .split(SEPARATORS)
    .filter(Boolean);
  return withNumbersBehindParts(words).flatMap((word, place, all) => {
    const before = all[place - 1];
    const behind = all[place + 1];
    // "9" and "Nine" are two films, but "12 Monkeys" is "Twelve Monkeys".
    const first = behind === undefined ? undefined : (FIRST_WORDS.get(word) ?? ordinalOf(word));
    if (before === undefined) return [first ?? SHORT_PARTS.get(word) ?? word];
    const isInitial = INITIAL.test(word) && (INITIAL.test(before) || INITIAL.test(behind ?? ''));
    if (isInitial) return [word];
    if (behind !== undefined && JOINING_WORDS.has(word)) return [];
    if (FIRST_NUMBERS.has(word) && PARTS.has(SHORT_PARTS.get(before) ?? before)) return ['1'];
    return [SEQUELS.get(word) ?? ordinalOf(word) ?? SHORT_PARTS.get(word) ?? word];
  });
}

/** "Godfather, The" as it is mostly written: "The Godfather". */
export function withArticleFirst(name: string): string {
  return name.replace(ARTICLE_BEHIND, (written, rest: string, article: string) =>
    ARTICLES.has(foldTitle(article).replace(APOSTROPHES, '')) ? `${article} ${rest}` : written,
  );
}

/** "1re partie", "2. Teil" and "Parte seconda" are "partie 1", "teil 2" and "parte 2". */
function withNumbersBehindParts(words: readonly string[]): readonly string[] {
  const place = words.findLastIndex((word) => PARTS.has(word));
  if (place < 0) return words;
  const part = words[place]!;
  const [before = '', behind = ''] = [words[place - 1], words[place + 1]];
  const number = ordinalOf(behind);
  if (number !== undefined) return words.with(place + 1, number);
  const earlier = SEQUELS.has(behind) || FIRST_NUMBERS.has(behind) ? undefined : ordinalOf(before);
  return earlier === undefined ? words : words.toSpliced(place - 1, 2, part, earlier);
}

function ordinalOf(word: string): string | undefined {
  return ORDINAL_WORDS.get(word) ?? ORDINAL.exec(word)?.[1];
}
