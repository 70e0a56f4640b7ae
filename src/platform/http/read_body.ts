import type { HttpResponse } from '../host/http.ts';
import { chunksOf } from '../streams/chunks_of.ts';

type Body = Pick<HttpResponse, 'body'>;

/** Some answers have no end, or are packed a thousand times smaller than they are. */
const MAX_BODY_BYTES = 64 * 1024 * 1024;

export interface BodyOptions {
  /** Counted as the body arrives, after gzip was unpacked; 64 MiB, when absent. */
  readonly maxBytes?: number;
}

export interface TextOptions extends BodyOptions {
  /** Bytes that are no UTF-8 become U+FFFD instead of an error. */
  readonly lenient?: boolean;
}

export type BodyErrorCode = 'BODY_TOO_LARGE' | 'BODY_NOT_UTF8' | 'BODY_NOT_JSON';

/** An answer arrived, but not one that its reader can take. It never quotes the answer. */
export class BodyError extends Error {
  override readonly name = 'BodyError';

  constructor(
    readonly code: BodyErrorCode,
    message: string,
  ) {
    super(message);
  }
}

export async function readText(response: Body, options: TextOptions = {}): Promise<string> {
  const bytes = await readBytes(response, options);
  try {
    return new TextDecoder('utf-8', { fatal: !options.lenient }).decode(bytes);
  } catch {
    throw new BodyError('BODY_NOT_UTF8', 'The answer is not UTF-8 text.');
  }
}

export async function readJson(response: Body, options?: TextOptions): Promise<unknown> {
  return parseBody(await readText(response, options));
}

/** The JSON in a text that was a body. */
export function parseBody(text: string): unknown {
  try {
    return JSON.parse(text) as unknown;
  } catch {
    throw new BodyError('BODY_NOT_JSON', 'The answer is not JSON.');
  }
}

export async function readBytes(
  { body }: Body,
  { maxBytes = MAX_BODY_BYTES }: BodyOptions = {},
): Promise<Uint8Array> {
  const chunks: Uint8Array[] = [];
  let length = 0;
  for await (const chunk of withinBytes(maxBytes, chunksOf(body))) {
    chunks.push(chunk);
    length += chunk.length;
  }
  const bytes = new Uint8Array(length);
  let at = 0;
  for (const chunk of chunks) {
    bytes.set(chunk, at);
    at += chunk.length;
  }
  return bytes;
}

/** The same chunks, until there are more of them than anybody wants. */
export async function* withinBytes(
  maxBytes: number,
  chunks: AsyncIterable<Uint8Array>,
): AsyncGenerator<Uint8Array, void> {
  let length = 0;
  for await (const chunk of chunks) {
    length += chunk.length;
    if (length > maxBytes) {
      throw new BodyError('BODY_TOO_LARGE', `The answer is larger than ${maxBytes} bytes.`);
    }
    yield chunk;
  }
}

/** Ends an answer whose body nobody wants, and with it the connection. */
export async function dropBody({ body }: Body): Promise<void> {
  // One that broke already needs no ending.
  await body.cancel().catch(() => {});
}
