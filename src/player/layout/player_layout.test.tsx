/*
 * Checks in a browser window that the list docked beside a channel outlives an on-screen keyboard,
 * yet goes when the window really changes its shape. The situations follow each other on one
 * mounted layout, so each starts with the size and focus that the one before has left.
 */
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { viewSize } from '../../orvy_design/layout/view_size.ts';
import { onPage } from '../../orvy_design/testing/on_page.tsx';
import { resizeWindow } from '../../platform/testing/resize_window.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import { channelFor, PlayerStage } from '../testing/player_stage.ts';
import { PlayerLayout } from './player_layout.tsx';

const { host, render } = testRoot();

/**
 * Taken off the height: the phone's 320 by 568 becomes 320 by 268, wider than high, so its shape
 * alone would no longer dock the list.
 */
const KEYBOARD_HEIGHT = 300;

test.each([
  ['a small phone', 320, 568],
  ['a tablet held sideways', 1180, 720],
])('on %s the list beside a channel stays while its search has a keyboard', async (...screen) => {
  const [, width, height] = screen;
  const { player } = new PlayerStage(channelFor('a.ts'), {
    surface: 'mobile',
    viewSize,
    dockedLivePanelBuilder: () => <input aria-label="Search" />,
  });
  // Registered before the first resize, so the window gets its size back even when an expectation
  // fails.
  onTestFinished(async () => {
    player.dispose();
    await page.viewport(960, 540);
  });
  await resizeWindow(width, height);
  const draw = () =>
    render(onPage(<PlayerLayout player={player} inputs={player.inputs} />, { surface: 'mobile' }));
  draw();
  const field = host.querySelector('input')!;
  const isListShown = () => host.querySelector('input') !== null;

  field.focus();
  await resizeWindow(width, height - KEYBOARD_HEIGHT);
  expect(document.activeElement).toBe(field);
  // A channel was picked: the keyboard goes a moment later.
  field.blur();
  draw();
  expect(isListShown()).toBe(true);
  await resizeWindow(width, height);

  // "Back" closes the keyboard alone.
  field.focus();
  await resizeWindow(width, height - KEYBOARD_HEIGHT);
  await resizeWindow(width, height);
  expect(document.activeElement).toBe(field);
  // The old height becomes the width, as when a device is turned: 568 by 284 for the phone. A
  // focused field must not hold the list here.
  await resizeWindow(height, height / 2);
  expect(isListShown()).toBe(false);

  // Another app takes its share of the screen.
  await resizeWindow(width, height);
  expect(isListShown()).toBe(true);
  // The same loss of height as with the keyboard, but the newly drawn field has no focus.
  await resizeWindow(width, height - KEYBOARD_HEIGHT);
  expect(isListShown()).toBe(false);
});
