/**
 * Turns chunks of bytes into batches of text lines, one batch per chunk, cutting each chunk behind
 * its last line break before decoding.
 */
export async function* textLines(chunks: AsyncIterable<Uint8Array>): AsyncGenerator<readonly string[]> {
  const decoder = new TextDecoder();
  let rest = new Uint8Array(0);
  for await (const chunk of chunks) {
    const end = chunk.lastIndexOf(10)+1;
    const whole = new Uint8Array(rest.length+end); whole.set(rest); whole.set(chunk.subarray(0,end),rest.length);
    rest = chunk.slice(end);
    const lines = decoder.decode(whole).split('\n'); lines.pop();
    yield lines;
  }
}
