/*
 * Checks that languages are found by English, native and translated names, whatever the case,
 * accents or outer spaces, and how they are named.
 */
import { expect, test } from 'vitest';
import { findLanguages, namedLanguage } from './find_languages.ts';

test.each([
  ['ger', 'en', 'de'],
  ['Deutsch', 'en', 'de'],
  ['allemand', 'fr', 'de'],
  ['FRANCAIS', 'en', 'fr'],
  [' русск', 'fr', 'ru'],
  ['espanol', 'en', 'es'],
] as const)('%s is found in %s', (typed, locale, code) => {
  expect(findLanguages(typed, locale)[0]?.code).toBe(code);
});

test('a language is named for people, and by itself', () => {
  expect(findLanguages('klingon', 'en')).toEqual([]);
  expect(namedLanguage('de', 'fr')).toEqual({
    code: 'de',
    name: 'Allemand',
    nativeName: 'Deutsch',
  });
  // French in French is the same word twice, so the second is dropped.
  expect(namedLanguage('fr', 'fr').nativeName).toBeUndefined();
  // An unknown code serves as its own name, with a capital.
  expect(namedLanguage('xyz', 'en').name).toBe('Xyz');
});
