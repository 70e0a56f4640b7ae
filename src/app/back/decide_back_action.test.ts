/*
 * Checks `decideBackAction` row by row: popping wins even in fullscreen live, and the fullscreen
 * flag counts on `/live` alone.
 */
import { expect, test } from 'vitest';
import { decideBackAction } from './decide_back_action.ts';

test.each([
  ['/settings', { canPop: true }, 'pop'],
  ['/live', { canPop: true, isLiveFullscreen: true }, 'pop'],
  ['/live', { isLiveFullscreen: true }, 'exitLiveFullscreen'],
  ['/live', {}, 'goHome'],
  ['/search', { isLiveFullscreen: true }, 'goHome'],
  ['/home', {}, 'unhandled'],
  ['/player', {}, 'unhandled'],
])('back on %s with %o is %s', (path, situation, action) => {
  // Spread last, so a row states just what differs from the two false defaults.
  expect(decideBackAction({ path, canPop: false, isLiveFullscreen: false, ...situation })).toBe(
    action,
  );
});
