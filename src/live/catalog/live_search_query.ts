import type { SqlValue } from '../../platform/host/databases.ts';

/** SQLite takes a limited number of values. */
const MAX_GROUP_KEYS = 900;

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
  const hasKeys = groupKeys.size <= MAX_GROUP_KEYS;
  return {
    // The plus keeps SQLite from walking through all channels of these groups.
    sql:
      (hasKeys ? ` AND +group_key IN (${placeholders(groupKeys.size)})` : '') +
      (includeAdult ? '' : ' AND is_adult = 0'),
    values: hasKeys ? [...groupKeys] : [],
  };
}

export function placeholders(count: number): string {
  return Array.from({ length: count }, () => '?').join(', ');
}
