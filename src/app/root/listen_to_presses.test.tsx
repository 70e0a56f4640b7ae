/*
 * Checks that the listener hears presses before others can stop them, and nothing after it was
 * stopped.
 */
import { expect, test, vi } from 'vitest';
import { listenToPresses } from './listen_to_presses.ts';

test('each key and click is noticed, also one that nobody else gets', () => {
  const heard = vi.fn();
  const stop = listenToPresses(window, heard);
  // Added to the same window after the listener under test, so it runs second and its stop comes
  // too late.
  const keep = (event: Event) => event.stopImmediatePropagation();
  window.addEventListener('keydown', keep, { capture: true });
  document.body.dispatchEvent(new KeyboardEvent('keydown', { bubbles: true }));
  document.body.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }));
  expect(heard).toHaveBeenCalledTimes(2);
  stop();
  document.body.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }));
  expect(heard).toHaveBeenCalledTimes(2);
  window.removeEventListener('keydown', keep, { capture: true });
});
