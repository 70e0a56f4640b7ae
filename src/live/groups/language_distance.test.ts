/*
 * Checks the distances that `languageDistance` gives to group names: 0 at home, 0.5 in another
 * home of the language, 1 in other countries that speak it, 2 where several languages are spoken,
 * and Infinity where the name tells nothing of it. The first table gives no region, so British and
 * American names are equally at home in English.
 */
import { expect, test } from 'vitest';
import { languageDistance } from './language_distance.ts';

test.each([
  ['fr', '┃FR┃ SPORT', 'Chaînes françaises', '┃CA┃ CANADA FRANÇAIS', '┃BE┃ BELGIQUE VLAAMS'],
  ['de', 'Deutschland', 'AT ▸ SPORT', 'CH ▸ SUISSE', 'FR ▸ FRANCE SPORT'],
  ['en', 'USA Locals', 'Australia', '[AF] AFRICA 24/7', 'Albania'],
  ['en', 'United Kingdom', 'AU', 'CA', 'AL'],
  ['en', 'UK| GENERAL', 'English', 'US| LATINO', 'CONTACT US'],
  ['en', 'NEWS (US)', 'AU| NEWS', 'USA SPANISH', 'Follow us on Telegram'],
  ['fr', 'FRANCE INFO', 'French', 'FR| ARABE', 'ARABE'],
  ['es', 'ES| ESPAÑA CINE', 'LAT| LATIN AMERICA', 'LA| CINE', 'PT| PORTUGAL CINE'],
  ['no', 'NO', 'Norsk', 'NORDIC', 'SE| SVERIGE ALLMÄNT'],
  ['uk', 'UA| НОВИНИ', 'Ukrainian', undefined, 'UK| NEWS'],
  // No table of ours knows this country.
  ['sl', 'Slovenia', 'Slovenian', undefined, 'Slovakia'],
  // Words of topics don't tell whether the others are in another language.
  ['de', 'DE | Filme', 'Sport DE', undefined, 'Kinder'],
])(
  'to %j "%s" is nearer than "%s", farther is "%s", and "%s" tells nothing of it',
  (language, home, other, shared, foreign) => {
    // A row without an example for distance 2 has undefined there, which passes through here and
    // through `shared && 2` below.
    const distances = [home, other, shared, foreign].map(
      (name) => name && languageDistance(name, language),
    );
    expect(distances).toEqual([0, 1, shared && 2, Infinity]);
  },
);

test.each([
  ['en', 'GB', ['UK| GENERAL', 'US| GENERAL', 'AU| GENERAL']],
  ['pt', 'PT', ['PT| GERAL', 'BR| GERAL']],
  ['pt', 'BR', ['BRASIL', 'PORTUGAL']],
])('of the homes of %s that in %s comes first', (language, region, groups) => {
  const distances = groups.map((name) => languageDistance(name, language, region));
  // Rows with two groups name two homes. The third group of the English row, "AU", speaks the
  // language but is no home, hence 1.
  expect(distances).toEqual([0, 0.5, 1].slice(0, groups.length));
});

// The tag or country makes each a home, and the word itself must then count for both languages, or
// the result would be 2.
test('Slovenians and Slovaks are both at home where it is called "SLOVENSKE"', () => {
  expect(languageDistance('SI| SLOVENSKE', 'sl')).toBe(0);
  expect(languageDistance('SK| SLOVENSKE', 'sk')).toBe(0);
});
