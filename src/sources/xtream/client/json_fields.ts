import type { JsonObject } from '../../../platform/json/json_object.ts';
import { decodeEntities, HTML_ENTITIES } from '../../../platform/markup/decode_entities.ts';
import { decimalInteger } from '../../adapters/decimal_integer.ts';

/** A member as text, whatever the panel made of it; none when it is missing or blank. */
export function jsonTrimmedString(object: JsonObject, key: string): string | undefined {
  const value = object[key] ?? undefined;
  if (typeof value === 'string') return value.trim() || undefined;
  return value === undefined ? undefined : JSON.stringify(value);
}

/** A member that is a name. Many panels write them for a web page, with "&amp;" for "&". */
export function jsonName(object: JsonObject, key: string): string | undefined {
  const text = jsonTrimmedString(object, key);
  return text && decodeEntities(text, HTML_ENTITIES);
}

/** A member as integer, also when it is written as a text. */
export function jsonLooseInt(object: JsonObject, key: string): number | undefined {
  return looseInt(object[key]);
}

export function looseInt(value: unknown): number | undefined {
  const number = numberIn(value);
  return number === undefined ? undefined : Math.trunc(number);
}

/** For counts: neither fractions nor negative numbers are any. */
export function nonNegativeInt(value: unknown): number | undefined {
  const number = numberIn(value);
  return number !== undefined && Number.isInteger(number) && number >= 0 ? number : undefined;
}

function numberIn(value: unknown): number | undefined {
  const number = typeof value === 'string' ? decimalInteger(value.trim()) : value;
  return typeof number === 'number' && Number.isFinite(number) ? number : undefined;
}
