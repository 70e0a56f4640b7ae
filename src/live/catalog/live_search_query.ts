import type { SqlValue } from '../../platform/host/databases.ts';

/** No name is longer, and a whole text that was pasted would keep the database busy for seconds. */
const MAX_TEXT_LENGTH = 200;
const BETWEEN_WORDS = /[^\p{L}\p{M}\p{N}]+/u;
const MAYBE_ACCENTED = /[aeiouy]|[^\0-\x7f]/gu;

/** The words of what was typed. */
export function liveQueryWords(query: string): readonly string[] {
  // "AND", "OR" and "NOT" are commands when they are written large.
  return query.slice(0, MAX_TEXT_LENGTH).toLowerCase().split(BETWEEN_WORDS).filter(Boolean);
}

/** Finds what has a word beginning with each of these, or with all of them in one: "sport 1" is also "Sport1". */
export function liveFtsMatchExpression(words: readonly string[]): string {
  const apart = words.map((word) => `${word}*`).join(' ');
  return words.length > 1 ? `${apart} OR ${words.join('')}*` : apart;
}

/** The same where others write two words: "lasexta" is also "La Sexta", and "france2" is "France 2". */
export function partedFtsMatchExpression(words: readonly string[]): string {
  return words.map((word) => `(${partings(word).join(' OR ')})`).join(' AND ');
}

function partings(word: string): readonly string[] {
  return Array.from(word, (_, at) => `"${word.slice(0, at)} ${word.slice(at)}"*`);
}

/** For `LIKE`: a name that has these words. It knows no accents, so a vowel may be any letter. */
export function liveNamePattern(words: readonly string[]): string {
  return `%${words.join('%').replace(MAYBE_ACCENTED, '_')}%`;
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
