import { BodyError } from '../http/read_body.ts';
import { decodeText } from './decode_text.ts';

/** A longer one has no end, and would fill the memory. */
const MAX_LINE_LENGTH = 16 * 1024 * 1024;
const [LINE_FEED, CARRIAGE_RETURN] = [0x0a, 0x0d];

/** The lines of a text that arrives in pieces, as they complete, whichever way they end. */
export async function* textLines(
  chunks: AsyncIterable<Uint8Array>,
): AsyncGenerator<readonly string[]> {
  for await (const bytes of wholeLines(chunks)) yield linesIn(decodeText(bytes));
}

/** The same bytes, cut only where a line ends. */
export async function* wholeLines(
  chunks: AsyncIterable<Uint8Array>,
): AsyncGenerator<Uint8Array, void> {
  let rest = new Uint8Array();
  for await (const chunk of chunks) {
    const bytes = new Uint8Array(rest.length + chunk.length);
    bytes.set(rest);
    bytes.set(chunk, rest.length);
    const end = endOfLastLine(bytes, rest.length - 1);
    rest = bytes.slice(end);
    if (rest.length > MAX_LINE_LENGTH) {
      throw new BodyError('BODY_TOO_LARGE', 'A line of the answer has no end.');
    }
    if (end > 0) yield bytes.subarray(0, end);
  }
  if (rest.length > 0) yield rest;
}

export function linesIn(text: string): string[] {
  const lines = text.replaceAll('\r\n', '\n').replaceAll('\r', '\n').split('\n');
  if (lines.at(-1) === '') lines.pop();
  return lines;
}

/** 0 without one. Before the given place there is none. */
function endOfLastLine(bytes: Uint8Array, from: number): number {
  // The other half of a line end may still come.
  let end = bytes.at(-1) === CARRIAGE_RETURN ? bytes.length - 1 : bytes.length;
  while (end > from && bytes[end - 1] !== LINE_FEED && bytes[end - 1] !== CARRIAGE_RETURN) end--;
  return end > from ? end : 0;
}
