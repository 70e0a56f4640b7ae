import { BodyError } from '../http/read_body.ts';

/** A longer one has no end, and would fill the memory. */
const MAX_LINE_LENGTH = 16 * 1024 * 1024;
const [LINE_FEED, CARRIAGE_RETURN] = [0x0a, 0x0d];

/** The lines of a text that arrives in pieces, as they complete, whichever way they end. */
export async function* textLines(
  chunks: AsyncIterable<Uint8Array>,
): AsyncGenerator<readonly string[]> {
  const decoder = new TextDecoder();
  for await (const bytes of wholeLines(chunks)) {
    // In a stream it's faster; no letter goes on behind the end of a line.
    yield linesIn(decoder.decode(bytes, { stream: true }));
  }
}

/** The same bytes, cut only where a line ends; the last one gets an end, too. */
export async function* wholeLines(
  chunks: AsyncIterable<Uint8Array>,
): AsyncGenerator<Uint8Array, void> {
  let rest: Uint8Array = new Uint8Array();
  for await (const chunk of chunks) {
    const bytes = joined(rest, chunk);
    const end = endOfLastLine(bytes, rest.length - 1);
    rest = bytes.slice(end);
    if (rest.length > MAX_LINE_LENGTH) {
      throw new BodyError('BODY_TOO_LARGE', 'A line of the answer has no end.');
    }
    if (end > 0) yield bytes.subarray(0, end);
  }
  if (rest.length > 0) yield joined(rest, Uint8Array.of(LINE_FEED));
}

/** Of a text that ends with the end of a line. */
export function linesIn(text: string): readonly string[] {
  return text.replaceAll('\r\n', '\n').replaceAll('\r', '\n').split('\n').slice(0, -1);
}

function joined(one: Uint8Array, other: Uint8Array): Uint8Array {
  const bytes = new Uint8Array(one.length + other.length);
  bytes.set(one);
  bytes.set(other, one.length);
  return bytes;
}

/** 0 without one. Before the given place there is none. */
function endOfLastLine(bytes: Uint8Array, from: number): number {
  // The other half of a line end may still come.
  let end = bytes.at(-1) === CARRIAGE_RETURN ? bytes.length - 1 : bytes.length;
  while (end > from && bytes[end - 1] !== LINE_FEED && bytes[end - 1] !== CARRIAGE_RETURN) end--;
  return end > from ? end : 0;
}
