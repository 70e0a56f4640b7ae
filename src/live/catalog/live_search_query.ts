import type { SqlValue } from '../../platform/host/databases.ts';

const BETWEEN_WORDS = /[^\p{L}\p{M}\p{N}]+/u;

/** Finds what has a word beginning with each word of the query. Empty for a query without words. */
export function liveFtsMatchExpression(query: string): string {
  // "AND", "OR" and "NOT" are commands when they are written large.
  const words = query.toLowerCase().split(BETWEEN_WORDS).filter(Boolean);
  return words.map((word) => `${word}*`).join(' ');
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
