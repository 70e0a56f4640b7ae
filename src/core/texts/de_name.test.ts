/*
 * Checks through the French table that "de" is shortened before a vowel, accented ones included.
 */
import { expect, test } from 'vitest';
import { lookupOrvyL10n } from './orvy_l10n.ts';

test.each([
  ['Paula', 'Code PIN de Paula'],
  ['Émile', 'Code PIN d’Émile'],
])('French tells whose PIN %s has', (name, text) => {
  expect(lookupOrvyL10n('fr').profiles.pinOf(name)).toBe(text);
});
