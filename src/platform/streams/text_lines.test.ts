/*
 * Feeds bytes in chosen pieces through the line reader and compares the collected lines, for every
 * kind of line end, for broken letters and for a line that never ends.
 */
import { expect, test } from 'vitest';
import { textLines } from './text_lines.ts';

async function linesOf(...chunks: Uint8Array[]): Promise<string[]> {
  async function* arriving(): AsyncGenerator<Uint8Array> {
    yield* chunks;
  }
  const lines: string[] = [];
  for await (const some of textLines(arriving())) lines.push(...some);
  return lines;
}

test('lines are the same wherever the network cuts them', async () => {
  const text = Buffer.from('\uFEFFté\r\nlé\rvi\n\r\nsi\xA0on');
  const expected = ['té', 'lé', 'vi', '', 'si\xA0on'];
  // Both bounds count, so one piece may be empty; other cuts fall inside the mark, inside a letter
  // and between the two halves of `\r\n`.
  for (let cut = 0; cut <= text.length; cut++) {
    expect(await linesOf(text.subarray(0, cut), text.subarray(cut))).toEqual(expected);
  }
  expect(await linesOf(...Array.from(text, (byte) => Uint8Array.of(byte)))).toEqual(expected);
});

test('letters that are no UTF-8 are replaced', async () => {
  expect(await linesOf(Buffer.from('t\xE9l\xE9\n\xC3', 'latin1'))).toEqual([
    't\uFFFDl\uFFFD',
    '\uFFFD',
  ]);
});

test('a line without end fails before it fills the memory', async () => {
  // Sixteen pieces just reach the limit of 16 MiB, and the seventeenth exceeds it.
  const lines = linesOf(...Array.from({ length: 17 }, () => Buffer.alloc(1024 * 1024, 'x')));
  await expect(lines).rejects.toMatchObject({ code: 'BODY_TOO_LARGE' });
});
