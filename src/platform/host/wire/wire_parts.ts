/*
 * Separates what is no plain data from a list of values. packParts offers each function or object
 * in the list, and those in the fields of a plain record, to the caller's pack; what it claims is
 * replaced by null and listed with its index and field. unpackParts follows that list and puts
 * what unpack returns into the same places. Parts nested deeper than one field aren't looked for.
 */
import type { WireError } from './wire_errors.ts';
import { isRecord } from './wire_message.ts';

/** What is no plain data and travels beside it: an argument, a result, or a field of one. */
export type Part =
  | { readonly kind: 'signal'; readonly id: number }
  | { readonly kind: 'callback'; readonly id: number }
  | { readonly kind: 'stream'; readonly id: number; readonly address?: string }
  | { readonly kind: 'error'; readonly error: WireError };

interface PlacedPart {
  readonly index: number;
  readonly field?: string;
  readonly part: Part;
}

export interface Packed {
  readonly values: readonly unknown[];
  readonly parts?: readonly PlacedPart[];
}

export function packParts(
  values: readonly unknown[],
  pack: (value: unknown) => Part | undefined,
): Packed {
  const parts: PlacedPart[] = [];
  const plain = values.map((value, index) => {
    if (!mayBePart(value)) return value;
    const part = pack(value);
    if (part) {
      parts.push({ index, part });
      return null;
    }
    if (!isRecord(value)) return value;
    let copy: Record<string, unknown> | undefined;
    for (const [field, content] of Object.entries(value)) {
      const fieldPart = mayBePart(content) ? pack(content) : undefined;
      if (!fieldPart) continue;
      parts.push({ index, field, part: fieldPart });
      // The record belongs to the caller, so the first part found in it makes a copy, and later
      // fields go into the same one.
      (copy ??= { ...value })[field] = null;
    }
    return copy ?? value;
  });
  return parts.length ? { values: plain, parts } : { values: plain };
}

/**
 * The list is copied but its records are filled in place, so the packed value itself changes.
 */
export function unpackParts(packed: Packed, unpack: (part: Part) => unknown): unknown[] {
  const values = [...packed.values];
  for (const { index, field, part } of packed.parts ?? []) {
    if (field === undefined) values[index] = unpack(part);
    else (values[index] as Record<string, unknown>)[field] = unpack(part);
  }
  return values;
}

function mayBePart(value: unknown): boolean {
  return typeof value === 'function' || (typeof value === 'object' && value !== null);
}
