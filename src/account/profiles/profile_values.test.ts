/*
 * Checks by example how names turn into default pictures and hashes, and which texts the name and
 * PIN parsers accept or refuse.
 */
import { expect, test } from 'vitest';
import { fnv1a31 } from '../../core/letters/fnv1a31.ts';
import { defaultAvatarKeyForName } from './profile_avatars.ts';
import { ProfileName, ProfilePin } from './profile_values.ts';

test.each([
  ['a', 'ember_03'],
  [' abc ', 'mint_02'],
  ['Mia', 'signal_02'],
  ['  ', 'ember_01'],
])('"%s" gets the same picture everywhere', (name, avatarKey) => {
  expect(defaultAvatarKeyForName(name)).toBe(avatarKey);
});

test('the hash keeps its low bits, also of characters that take two units', () => {
  expect([fnv1a31('a'), fnv1a31('abc')]).toEqual([1_678_518_572, 440_920_331]);
  expect(fnv1a31('😀')).toBe(fnv1a31('\ud83d\ude00'));
});

// Outer spaces are cut off first, so a lone space counts as empty; 33 letters are one over the
// limit.
test.each([
  [' Mia ', 'Mia'],
  ['x'.repeat(33), undefined],
  ['A/B', undefined],
  [' ', undefined],
])('the name "%s" is taken as %s', (text, name) => {
  expect(ProfileName.tryParse(text)?.value).toBe(name);
});

// Unlike a name, a PIN isn't trimmed, so the leading space in " 1234" rules it out.
test.each(['123', ' 1234', '12a4', '12345'])('"%s" is no PIN', (text) => {
  expect(ProfilePin.tryParse(text)).toBeUndefined();
});
