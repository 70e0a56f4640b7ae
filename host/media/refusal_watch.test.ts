/*
 * Checks when a refused seek is told, and as what, on a faked clock. A refusal counts only
 * together with a film that waits for its place, whichever of the two is heard first.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { MediaHindrance } from '../../src/platform/host/media.ts';
import { RefusalWatch } from './refusal_watch.ts';

const REFUSAL = {
  prefix: 'ffmpeg',
  level: 'error',
  text: 'Seek failed (to 100, size -38)',
} as const;

const tell = vi.fn<(hindrance: MediaHindrance) => void>();
let watch: RefusalWatch;

beforeEach(() => {
  vi.useFakeTimers();
  tell.mockClear();
  watch = new RefusalWatch(tell);
});
afterEach(() => void vi.useRealTimers());

test('a film that is only slow is not taken for refused, as the one before it was', () => {
  watch.wait('seeking', true);
  watch.reset();
  watch.heard(REFUSAL);
  // The refusal heard before this belongs to the film before, so even a minute of waiting tells
  // nothing. The next one comes while the film still waits, and is told within ten seconds.
  watch.begin();
  watch.wait('seeking', true);
  vi.advanceTimersByTime(60_000);
  watch.landedElsewhere();
  expect(tell).not.toHaveBeenCalled();
  watch.heard(REFUSAL);
  vi.advanceTimersByTime(10_000);
  expect(tell).toHaveBeenCalledExactlyOnceWith('SEEK_REFUSED');
});

test.each([
  ['waits for its place', 10_000, 'SEEK_REFUSED'],
  ['shows its end instead', 9000, 'PLACE_MISSED'],
])(
  'a film whose place was refused before it was heard to wait, and that %s, is told',
  (_what, delayMs, hindrance) => {
    watch.heard(REFUSAL);
    watch.wait('paused-for-cache', false);
    watch.wait('seeking', true);
    vi.advanceTimersByTime(delayMs);
    watch.landedElsewhere();
    // Just the first call is compared, since the landing follows in both cases.
    expect(tell.mock.calls[0]).toEqual([hindrance]);
  },
);

test('a refusal that no film waited for is forgotten', () => {
  watch.heard(REFUSAL);
  vi.advanceTimersByTime(10_000);
  watch.wait('paused-for-cache', true);
  vi.advanceTimersByTime(60_000);
  watch.landedElsewhere();
  expect(tell).not.toHaveBeenCalled();
});
