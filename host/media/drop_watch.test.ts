/*
 * Plays made-up films to a DropWatch and checks when it gives up the filter. A fake clock, a drop
 * counter and the name of the current filter stand for the player; the watch reads and changes
 * them only through its two core calls. Each opening begins with the filter that the watch left
 * for it.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { DropWatch } from './drop_watch.ts';
import { DEINTERLACING } from './picture_filters.ts';

/** How long a second of the film takes, and how many of its 50 pictures are dropped. */
const SECONDS = {
  good: { ms: 1000, dropped: 5 },
  poor: { ms: 1500, dropped: 40 },
  'poor and paused': { ms: 600_000, dropped: 40 },
  'catching up': { ms: 600, dropped: 40 },
};

type Stretch = readonly [count: number, kind: keyof typeof SECONDS];

afterEach(() => vi.restoreAllMocks());

/** What is left of the filter after each opening, and what the next one begins with. */
async function filtersAfter(
  openings: readonly (readonly Stretch[])[],
  { isInterlaced = true, first = DEINTERLACING } = {},
): Promise<readonly string[]> {
  let now = 0;
  let dropped = 0;
  let filter = first;
  vi.spyOn(performance, 'now').mockImplementation(() => now);
  const watch = new DropWatch({
    getProperty: async (name) => {
      if (name === 'frame-drop-count') return `${dropped}`;
      // As in the player, pictures count as interlaced only once the filter is gone.
      return isInterlaced && filter === '' ? 'yes' : 'no';
    },
    command: async ([, , removed]: readonly string[]) => {
      if (filter === removed) filter = '';
    },
  });
  const left: string[] = [];
  for (const stretches of openings) {
    let position = 0;
    // The counter starts anew with each opening. The watch then sees a negative difference, which
    // ends its row of poor seconds: three channels with 9 poor seconds each never add up to 10.
    dropped = 0;
    for (const [count, kind] of stretches) {
      // Two pictures for each second; the watch skips the second one, as it is in the same second.
      for (const end = position + count; position < end; position += 0.5) {
        await watch.reach(position);
        now += SECONDS[kind].ms / 2;
        dropped += SECONDS[kind].dropped / 2;
      }
    }
    left.push(filter);
    filter = watch.filter;
  }
  return [...left, filter];
}

test('a device that is too slow for the filter of interlaced television does without from then on', async () => {
  // Seconds 1 to 10 are poor, so the filter is removed at 10. At 11 the pictures turn out to be
  // interlaced, and the next opening does without it, too.
  expect(await filtersAfter([[[13, 'poor']]])).toEqual(['', '']);
});

test.each<[string, readonly (readonly Stretch[])[]]>([
  [
    'is busy for a moment',
    [
      [
        [9, 'poor'],
        [1, 'good'],
        [9, 'poor'],
      ],
    ],
  ],
  [
    'is paused meanwhile',
    [
      [
        [4, 'poor'],
        [1, 'poor and paused'],
        [4, 'poor'],
        [9, 'good'],
      ],
    ],
  ],
  ['catches up after a gap', [[[20, 'catching up']]]],
  ['is slow when each channel begins', [[[9, 'poor']], [[9, 'poor']], [[9, 'poor']]]],
])('a device that %s keeps the filter', async (_what, openings) => {
  const filters = await filtersAfter(openings);
  expect(new Set(filters)).toEqual(new Set([DEINTERLACING]));
});

test('a channel that is too heavy without half pictures takes the filter from no other', async () => {
  const filters = await filtersAfter([[[60, 'poor']], [[9, 'good']]], { isInterlaced: false });
  // The first entry is left out: there the filter was removed as a trial, but without interlaced
  // pictures the next opening gets it back.
  expect(filters.slice(1)).toEqual([DEINTERLACING, DEINTERLACING]);
});

test('an HDR film that is too heavy keeps its own filter', async () => {
  const [left] = await filtersAfter([[[60, 'poor']]], { isInterlaced: false, first: 'tonemap' });
  expect(left).toBe('tonemap');
});
