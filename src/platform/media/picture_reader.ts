/*
 * Cuts a byte stream into pictures: a head of fixed size, then four bytes for each pixel, until
 * the stream ends. Both buffers are lent to the stream and come back as new objects, so one `read`
 * must finish before the next begins.
 */
import { PICTURE_HEAD_BYTES, readPictureHead, type PictureHead } from '../host/picture_stream.ts';

export interface Picture extends PictureHead {
  /** Good until the next picture is read. */
  readonly pixels: ArrayBuffer;
}

/** Reads pictures into the same memory again and again. */
export class PictureReader {
  private readonly reader: ReadableStreamBYOBReader;
  private head = new ArrayBuffer(PICTURE_HEAD_BYTES);
  private pixels = new ArrayBuffer(0);

  constructor(stream: ReadableStream<Uint8Array>) {
    this.reader = stream.getReader({ mode: 'byob' });
  }

  /** None when the stream has ended. */
  async read(): Promise<Picture | undefined> {
    const head = await this.fill(this.head);
    if (!head) return undefined;
    this.head = head;
    const { width, height, opening, number } = readPictureHead(new DataView(head));
    const length = width * height * 4;
    // A 2 × 2 picture takes 16 bytes; only a change of length costs new memory.
    const memory = this.pixels.byteLength === length ? this.pixels : new ArrayBuffer(length);
    const pixels = await this.fill(memory);
    if (!pixels) return undefined;
    this.pixels = pixels;
    return { width, height, opening, number, pixels };
  }

  /**
   * A BYOB read detaches the buffer it is given, so the loop goes on with `value.buffer` and
   * callers must keep the result. An end halfway drops what has come.
   */
  private async fill(memory: ArrayBuffer): Promise<ArrayBuffer | undefined> {
    let filled = 0;
    let buffer = memory;
    while (filled < buffer.byteLength) {
      const free = new Uint8Array(buffer, filled, buffer.byteLength - filled);
      const { value, done } = await this.reader.read(free);
      if (done) return undefined;
      filled += value.byteLength;
      buffer = value.buffer;
    }
    return buffer;
  }
}
