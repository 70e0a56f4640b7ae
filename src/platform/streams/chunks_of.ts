/** What a stream holds, piece by piece. Leaving the loop early cancels it. */
export async function* chunksOf<Chunk>(stream: ReadableStream<Chunk>): AsyncGenerator<Chunk, void> {
  const reader = stream.getReader();
  try {
    for (let next = await reader.read(); !next.done; next = await reader.read()) yield next.value;
  } finally {
    // Does nothing once the stream has ended.
    await reader.cancel().catch(() => undefined);
  }
}
