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
    yield lines;
  }
  lastLine += decoder.decode();
  if (lastLine !== '') yield [lastLine];
}
