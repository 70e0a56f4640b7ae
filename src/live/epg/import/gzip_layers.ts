/*
 * Detects gzip by its first two bytes and unpacks it, for streams and for whole byte arrays.
 * `sniffGzipStream` calls itself on its own output to reach a second layer, and `gunzipBytes` runs
 * the same path over a single chunk.
 */
import { chunksOf } from '../../../platform/streams/chunks_of.ts';

/** Some guides are packed twice: as a file, and once more on their way. */
const MAX_LAYERS = 2;
const SIGNATURE_LENGTH = 2;

type Chunks = AsyncGenerator<Uint8Array, void>;

export function isGzipBytes(bytes: Uint8Array): boolean {
  return bytes[0] === 0x1f && bytes[1] === 0x8b;
}

/** Unpacks what is packed, whatever the server says about it. */
export async function* sniffGzipStream(chunks: Chunks, layersLeft = MAX_LAYERS): Chunks {
  let head = new Uint8Array();
  // A chunk may be empty or hold a single byte, so one read isn't always enough for the signature.
  while (head.length < SIGNATURE_LENGTH) {
    const next = await chunks.next();
    if (next.done) break;
    head = new Uint8Array([...head, ...next.value]);
  }
  const whole = startingWith(head, chunks);
  // The count goes 2, 1, 0: two layers are unpacked, and a third would be passed on still packed.
  if (layersLeft > 0 && isGzipBytes(head)) yield* sniffGzipStream(gunzip(whole), layersLeft - 1);
  else yield* whole;
}

export async function gunzipBytes(bytes: Uint8Array): Promise<Uint8Array> {
  const parts: Uint8Array<ArrayBuffer>[] = [];
  for await (const part of sniffGzipStream(startingWith(bytes))) parts.push(new Uint8Array(part));
  return new Uint8Array(await new Blob(parts).arrayBuffer());
}

async function* startingWith(head: Uint8Array, rest?: Chunks): Chunks {
  if (head.length > 0) yield head;
  if (rest) yield* rest;
}

async function* gunzip(chunks: Chunks): Chunks {
  const packed = new ReadableStream<Uint8Array<ArrayBuffer>>({
    async pull(controller) {
      const next = await chunks.next();
      if (next.done) controller.close();
      else controller.enqueue(new Uint8Array(next.value));
    },
    async cancel() {
      // Ends the source generator when the reader stops early, so that its own clean-up runs.
      await chunks.return();
    },
  });
  yield* chunksOf(packed.pipeThrough(new DecompressionStream('gzip')));
}
