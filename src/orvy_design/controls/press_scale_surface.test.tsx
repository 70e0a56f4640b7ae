/*
 * Runs the press surface in a real browser with mouse, keyboard and touch input. The tests check
 * that only keyboard focus is drawn, that a right click counts as a long press, and that lifting
 * the finger after a long press does not click whatever has appeared beneath it.
 */
import { expect, it, onTestFinished, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { sendToBrowser } from '../../platform/testing/send_to_browser.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import { PressScaleSurface } from './press_scale_surface.tsx';

const { host, render } = testRoot();

it('draws the focus that the keyboard brings, and takes Enter once', async () => {
  const onTap = vi.fn<() => void>();
  render(
    <PressScaleSurface isFocusable label="Card" onTap={onTap}>
      {(isFocused) => <span>{isFocused ? 'focused' : 'resting'}</span>}
    </PressScaleSurface>,
  );
  await userEvent.click(page.getByRole('button', { name: 'Card' }));
  // The mouse click has focused the surface, but :focus-visible doesn't match for it, so the
  // content stays at rest.
  expect(host.textContent).toBe('resting');
  // With the focus still on the surface, Tab would move away from it instead of into it.
  (document.activeElement as HTMLElement).blur();
  await userEvent.keyboard('{Tab}{Enter}');
  expect(host.textContent).toBe('focused');
  // One tap from the mouse and one from Enter; a third would mean that Enter counted twice.
  expect(onTap).toHaveBeenCalledTimes(2);
});

it('takes a right click for a long press', async () => {
  const onTap = vi.fn<() => void>();
  const onLongPress = vi.fn<() => void>();
  render(
    <PressScaleSurface isFocusable label="Card" onTap={onTap} onLongPress={onLongPress}>
      Card
    </PressScaleSurface>,
  );
  await userEvent.click(page.getByRole('button', { name: 'Card' }), { button: 'right' });
  expect(onLongPress).toHaveBeenCalledOnce();
  expect(onTap).not.toHaveBeenCalled();
});

it('does not click what a long press has put under the finger', async () => {
  const onCovered = vi.fn<() => void>();
  const cover = document.createElement('button');
  cover.style.cssText = 'position: fixed; inset: 0';
  cover.addEventListener('click', onCovered);
  onTestFinished(() => cover.remove());
  // The long press itself puts the cover over the whole window, and so under the finger that is
  // still down.
  const onLongPress = vi.fn(() => document.body.append(cover));
  render(
    <PressScaleSurface isFocusable label="Card" onTap={() => {}} onLongPress={onLongPress}>
      Card
    </PressScaleSurface>,
  );
  const { x, y } = host.querySelector('[role=button]')!.getBoundingClientRect();
  const touch = (type: string, touchPoints: readonly object[]) =>
    sendToBrowser('Input.dispatchTouchEvent', { type, touchPoints });
  // Touch points are given for the outer page, while the rectangle is measured inside the test's
  // frame. With a frame at x 100 and a button at x 8, the touch lands at 113, 5 pixels inside the
  // edge.
  const frame = window.frameElement?.getBoundingClientRect() ?? { x: 0, y: 0 };
  await touch('touchStart', [{ x: frame.x + x + 5, y: frame.y + y + 5 }]);
  // As on a phone.
  const menu = new PointerEvent('contextmenu', { bubbles: true, pointerType: 'touch' });
  host.querySelector('[role=button]')!.dispatchEvent(menu);
  await expect.poll(() => cover.isConnected).toBe(true);
  await touch('touchEnd', []);
  // A deliberate click must still get through. Since the count is exactly one, the lifted finger
  // added none.
  await userEvent.click(cover);
  expect(onCovered).toHaveBeenCalledOnce();
  expect(onLongPress).toHaveBeenCalledOnce();
});
