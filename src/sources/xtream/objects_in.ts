import { isJsonObject, type JsonObject } from '../../platform/json/json_object.ts';
import { JsonArrayStreamSplitter } from './json_array_stream_splitter.ts';

const decoder = new TextDecoder();
const ARRAY_START = new TextEncoder().encode('[');

/** The objects of a piece of a list. Those that are no JSON are left out, like all that is no object. */
export function objectsIn(piece: Uint8Array): JsonObject[] {
  const items = parse(decoder.decode(piece));
  return Array.isArray(items) ? items.filter(isJsonObject) : intactObjectsIn(piece);
}

function intactObjectsIn(piece: Uint8Array): JsonObject[] {
  const objects: JsonObject[] = [];
  const splitter = new JsonArrayStreamSplitter((bytes) => {
    const object = parse(decoder.decode(bytes));
    if (isJsonObject(object)) objects.push(object);
  }, 0);
  splitter.add(ARRAY_START);
  splitter.add(piece);
  return objects;
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text) as unknown;
  } catch {
    return undefined;
  }
}
