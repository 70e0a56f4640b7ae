/*
 * Copies any value into plain data for a crash report, scrubbing each text on the way. One
 * function picks the treatment by type and another walks named entries; they call each other for
 * nested values and pass along the list of enclosing objects, which is what stops cycles.
 */
import { Address } from '../../../platform/address/address.ts';
import { isCredentialName } from './log_redactor.ts';
import { isPlainRecord, ownText } from './plain_record.ts';
import { scrubText, scrubUrlText } from './scrub_text.ts';

type ScrubbedMap = Record<string, unknown>;

/** A copy made of texts, numbers, flags, lists and maps only, all scrubbed for a crash report. */
export function scrubValue(value: unknown): unknown {
  return scrubWithin(value, []);
}

/**
 * The map itself is the first parent, so a member that points back to it becomes "[circular]".
 */
export function scrubMap(map: Readonly<Record<string, unknown>>): ScrubbedMap {
  return scrubEntries(Object.entries(map), [map]);
}

/** `parents` are the values around this one: what holds itself would never end. */
function scrubWithin(value: unknown, parents: readonly object[]): unknown {
  if (typeof value === 'string') return scrubText(value);
  if (typeof value !== 'object' || value === null) {
    return isPlain(value) ? value : scrubText(String(value));
  }
  if (parents.includes(value)) return '[circular]';
  // A new list for each branch: an object that appears twice side by side is copied twice, and
  // only one inside itself counts as circular.
  const inside = [...parents, value];
  if (value instanceof Address || value instanceof URL) return scrubUrlText(String(value));
  // An invalid date would make toISOString throw a RangeError.
  if (value instanceof Date) return Number.isNaN(value.getTime()) ? null : value.toISOString();
  // Must come before the check for iterables, or a map would turn into a list of pairs and its
  // keys could no longer mark secrets.
  if (value instanceof Map) return scrubEntries([...value], inside);
  if (isIterable(value)) return Array.from(value, (item) => scrubWithin(item, inside));
  return isPlainRecord(value)
    ? scrubEntries(Object.entries(value), inside)
    : scrubText(ownText(value));
}

function scrubEntries(
  entries: readonly (readonly [unknown, unknown])[],
  parents: readonly object[],
): ScrubbedMap {
  return Object.fromEntries(
    entries.map(([name, value]) => {
      const key = String(name);
      const isSecret = typeof value === 'string' && isCredentialName(key);
      return [key, isSecret ? '[Filtered]' : scrubWithin(value, parents)];
    }),
  );
}

function isPlain(value: unknown): boolean {
  return value === null || ['number', 'boolean', 'undefined'].includes(typeof value);
}

function isIterable(value: object): value is Iterable<unknown> {
  return Symbol.iterator in value;
}
