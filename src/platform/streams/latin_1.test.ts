/*
 * Checks which reading wins for UTF-8, for Latin-1, also behind a UTF-8 mark, and for UTF-8 that
 * was cut short or already held a replacement sign.
 */
import { expect, test } from 'vitest';
import { decodeUnlabelled } from './latin_1.ts';

test.each([
  ['Téléfoot', Buffer.from('Téléfoot')],
  ['Téléfoot – 1', Buffer.from('T\xE9l\xE9foot \x96 1', 'latin1')],
  [
    '\uFEFFTélé'.slice(1),
    Buffer.concat([Buffer.from('\uFEFF'), Buffer.from('T\xE9l\xE9', 'latin1')]),
  ],
  ['Télé\uFFFD', Buffer.from('Téléé').subarray(0, -1)],
  ['T\uFFFDl\uFFFD', Buffer.concat([Buffer.from('T\uFFFDl'), Buffer.of(0xc3)])],
])('%s is read, whoever wrote it', (text, bytes) => {
  expect(decodeUnlabelled(bytes)).toBe(text);
});
