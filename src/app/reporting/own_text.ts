/** The text that a value gives of itself. */
export function ownText(value: unknown): string {
  return String(value);
}
