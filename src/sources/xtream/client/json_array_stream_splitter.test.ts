import { expect, test } from 'vitest';
import type { JsonObject } from '../../../platform/json/json_object.ts';
import { JsonArrayStreamSplitter } from './json_array_stream_splitter.ts';
import { objectsIn } from './objects_in.ts';

/** Feeds a text in chunks of so many bytes, with pieces as small or large as asked for. */
function split(text: string, chunkBytes: number, pieceBytes?: number): JsonObject[] {
  const objects: JsonObject[] = [];
  const splitter = new JsonArrayStreamSplitter(
    (piece) => objects.push(...objectsIn(piece)),
    pieceBytes,
  );
  const bytes = new TextEncoder().encode(text);
  for (let at = 0; at < bytes.length; at += chunkBytes) {
    splitter.add(bytes.subarray(at, at + chunkBytes));
  }
  expect(splitter.arrayClosed).toBe(true);
  return objects;
}

test.each<[string, unknown[]]>([
  ['[{"a":1},[1,{"c":3}],{"b":2}]', [{ a: 1 }, { b: 2 }]],
  ['[[[{"c":3}]],{"b":[1,{"d":"]"}]}]{"later":1}', [{ b: [1, { d: ']' }] }]],
  [String.raw`[{"a":"}]\"{\\"}, 7, "]{", null, {"é":"\u00e9"}]`, [{ a: '}]"{\\' }, { é: 'é' }]],
  ['\uFEFF\r\n [ {"a":1} , {"broken":nul} , {"b":2}, ]', [{ a: 1 }, { b: 2 }]],
  ['[{"a":1}{"b":2}}{"c":3}]', [{ a: 1 }, { b: 2 }, { c: 3 }]],
  ['callback([{"a":1}])', [{ a: 1 }]],
  ['[]', []],
  ['{ "7" : {"a":1},"8":[{"c":3}],"10":{"b":{}}}{"later":1}', [{ a: 1 }, { b: {} }]],
])('the objects of %s are found, wherever the network cuts it', (text, objects) => {
  for (const chunkBytes of [1, 2, 3, 1000]) {
    expect(split(text, chunkBytes)).toEqual(objects);
    expect(split(text, chunkBytes, 10)).toEqual(objects);
  }
});
