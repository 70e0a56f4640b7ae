import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { MediaHindrance } from '../../src/platform/host/media.ts';
import { RefusalWatch } from './refusal_watch.ts';

const REFUSAL = {
  prefix: 'ffmpeg',
  level: 'error',
  text: 'Seek failed (to 100, size -38)',
} as const;

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('a film that is only slow is not taken for refused, as the one before it was', () => {
  const tell = vi.fn<(hindrance: MediaHindrance) => void>();
  const watch = new RefusalWatch(tell);
  watch.wait('seeking', true);
  watch.reset();
  watch.heard(REFUSAL);
  watch.wait('seeking', true);
  vi.advanceTimersByTime(60_000);
  expect(tell).not.toHaveBeenCalled();
  watch.heard(REFUSAL);
  vi.advanceTimersByTime(10_000);
  expect(tell).toHaveBeenCalledExactlyOnceWith('SEEK_REFUSED');
});
