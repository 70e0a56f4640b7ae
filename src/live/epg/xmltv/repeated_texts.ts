/*
 * Remembers short decoded texts by their bytes, in a table of fixed size where a newcomer replaces
 * whatever had its place.
 */
import { holdsAt } from './element_names.ts';

const MAX_LENGTH = 32;
const PLACES = 8192;

interface KnownText {
  readonly bytes: Uint8Array;
  readonly text: string;
}

/** Guides say the same thousands of times: ids, times, genres. Finding those is faster than decoding. */
export class RepeatedTexts {
  private readonly known: (KnownText | undefined)[] = Array.from({ length: PLACES });

  constructor(private readonly decode: (bytes: Uint8Array) => string) {}

  read(bytes: Uint8Array, start: number, end: number): string {
    if (end - start > MAX_LENGTH) return this.decode(bytes.subarray(start, end));
    const place = placeOf(bytes, start, end);
    const known = this.known[place];
    if (known?.bytes.length === end - start && holdsAt(bytes, start, known.bytes)) {
      return known.text;
    }
    // A copy, since a `subarray` would keep the whole piece in memory for as long as the text is
    // known.
    const own = bytes.slice(start, end);
    const text = this.decode(own);
    this.known[place] = { bytes: own, text };
    return text;
  }
}

function placeOf(bytes: Uint8Array, start: number, end: number): number {
  let hash = 0;
  for (let at = start; at < end; at++) hash = (Math.imul(hash, 31) + (bytes[at] ?? 0)) | 0;
  // The mask yields 0 to 8191 even for a negative hash, but only while `PLACES` is a power of two.
  return (hash ^ (hash >>> 13)) & (PLACES - 1);
}
