import { BodyError } from '../http/read_body.ts';

/** A longer one has no end, and would fill the memory. */
const MAX_LINE_LENGTH = 16 * 1024 * 1024;

/** The lines of a text that arrives in pieces, as they complete, whichever way they end. */
export async function* textLines(
  chunks: AsyncIterable<Uint8Array>,
): AsyncGenerator<readonly string[]> {
  const decoder = new TextDecoder();
  let lastLine = '';
  let heldBack = '';
  for await (const chunk of chunks) {
    let text = heldBack + decoder.decode(chunk, { stream: true });
    // The other half of a line end may still come.
    heldBack = text.endsWith('\r') ? '\r' : '';
    if (heldBack) text = text.slice(0, -1);
    const lines = text.replaceAll('\r\n', '\n').replaceAll('\r', '\n').split('\n');
    lines[0] = lastLine + lines[0];
    lastLine = lines.pop() ?? '';
    if (lastLine.length > MAX_LINE_LENGTH) {
      throw new BodyError('BODY_TOO_LARGE', 'A line of the answer has no end.');
    }
    yield lines;
  }
  lastLine += decoder.decode();
  if (lastLine !== '') yield [lastLine];
}
