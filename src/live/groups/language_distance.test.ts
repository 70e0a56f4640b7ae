import { expect, test } from 'vitest';
import { languageDistance } from './language_distance.ts';

test.each([
  ['fr', '┃FR┃ FRANCE GÉNÉRALISTES', '┃CA┃ CANADA FRANÇAIS', '┃BE┃ BELGIQUE VLAAMS'],
  ['de', 'DE ▸ DEUTSCHLAND SPORT', 'CH ▸ SUISSE', 'FR ▸ FRANCE SPORT'],
  ['en', '[UK] UK NEWS', '[AF] AFRICA 24/7', '[ES] ESPAÑA NOTICIAS'],
  ['no', 'NO| NORGE ALLE', 'NORDIC', 'SE| SVERIGE ALLMÄNT'],
])('to %j "%s" is nearer than "%s", and "%s" tells nothing of it', (language, ...groups) => {
  expect(groups.map((name) => languageDistance(name, language))).toEqual([0, 1, Infinity]);
});
