/*
 * Checks the keyboard height hook in a real browser window, by resizing it with and without a
 * focused field. `Height` prints what the hook returns and `shown` reads that number back. Before
 * each test the window is set to 390 × 800 and a fresh tree is rendered, so 800 is the full height
 * to measure against.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { resizeWindow } from '../../platform/testing/resize_window.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import { useKeyboardHeight } from './use_keyboard_height.ts';

const { host, render } = testRoot();

function Height() {
  return <output>{useKeyboardHeight()}</output>;
}

const shown = () => Number(host.querySelector('output')?.textContent);
const focusField = () => host.querySelector('input')?.focus();

beforeEach(async () => {
  await resizeWindow(390, 800);
  render(
    <>
      <Height />
      <input />
    </>,
  );
});
afterEach(() => page.viewport(960, 540));

it('tells a keyboard that makes the window smaller from a window that is made smaller', async () => {
  // Without a focused field a lower window counts as the new full size, so nothing is covered at
  // 700 nor back at 800.
  await resizeWindow(390, 700);
  await resizeWindow(390, 800);
  expect(shown()).toBe(0);
  focusField();
  // Now the field has the focus and the width is still 390, so the full height stays 800 and 800 −
  // 480 = 320 is covered.
  await page.viewport(390, 480);
  await expect.poll(shown).toBe(320);
  await page.viewport(390, 800);
  await expect.poll(shown).toBe(0);
  // The field is still focused, but the new width tells that the window was turned: 390 becomes
  // the full height and nothing is covered.
  await page.viewport(800, 390);
  expect(shown()).toBe(0);
});

it('sees a keyboard that lies over the page', async () => {
  focusField();
  const height = Object.getOwnPropertyDescriptor(VisualViewport.prototype, 'height')!;
  // An own property hides the getter of the prototype, while `innerHeight` stays 800: 800 − 500 =
  // 300 is covered.
  Object.defineProperty(visualViewport, 'height', { configurable: true, get: () => 500 });
  visualViewport?.dispatchEvent(new Event('resize'));
  await expect.poll(shown).toBe(300);
  // Has the object report its real height again, for whatever runs after this test in the same
  // window.
  Object.defineProperty(visualViewport, 'height', height);
});
