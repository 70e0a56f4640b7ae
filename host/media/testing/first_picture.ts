/*
 * Gathers the chunks of a response until one whole picture, head and pixels, has arrived, and
 * returns it; a stream that ends sooner is an error.
 */
import type { IncomingMessage } from 'node:http';
import {
  PICTURE_HEAD_BYTES,
  readPictureHead,
  type PictureHead,
} from '../../../src/platform/host/picture_stream.ts';

export interface Picture {
  readonly head: PictureHead;
  /** Four bytes each. */
  readonly pixels: Buffer;
}

/** Of a stream, which ends with it. */
export async function firstPicture(response: IncomingMessage): Promise<Picture> {
  let bytes = Buffer.alloc(0);
  for await (const chunk of response) {
    bytes = Buffer.concat([bytes, chunk as Buffer]);
    if (bytes.length < PICTURE_HEAD_BYTES) continue;
    const head = readPictureHead(new DataView(bytes.buffer, bytes.byteOffset));
    const pixels = bytes.subarray(PICTURE_HEAD_BYTES);
    // A picture of 2 by 3 needs 24 bytes behind its head; whatever came beyond them stays in the
    // pixels.
    if (pixels.length >= head.width * head.height * 4) return { head, pixels };
  }
  throw new Error('The stream ended without a picture');
}
