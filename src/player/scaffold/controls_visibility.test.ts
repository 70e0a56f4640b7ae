/*
 * Checks how taps, pointer activity and pins change the visibility of the controls. The clock is a
 * plain variable read through a function, so assigning to it moves time without waiting; each test
 * starts at 0 with hidden controls.
 */
import { beforeEach, expect, test } from 'vitest';
import { ControlsVisibility } from './controls_visibility.ts';

let now: number;
let controls: ControlsVisibility;

beforeEach(() => {
  now = 0;
  controls = new ControlsVisibility(() => now);
});

test('a tap that comes with the pointer does not hide what the pointer showed', () => {
  controls.reveal('pointerActivity');
  // Still within the hold of 400 ms, so the toggle is ignored.
  now = 300;
  controls.toggle();
  expect(controls.state).toBe('visibleByPointerActivity');
  // Now the hold is over and the same tap hides.
  now = 500;
  controls.toggle();
  expect(controls.state).toBe('hidden');
});

test('two quick taps show and hide', () => {
  controls.toggle();
  expect(controls.state).toBe('visibleByExplicitTap');
  controls.toggle();
  expect(controls.state).toBe('hidden');
});

test('pinned controls heed nothing, and stay for a moment afterwards', () => {
  controls.pin();
  controls.hide();
  controls.toggle();
  controls.reveal('explicitTap');
  expect(controls.state).toBe('visiblePinnedByOverlay');
  controls.unpin();
  expect(controls.state).toBe('visibleByPointerActivity');
  // No time has passed since the unpin, which began a new hold.
  controls.toggle();
  expect(controls.isVisibleUnpinned).toBe(true);
});
