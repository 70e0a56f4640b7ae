import { isJsonObject, type JsonObject } from '../../../platform/json/json_object.ts';
import { decodeText } from '../../../platform/streams/decode_text.ts';
import { JsonArrayStreamSplitter } from './json_array_stream_splitter.ts';

/** The objects of a piece of a list. Broken ones are left out, like all that is no object. */
export function objectsIn(piece: Uint8Array): JsonObject[] {
  return parsePiece(piece) ?? intactObjectsIn(piece);
}

/** Parses one object at a time, so that a broken one takes no other with it. */
function intactObjectsIn(piece: Uint8Array): JsonObject[] {
  const objects: JsonObject[] = [];
  const splitter = new JsonArrayStreamSplitter(
    (one) => objects.push(...(parsePiece(one) ?? [])),
    0,
  );
  splitter.add(piece);
  return objects;
}

function parsePiece(piece: Uint8Array): JsonObject[] | undefined {
  try {
    return (JSON.parse(decodeText(piece)) as unknown[]).filter(isJsonObject);
  } catch {
    return undefined;
  }
}
