/*
 * Checks the answers of LackWatch, first for single states of the player, then over ten simulated
 * minutes. In the simulation a fake clock moves on with each look, and what the player has ahead
 * may depend on the answer before, as it does when others get the line or have to leave it.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { LackWatch } from './lack_watch.ts';

const LOOK_EVERY_MS = 250;
const PLAYING = {
  'idle-active': 'no',
  'demuxer-cache-idle': 'no',
  seeking: 'no',
  'paused-for-cache': 'no',
  'demuxer-cache-duration': '3.2',
  'cache-pause-initial': 'no',
};

afterEach(() => vi.restoreAllMocks());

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
  // Names that a case leaves out give undefined, like properties without a value.
  const core = { getProperty: async (name: string) => properties[name] };
  expect(await new LackWatch(core).lacksData()).toBe(lacks);
});

/** For how many seconds of ten minutes it lacks data, with what it has ahead after each answer. */
async function lackingSeconds(
  isChannel: boolean,
  aheadAt: (second: number, lacks: boolean) => number,
): Promise<number> {
  let now = 0;
  let lacks = true;
  let looks = 0;
  vi.spyOn(performance, 'now').mockImplementation(() => now);
  const properties: Record<string, string> = {
    ...PLAYING,
    'cache-pause-initial': isChannel ? 'yes' : 'no',
  };
  const watch = new LackWatch({ getProperty: async (name) => properties[name] });
  // 2400 looks, each of which counts for a quarter of a second.
  for (; now < 600_000; now += LOOK_EVERY_MS) {
    properties['demuxer-cache-duration'] = `${aheadAt(now / 1000, lacks)}`;
    lacks = await watch.lacksData();
    looks += Number(lacks);
  }
  return (looks * LOOK_EVERY_MS) / 1000;
}

test('a channel that is sent only as fast as it plays soon lacks nothing any more, but a film does', async () => {
  const unevenly = (second: number): number => 1.5 + 0.2 * Math.sin(second * 7);
  // Between 1.3 and 1.7 seconds are ahead. After 15 seconds alone the limit is at most 1.7 - 0.5 =
  // 1.2, so the channel lacks nothing from then on.
  expect(await lackingSeconds(true, unevenly)).toBeLessThan(20);
  expect(await lackingSeconds(false, unevenly)).toBe(600);
});

test('a channel that slowly runs dry lacks data all the time', async () => {
  // After 15 seconds 2.3 are ahead, less than 2.9 - 0.5 = 2.4, so a new time alone begins, twice
  // as long. Later less than the least second is left.
  expect(await lackingSeconds(true, (second) => Math.max(0, 2.9 - second / 25))).toBe(600);
});

test('a channel that loses more whenever others take the line is left alone ever longer', async () => {
  let ahead = 2;
  const lacking = await lackingSeconds(true, (_second, lacks) => {
    // Gains while it has the line and loses while it shares it.
    ahead = lacks ? Math.min(2, ahead + 0.1) : ahead - 0.1;
    return ahead;
  });
  // The times alone last 15, 30, 60, 120 and 240 seconds, and the next outlasts the test. After
  // each of the five it takes about a second and a half at most until 0.5 seconds are lost.
  expect(lacking).toBeGreaterThan(590);
});
