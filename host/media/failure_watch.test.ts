/*
 * Checks that a FailureWatch gives as reason only what was logged since the last opening began.
 */
import { expect, test, vi } from 'vitest';
import type { MediaNews } from '../../src/platform/host/media.ts';
import { FailureWatch } from './failure_watch.ts';

test('the reason of a failure is none of the opening before', () => {
  const tell = vi.fn<(news: MediaNews) => void>();
  const watch = new FailureWatch(tell);
  watch.heard({ prefix: 'ffmpeg', level: 'error', text: 'offset 0x12506a5: partial file' });
  watch.forget();
  watch.heard({ prefix: 'stream', level: 'error', text: 'Failed to open the film.' });
  watch.fail('OPEN_FAILED');
  // One line is there, so the failure is told at once, without the timer.
  watch.caughtUp();
  expect(tell).toHaveBeenCalledExactlyOnceWith({
    kind: 'failed',
    code: 'OPEN_FAILED',
    reason: 'Failed to open the film.',
  });
});
