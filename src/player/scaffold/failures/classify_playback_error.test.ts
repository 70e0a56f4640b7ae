/*
 * Checks which kind of failure an error text is sorted into, whatever its case, and when such a
 * text names no reason beyond the failed opening.
 */
import { expect, test } from 'vitest';
import { classifyPlaybackError, isFailedToOpen } from './classify_playback_error.ts';

// The fourth row holds a 404 too, but "unsupported" stands in an earlier group and wins.
test.each([
  ['https: HTTP error 404 Not Found', 'gone'],
  ['http: HTTP Error 403 Forbidden', 'refused'],
  ['http: HTTP error 500', 'unreachable'],
  ['http: HTTP error 404: unsupported', 'unsupportedFormat'],
  ['Read error at 12000', 'interrupted'],
  ['Stream open timed out after 30s (no data from the origin)', 'unreachable'],
  ['Playback never started: the media opened but produced no frame in 45s', 'unknown'],
  ['  ', 'unknown'],
])('"%s" is %s', (text, kind) => {
  expect(classifyPlaybackError(text)).toBe(kind);
});

// The reason may stand before or after the phrase; either way it rules out asking.
test('only a failed opening without a reason asks for one', () => {
  expect(isFailedToOpen('Failed to open http://panel.test/1.mkv.')).toBe(true);
  expect(isFailedToOpen('Connection refused. Failed to open http://panel.test/1.mkv.')).toBe(false);
  expect(isFailedToOpen('Failed to recognize file format. Failed to open it.')).toBe(false);
  expect(isFailedToOpen('Something else')).toBe(false);
});
