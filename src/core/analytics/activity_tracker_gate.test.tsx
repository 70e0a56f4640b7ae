/*
 * Renders the gate around a button, sends DOM events and visibility changes, and watches through
 * spies what reaches the tracker. It follows one mount from the first effect to the cleanup.
 */
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { ActivityTracker } from './activity_tracker.ts';
import { ActivityTrackerGate } from './activity_tracker_gate.tsx';

test('every key and pointer counts while the app is seen, also those that a view keeps to itself', async () => {
  const tracker = new ActivityTracker({
    analytics: { heartbeat: () => {} },
    isPlaybackTracked: () => false,
    clock: () => new Date(),
  });
  const marked = vi.spyOn(tracker, 'markInteraction');
  const setActive = vi.spyOn(tracker, 'setActive');
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  root.render(
    <ActivityTrackerGate tracker={tracker}>
      <button onKeyDown={(event) => event.stopPropagation()}>Play</button>
    </ActivityTrackerGate>,
  );
  // The effect runs some time after render returns. Its call of setActive comes after the
  // listeners are attached, so once it is seen, events can be sent.
  await expect.poll(() => setActive.mock.lastCall).toEqual([true]);

  const button = document.querySelector('button')!;
  const key = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true });
  // True means that nobody cancelled the key: the gate listens without taking it away from the
  // button.
  expect(button.dispatchEvent(key)).toBe(true);
  for (const name of ['pointerdown', 'pointermove', 'wheel']) {
    button.dispatchEvent(new Event(name, { bubbles: true }));
  }
  // One key and three pointer or wheel events, though the button stops the key from bubbling.
  expect(marked).toHaveBeenCalledTimes(4);

  const visibility = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden');
  document.dispatchEvent(new Event('visibilitychange'));
  expect(setActive).toHaveBeenLastCalledWith(false);
  visibility.mockRestore();
  document.dispatchEvent(new Event('visibilitychange'));
  expect(setActive).toHaveBeenLastCalledWith(true);

  root.unmount();
  await expect.poll(() => setActive.mock.lastCall).toEqual([false]);
  button.dispatchEvent(key);
  // The button has left the document by now, so an event on the window itself shows that the
  // listeners are gone.
  window.dispatchEvent(new Event('pointermove'));
  expect(marked).toHaveBeenCalledTimes(4);
});
