import koffi from 'koffi';
import { PICTURE_HEAD_BYTES, writePictureHead } from '../../../src/platform/host/picture_stream.ts';
import type { Pointer } from '../libmpv.ts';

/** What the fast paths of libmpv ask of an address. */
const ALIGNMENT = 64;

/** Memory for one picture with its head in front. */
export class PicturePage {
  /** Head and pixels, as they are sent. */
  readonly bytes: Uint8Array;
  readonly pixels: Pointer;
  /** Of the film that it is drawn for. */
  opening = 0;

  constructor(
    readonly width: number,
    readonly height: number,
  ) {
    const length = PICTURE_HEAD_BYTES + width * height * 4;
    // A block of this size lies outside the heap of JavaScript, so it never moves.
    const block = new ArrayBuffer(length + ALIGNMENT);
    const start = koffi.address(block);
    const afterHead = Number((start + BigInt(PICTURE_HEAD_BYTES)) % BigInt(ALIGNMENT));
    const padding = (ALIGNMENT - afterHead) % ALIGNMENT;
    this.bytes = new Uint8Array(block, padding, length);
    this.pixels = start + BigInt(padding + PICTURE_HEAD_BYTES);
  }

  writeHead(number: number): void {
    const { buffer, byteOffset } = this.bytes;
    const head = new DataView(buffer, byteOffset, PICTURE_HEAD_BYTES);
    const { width, height, opening } = this;
    writePictureHead(head, { width, height, opening, number });
  }
}
