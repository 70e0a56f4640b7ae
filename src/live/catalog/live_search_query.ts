import type { SqlValue } from '../../platform/host/databases.ts';
import {
  indexedSpelling,
  isVersionWord,
  mayBeParted,
  numbersBegunBy,
  numberSpellings,
  plainSpelling,
  plainWords,
  stationWords,
  withoutPlus,
  wordsOf,
} from './plain_channel_name.ts';

/** No name is longer, and a whole text that was pasted would keep the database busy for seconds. */
const MAX_TEXT_LENGTH = 200;
/** Vowels, and what other scripts have in their place. */
const MAYBE_ACCENTED = /[aeiouyеαεηιουωσاهيك]|[\u0080-\u024f\u1e00-\u1eff]/g;
const NUMBER = /\p{Nd}/u;
const NUMBERS = /\d+/g;
const LETTER = /\p{L}/u;
const BEFORE_NUMBER = /(?<=\p{L})(?=\d)/u;

/** The words of what was typed. */
export function liveQueryWords(query: string): readonly string[] {
  // "AND", "OR" and "NOT" are commands when they are written large.
  return wordsOf(query.slice(0, MAX_TEXT_LENGTH));
}

/**
 * Finds what has a word beginning with each of these, however names spell them: "sport 1" is also "Sport1", "rtl2" is
 * "RTL 2" and "RTLZWEI", and "ntv" is "n-tv". What tells a version ("HD") needn't be there.
 */
export function liveFtsMatchExpression(typed: readonly string[]): string {
  return inEitherSpelling(typed, (written) => {
    const words = stationWords(written);
    const each = words.map((word, place) => spellingsOf(words, place, `${word}*`));
    const whole = words.length > 2 ? ` OR ${words.join('')}*` : '';
    return each.join(' AND ') + whole;
  });
}

/** The same of what has all numbers and versions that were typed, if there are any: "4" isn't "4K", nor "2" "24". */
export function exactFtsMatchExpression(typed: readonly string[]): string | undefined {
  const isExact = (word: string): boolean => NUMBER.test(word) || isVersionWord(word);
  if (!typed.some(isExact)) return undefined;
  return inEitherSpelling(typed, (written) => {
    const words = stationWords(written);
    const versions = written.filter((word) => !words.includes(word) && isVersionWord(word));
    const each = words.map((word, place) =>
      spellingsOf(words, place, isExact(word) ? phrase(word) : `${word}*`),
    );
    return [...each, ...versions.map(phrase)].join(' AND ');
  });
}

/** As it's typed, or in the plain letters that are indexed beside a name. */
function inEitherSpelling(
  typed: readonly string[],
  expressionOf: (words: readonly string[]) => string,
): string {
  const text = typed.join(' ');
  const expressions = [...new Set([text, indexedSpelling(text)])].map((each) =>
    expressionOf(wordsOf(each)),
  );
  return expressions.filter(Boolean).join(' OR ');
}

/** All that names may have for one of several words. */
function spellingsOf(words: readonly string[], place: number, asTyped: string): string {
  const [before, word = '', behind] = [words[place - 1], words[place], words[place + 1]];
  const joined = [
    ...(before === undefined ? [] : [before + word]),
    ...(behind === undefined ? [] : [word + behind]),
  ];
  const phrases = [
    ...numberSpellings(word, place > 0),
    ...joined.flatMap((one) => numberSpellings(one, false)),
    ...partings(word),
  ];
  return anyOf([asTyped, ...joined.map((one) => `${one}*`), ...phrases.map(phrase)]);
}

/**
 * For when nothing else is found: the second of two words may be only begun, as in "lasex" for "La Sexta", and so may
 * a number.
 */
export function partedFtsMatchExpression(typed: readonly string[]): string {
  return inEitherSpelling(typed, (written) => {
    const words = stationWords(written);
    const each = words.map((word, place) =>
      anyOf([
        `${word}*`,
        ...partings(word).map((parts) => `${phrase(parts)}*`),
        ...(place > 0 && place === words.length - 1 ? numbersBegunBy(word).map(phrase) : []),
        phrase(withoutPlus(word)),
      ]),
    );
    return each.join(' AND ');
  });
}

/** "lasexta" is also "la sexta", and "rainews24" "rai news 24". */
function partings(word: string): readonly string[] {
  const letters = Array.from(word);
  return letters
    .slice(1)
    .map((_, at) => [letters.slice(0, at + 1).join(''), letters.slice(at + 1).join('')] as const)
    .filter(([before, behind]) => mayBeParted(before, behind))
    .map((parts) => parts.join(' '))
    .flatMap((parts) => [parts, parts.replace(BEFORE_NUMBER, ' ')]);
}

function phrase(words: string): string {
  return `"${words}"`;
}

function anyOf(terms: readonly string[]): string {
  return `(${[...new Set(terms)].join(' OR ')})`;
}

/**
 * For `LIKE`: a name that has these words, whatever its numbers, which may be written out. It knows no accents, so a
 * vowel may be any letter.
 */
export function liveNamePattern(typed: readonly string[]): string {
  const words = stationWords(wordsOf(plainSpelling(typed.join(' '))));
  const unnumbered = plainWords(words).join('%').replace(NUMBERS, '%');
  const pattern = LETTER.test(unnumbered) ? unnumbered : words.join('%');
  return `%${pattern.replace(MAYBE_ACCENTED, '_')}%`;
}

export interface SqlCondition {
  readonly sql: string;
  readonly values: readonly SqlValue[];
}

/** Limits a query to some groups, and to channels that aren't for adults. */
export function liveGroupFilterClause(
  groupKeys: ReadonlySet<string>,
  includeAdult: boolean,
): SqlCondition {
  return {
    // The plus keeps SQLite from walking through all channels of these groups, and one list of keys
    // from limiting their number.
    sql: ` AND +group_key IN (SELECT value FROM json_each(?))${adultClause(includeAdult)}`,
    values: [JSON.stringify([...groupKeys])],
  };
}

export function adultClause(includeAdult: boolean): string {
  return includeAdult ? '' : ' AND is_adult = 0';
}
