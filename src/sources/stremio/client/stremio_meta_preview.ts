import {
  type JsonObject,
  optionalText,
  requiredText,
  textMember,
  textsMember,
} from '../../../platform/json/json_object.ts';
import { decimalInteger } from '../../adapters/decimal_integer.ts';

/** A title in a catalogue of an addon. */
export interface StremioMetaPreview {
  readonly id: string;
  readonly name: string;
  readonly poster?: string;
  readonly description?: string;
  readonly year?: number;
  readonly imdbRating?: string;
}

export function readMetaPreview(json: JsonObject): StremioMetaPreview {
  requiredText(json, 'type');
  textsMember(json, 'genres');
  optionalText(json, 'posterShape');
  return {
    id: requiredText(json, 'id'),
    name: textMember(json, 'name', ''),
    poster: optionalText(json, 'poster'),
    description: optionalText(json, 'description'),
    year: yearOf(json['year']),
    imdbRating: optionalText(json, 'imdbRating'),
  };
}

/** Series often have a range of years instead. */
function yearOf(value: unknown): number | undefined {
  const year = typeof value === 'string' ? decimalInteger(value.trim()) : value;
  return Number.isSafeInteger(year) ? (year as number) : undefined;
}
