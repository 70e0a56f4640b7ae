/**
 * Writes a number with a narrow no-break space between its groups of three digits.
 */
const NARROW_NO_BREAK_SPACE = '\u202F';

/** "1 234 567", in every language. */
export function formatGroupedCount(count: number): string {
  // Matches the empty places with a digit before them and whole groups of three after them. In
  // -123456 that is only the one before the 4: what precedes the 1 is a sign, not a digit.
  return String(count).replaceAll(/(?<=\d)(?=(?:\d{3})+$)/g, NARROW_NO_BREAK_SPACE);
}
