/** Whether two values say the same: plain records, lists, maps and sets by content, all else by identity. */
export function sameValue(a: unknown, b: unknown): boolean {
  // Takes NaN as equal to itself, but 0 and -0 as different.
  if (Object.is(a, b)) return true;
  if (!isObject(a) || !isObject(b)) return false;
  const kind: unknown = Object.getPrototypeOf(a);
  // An instance of a class is never the same as a plain record with equal fields.
  if (kind !== Object.getPrototypeOf(b)) return false;
  if (Array.isArray(a)) return Array.isArray(b) && sameList(a, b);
  if (a instanceof Date) return b instanceof Date && a.getTime() === b.getTime();
  if (a instanceof Map) return b instanceof Map && sameMap(a, b);
  if (a instanceof Set)
    return b instanceof Set && a.size === b.size && [...a].every((v) => b.has(v));
  // Instances of other classes end here as different, since only identity could have made them the
  // same.
  return (kind === Object.prototype || kind === null) && sameRecord(a, b);
}

function isObject(value: unknown): value is object {
  return typeof value === 'object' && value !== null;
}

function sameList(a: readonly unknown[], b: readonly unknown[]): boolean {
  return a.length === b.length && a.every((value, index) => sameValue(value, b[index]));
}

/**
 * Keys are looked up by identity, and only the values are compared by content.
 */
function sameMap(a: Map<unknown, unknown>, b: Map<unknown, unknown>): boolean {
  return (
    a.size === b.size && [...a].every(([key, value]) => b.has(key) && sameValue(value, b.get(key)))
  );
}

/**
 * A field that is undefined counts as absent: `{ a: 1, b: undefined }` says the same as `{ a: 1
 * }`.
 */
function sameRecord(a: object, b: object): boolean {
  const left = Object.entries(a).filter(([, value]) => value !== undefined);
  const right = new Map<string, unknown>(
    Object.entries(b).filter(([, value]) => value !== undefined),
  );
  return (
    left.length === right.size &&
    left.every(([key, value]) => right.has(key) && sameValue(value, right.get(key)))
  );
}
