/*
 * Checks the typing helpers at their edges: repeated spaces, an emoji joined from several code
 * points, and an empty text.
 */
import { expect, test } from 'vitest';
import { appendSpace, deleteLast } from './typed_text.ts';

test('a text never begins with a space, nor holds two in a row', () => {
  expect(appendSpace('')).toBe('');
  expect(appendSpace(appendSpace('a'))).toBe('a ');
});

test.each([
  ['ab', 'a'],
  ['a👩‍👩‍👧', 'a'],
  ['é', ''],
  ['', ''],
])('of "%s" deleting leaves "%s"', (text, left) => {
  expect(deleteLast(text)).toBe(left);
});
