/*
 * Checks how `stateFrom` works out the loaded part of a film, in milliseconds, from properties
 * given in seconds.
 */
import { expect, test } from 'vitest';
import { stateFrom } from './engine_properties.ts';

test.each([
  ['as far as the engine says', { seeking: false, 'demuxer-cache-time': 90 }, 90_000],
  [
    'to its end when the engine says no more',
    { seeking: false, 'demuxer-cache-time': null },
    600_000,
  ],
  ['no further than its place after a seek', { seeking: true, 'demuxer-cache-time': null }, 60_000],
])('a film is loaded %s', (_name, properties, buffered) => {
  // Each row shares a place at 60 s in a film of 600 s.
  const state = stateFrom({ 'time-pos': 60, duration: 600, ...properties }, { hasFailed: false });
  expect(state.buffered).toBe(buffered);
});
