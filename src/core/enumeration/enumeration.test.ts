/*
 * Checks both ways to define an enumeration: a list, where each value is its own text, and a
 * record, where the text may differ.
 */
import { expect, test } from 'vitest';
import { enumeration } from './enumeration.ts';

const Surface = enumeration('Surface', ['mobile', 'desktop', 'tv']);
const Failure = enumeration('Failure', { unsupportedFormat: 'unsupported', unknown: 'unknown' });

test('a stored text is read back exactly, anything else gives the fallback', () => {
  expect(Surface.fromText('tv', 'mobile')).toBe('tv');
  expect(Surface.fromText('TV', 'mobile')).toBe('mobile');
  expect(Surface.fromText(undefined)).toBeUndefined();
  // The lookup goes by the text, not by the name: `unsupported` finds `unsupportedFormat`, whereas
  // the name itself finds nothing.
  expect(Failure.fromText('unsupported', 'unknown')).toBe('unsupportedFormat');
  expect(Failure.fromText('unsupportedFormat', 'unknown')).toBe('unknown');
});

test('values keep their order, their wire text and their printed name', () => {
  expect(Surface.values).toEqual(['mobile', 'desktop', 'tv']);
  expect(Surface.print('tv')).toBe('Surface.tv');
  expect(Failure.textOf('unsupportedFormat')).toBe('unsupported');
});
