/*
 * Tries the queue behind `afterNextFrame` and its React hook in a real page: order and removal, a
 * hidden window, and views that unmount. Where frames must not come, `requestAnimationFrame` is
 * replaced by one that calls nothing back, so hiding the window is what sets the work off.
 */
import { StrictMode, useEffect } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, expect, it, vi } from 'vitest';
import { afterNextFrame } from './after_next_frame.ts';
import { useAfterNextFrame } from './use_after_next_frame.ts';

afterEach(() => vi.restoreAllMocks());

it('runs the work in order after the frame, but not what was removed', async () => {
  const seen: string[] = [];
  afterNextFrame(() => {
    seen.push('first');
    // Removes work of the batch that is already running, which the loop then skips.
    removeLast();
    afterNextFrame(() => seen.push('next frame'));
  });
  const remove = afterNextFrame(() => seen.push('removed'));
  afterNextFrame(() => seen.push('second'));
  const removeLast = afterNextFrame(() => seen.push('removed by the first'));
  remove();
  // Asked for last but seen first: the work waits for one more turn after its frame's callbacks.
  requestAnimationFrame(() => seen.push('frame'));
  await expect.poll(() => seen.at(-1)).toBe('next frame');
  expect(seen).toEqual(['frame', 'first', 'second', 'next frame']);
});

it('needs no frame while the window is hidden, also when it gets hidden meanwhile', async () => {
  vi.spyOn(window, 'requestAnimationFrame').mockReturnValue(1);
  const seen: string[] = [];
  afterNextFrame(() => seen.push('asked before'));
  hideWindow();
  afterNextFrame(() => seen.push('asked while hidden'));
  await expect.poll(() => seen).toEqual(['asked before', 'asked while hidden']);
});

it('drops the work of a view that is gone', async () => {
  const seen: string[] = [];
  function Worker({ name }: { name: string }) {
    const later = useAfterNextFrame();
    useEffect(() => {
      later(() => seen.push(name));
    }, [later, name]);
    return name;
  }
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  const show = (name: string) =>
    root.render(
      <StrictMode>
        <Worker key={name} name={name} />
      </StrictMode>,
    );
  show('staying');
  // Strict mode mounts effects twice in development; the cleanup in between drops the first
  // request, so the name comes once.
  await expect.poll(() => seen).toEqual(['staying']);

  const frames = vi.spyOn(window, 'requestAnimationFrame').mockReturnValue(1);
  show('leaving');
  await expect.poll(() => frames.mock.calls.length).toBeGreaterThan(0);
  // Waits in the same queue as the view's work and must outlast its removal.
  afterNextFrame(() => seen.push('somebody else'));
  root.unmount();
  hideWindow();
  // Needs no polling, as hiding runs the queue at once.
  expect(seen).toEqual(['staying', 'somebody else']);
});

function hideWindow(): void {
  vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden');
  document.dispatchEvent(new Event('visibilitychange'));
}
