/*
 * Checks which channels of a short list a typed text keeps, and which of them comes first. The
 * channels are built from bare names, and the results are compared by name.
 */
import { expect, test } from 'vitest';
import { createChannelFilter } from './filter_channels.ts';
import { channelOf } from './testing/channels.ts';

const names = [
  'DE| PROSIEBEN HD',
  'DE| PROSIEBEN FHD',
  'DE| RTL 2 HD',
  'DE| SAT.1 GOLD',
  'FR| FRANCE 24',
  'FR| CANAL+ CINÉMA(S)',
  'ES| M+ LALIGA',
  'UK| MTV HITS',
  'UK 24/7: FRIENDS',
];

// "Pro7 HD" drops the FHD channel because a version must be a whole word of the name, while
// "ieben" may lie inside one.
test.each([
  ['pro 7', ['DE| PROSIEBEN HD', 'DE| PROSIEBEN FHD']],
  ['Pro7 HD', ['DE| PROSIEBEN HD']],
  ['rtl2', ['DE| RTL 2 HD']],
  ['sat 1', ['DE| SAT.1 GOLD']],
  ['gold sat', ['DE| SAT.1 GOLD']],
  ['ieben', ['DE| PROSIEBEN HD', 'DE| PROSIEBEN FHD']],
  ['fhd', ['DE| PROSIEBEN FHD']],
  ['m+', ['ES| M+ LALIGA']],
  ['canal + cinema', ['FR| CANAL+ CINÉMA(S)']],
  ['fr:', []],
  ['fr|', ['FR| FRANCE 24', 'FR| CANAL+ CINÉMA(S)']],
  ['24/7', ['UK 24/7: FRIENDS']],
  [' ', names],
])('of a list, "%s" keeps %j', (text, kept) => {
  const filter = createChannelFilter(names.map((name) => channelOf(name)));
  expect(filter(text).map(({ name }) => name)).toEqual(kept);
});

test.each([
  ['s sport', ['TR| S SPORT 2', 'TR| SKY SPORT', 'TR| SARAN SPORT']],
  ['star plus', ['IN| STAR PLUS', 'IN| STAR SPORTS PLUS']],
  ['sport 1', ['DE| SPORT 1 HD', 'DE| SPORT 12', 'DE| SPORT1 FHD']],
])('names that have the text "%s" come before others', (text, found) => {
  // The expected first goes in last: the sort is stable, so only a better place can bring it
  // forward.
  const filter = createChannelFilter(found.toReversed().map((name) => channelOf(name)));
  expect(filter(text).map(({ name }) => name)[0]).toBe(found[0]);
  expect(filter(text)).toHaveLength(found.length);
});
