/** Whether an object is of no class: all it says stands in its members. */
export function isPlainRecord(value: object): value is Record<string, unknown> {
  const prototype: unknown = Object.getPrototypeOf(value);
  return prototype === null || prototype === Object.prototype;
}

/** The text that any other object gives of itself. */
export function ownText(value: unknown): string {
  return String(value);
}
