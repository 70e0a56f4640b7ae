/*
 * Checks the progress line of indexing in both languages.
 */
import { expect, test } from 'vitest';
import { lookupOrvyL10n } from './orvy_l10n.ts';

test('the progress of indexing names the channels once there are some', () => {
  const [en, fr] = [lookupOrvyL10n('en').indexing, lookupOrvyL10n('fr').indexing];
  // Zero channels drop the whole first part, separator included.
  expect(en.indexingProgressText(0, 1500)).toBe('1,500 titles indexed…');
  expect(en.indexingProgressText(2, 1500)).toBe('2 channels · 1,500 titles indexed…');
  // French groups thousands with a narrow no-break space, written as an escape because it looks
  // like a plain one.
  expect(fr.indexingProgressText(2, 1500)).toBe('2 chaînes · 1\u202f500 titres indexés…');
});
