/*
 * Switches the browser's emulated motion preference and checks that a mounted component follows.
 */
import { expect, it } from 'vitest';
import { sendToBrowser } from '../testing/send_to_browser.ts';
import { testRoot } from '../testing/test_root.ts';
import { useReducedMotion } from './reduced_motion.ts';

const { host, render } = testRoot();

it('follows what the system asks for', async () => {
  function Wish() {
    return useReducedMotion() ? 'still' : 'moving';
  }
  render(<Wish />);
  // Polls, because drawing and the media query's change event both come later than the call that
  // causes them.
  await expect.poll(() => host.textContent).toBe('moving');
  await emulate('reduce');
  await expect.poll(() => host.textContent).toBe('still');
  await emulate('');
  await expect.poll(() => host.textContent).toBe('moving');
});

/**
 * Goes through the browser, so the real matchMedia answers and fires its event.
 */
async function emulate(value: string): Promise<void> {
  const features = [{ name: 'prefers-reduced-motion', value }];
  await sendToBrowser('Emulation.setEmulatedMedia', { features });
}
