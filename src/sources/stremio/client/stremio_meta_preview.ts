import { type JsonObject, objectsIn, textIn } from '../../../platform/json/json_object.ts';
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

/** What a catalogue holds, but for what has no id: nobody could ask for it. */
export function readMetaPreviews(document: JsonObject): StremioMetaPreview[] {
  return objectsIn(document, 'metas').flatMap((json) => {
    const id = textIn(json, 'id');
    return id ? [readMetaPreview(json, id)] : [];
  });
}

export function readMetaPreview(json: JsonObject, id: string): StremioMetaPreview {
  return {
    id,
    name: textIn(json, 'name') ?? '',
    poster: textIn(json, 'poster'),
    description: textIn(json, 'description'),
    year: yearOf(json['year']),
    imdbRating: textIn(json, 'imdbRating'),
  };
}

/** Series often have a range of years instead. */
function yearOf(value: unknown): number | undefined {
  const year = typeof value === 'string' ? decimalInteger(value.trim()) : value;
  return Number.isSafeInteger(year) ? (year as number) : undefined;
}
