const LINE_FEED = 10;
const CARRIAGE_RETURN = 13;
const LINE_END = /\r\n?|\n/;

/** The lines of a text that arrives in pieces, as they complete, whichever way they end. */
export async function* textLines(
  chunks: AsyncIterable<Uint8Array>,
): AsyncGenerator<readonly string[]> {
  const decoder = new TextDecoder();
  let open: Uint8Array[] = [];
  for await (const chunk of chunks) {
    const end = endOfLastLine(chunk);
    open.push(chunk.subarray(0, end || undefined));
    if (end === 0) continue;
    // Decoding whole lines at once is several times faster than letting the decoder keep half letters.
    const lines = linesOf(decoder.decode(joined(open)));
    // What stands behind the last end is the next line, not an empty one.
    lines.pop();
    open = [chunk.subarray(end)];
    yield lines;
  }
  const last = decoder.decode(joined(open));
  if (last !== '') yield linesOf(last);
}

function endOfLastLine(chunk: Uint8Array): number {
  const lineFeed = chunk.lastIndexOf(LINE_FEED);
  if (lineFeed !== -1) return lineFeed + 1;
  // Of a line end of two characters, the last byte may be the first half.
  return chunk.length < 2 ? 0 : chunk.lastIndexOf(CARRIAGE_RETURN, chunk.length - 2) + 1;
}

function linesOf(text: string): string[] {
  return text.includes('\r') ? text.split(LINE_END) : text.split('\n');
}

function joined(parts: readonly Uint8Array[]): Uint8Array {
  const filled = parts.filter((part) => part.length > 0);
  if (filled.length === 1) return filled[0]!;
  const whole = new Uint8Array(filled.reduce((length, part) => length + part.length, 0));
  let at = 0;
  for (const part of filled) {
    whole.set(part, at);
    at += part.length;
  }
  return whole;
}
