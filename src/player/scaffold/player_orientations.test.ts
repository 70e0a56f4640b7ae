/*
 * Checks that a screen 599 wide gets both landscape orientations, and one of 1200 by 600 none.
 */
import { expect, test } from 'vitest';
import { playerOrientationsFor } from './player_orientations.ts';

test.each([
  [{ width: 599, height: 1200 }, ['landscapeLeft', 'landscapeRight']],
  [{ width: 1200, height: 600 }, undefined],
])('a screen of %j is held as %j', (size, orientations) => {
  expect(playerOrientationsFor(size)).toEqual(orientations);
});
