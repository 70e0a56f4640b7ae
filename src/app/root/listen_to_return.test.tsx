/*
 * Plays hiding, showing and focusing the window by faking its visibility, and counts the calls.
 */
import { expect, test, vi } from 'vitest';
import { listenToReturn } from './listen_to_return.ts';

test('whoever comes back is noticed, from a hidden window and from one beside it', () => {
  const visibility = vi.spyOn(document, 'visibilityState', 'get');
  const heard = vi.fn();
  const stop = listenToReturn(window, heard);
  // Answers the total of calls so far, not those of this event, hence 0, 1, 2, and still 2 after
  // the stop.
  const happens = (target: EventTarget, event: string, state: DocumentVisibilityState) => {
    visibility.mockReturnValue(state);
    target.dispatchEvent(new Event(event));
    return heard.mock.calls.length;
  };
  expect(happens(document, 'visibilitychange', 'hidden')).toBe(0);
  expect(happens(document, 'visibilitychange', 'visible')).toBe(1);
  expect(happens(window, 'focus', 'visible')).toBe(2);
  stop();
  expect(happens(window, 'focus', 'visible')).toBe(2);
  visibility.mockRestore();
});
