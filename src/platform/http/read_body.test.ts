/*
 * Feeds the body readers with small streams made from given chunks, and checks the decoded
 * results, the error codes and whether the source was cancelled.
 */
import { expect, test } from 'vitest';
import { dropBody, readBytes, readJson, readText } from './read_body.ts';

/**
 * `ended` turns true only when the reader cancels, not when the chunks run out and the stream
 * closes by itself.
 */
function answer(...chunks: Uint8Array[]): {
  body: ReadableStream<Uint8Array>;
  ended: () => boolean;
} {
  let isEnded = false;
  const body = new ReadableStream<Uint8Array>({
    pull(controller) {
      const chunk = chunks.shift();
      if (chunk) controller.enqueue(chunk);
      else controller.close();
    },
    cancel() {
      isEnded = true;
    },
  });
  return { body, ended: () => isEnded };
}

const bytes = (text: string): Uint8Array => new TextEncoder().encode(text);

test('a letter cut in two by the network stays whole', async () => {
  const whole = bytes('{"name":"télé"}');
  // Ten bytes come before the first é, which takes two, so a cut at 11 falls between its halves.
  // Each call makes new chunks, as a stream can be read once.
  const cut = (): Uint8Array[] => [whole.slice(0, 11), whole.slice(11)];
  expect(await readText(answer(...cut()))).toBe('{"name":"télé"}');
  expect(await readJson(answer(...cut()))).toEqual({ name: 'télé' });
  expect(await readBytes(answer(...cut()))).toEqual(whole);
});

/**
 * In UTF-8, 0xe9 and 0xc3 each begin a longer sequence: the first is broken by the letter l, the
 * second by the end.
 */
const latin1 = [Uint8Array.of(0x74, 0xe9), Uint8Array.of(0x6c, 0xc3)];

test('bytes that are no UTF-8 fail, or are replaced where the reader is lenient', async () => {
  await expect(readText(answer(...latin1))).rejects.toMatchObject({ code: 'BODY_NOT_UTF8' });
  expect(await readText(answer(...latin1), { lenient: true })).toBe('t\uFFFDl\uFFFD');
});

test('a body beyond the limit is cut off, one of exactly that size is not', async () => {
  // The second chunk brings the count to 4, over the limit of 3. The third keeps the stream from
  // closing by itself, so that the cancel can be seen.
  const large = answer(bytes('abc'), bytes('d'), bytes('e'));
  await expect(readText(large, { maxBytes: 3 })).rejects.toMatchObject({ code: 'BODY_TOO_LARGE' });
  expect(large.ended()).toBe(true);
  expect(await readText(answer(bytes('abc')), { maxBytes: 3 })).toBe('abc');
});

test('what is no JSON is not quoted', async () => {
  const error: unknown = await readJson(answer(bytes('secret'))).catch((reason: unknown) => reason);
  expect(error).toMatchObject({ code: 'BODY_NOT_JSON' });
  expect(String(error)).not.toContain('secret');
});

test('dropping a body ends it', async () => {
  const unwanted = answer(bytes('abc'));
  await dropBody(unwanted);
  expect(unwanted.ended()).toBe(true);
});
