/** A question mark for each value, as a list in a statement takes them. */
export function placeholders(values: readonly unknown[]): string {
  return values.map(() => '?').join(', ');
}
