/*
 * Checks for single states of the player whether lacksData sees a wait for data. Each case changes
 * a few properties of a film that plays well, and a fake core answers with them.
 */
import { expect, test } from 'vitest';
import { lacksData } from './lacks_data.ts';

/**
 * 3.2 seconds ahead are just above the limit of 3, and 2.9 in a case below just under it.
 */
const PLAYING = {
  'idle-active': 'no',
  'demuxer-cache-idle': 'no',
  seeking: 'no',
  'paused-for-cache': 'no',
  'demuxer-cache-duration': '3.2',
};

test.each<[string, boolean, Readonly<Record<string, string>>]>([
  ['nothing open, or what failed', false, { 'idle-active': 'yes' }],
  ['what is being opened', true, { 'idle-active': 'no' }],
  ['what has no picture yet', true, { ...PLAYING, seeking: 'yes' }],
  ['what has little ahead', true, { ...PLAYING, 'demuxer-cache-duration': '2.9' }],
  ['what has enough ahead', false, PLAYING],
  ['a channel that gathers more before it begins', true, { ...PLAYING, 'paused-for-cache': 'yes' }],
  [
    'the end of a film that is loaded',
    false,
    { ...PLAYING, 'demuxer-cache-idle': 'yes', 'demuxer-cache-duration': '0.4' },
  ],
])('%s lacks data: %s', async (_, lacks, properties) => {
  // What a case leaves out has no value, as "seeking" while a film is being opened.
  const core = { getProperty: async (name: string) => properties[name] };
  expect(await lacksData(core)).toBe(lacks);
});
