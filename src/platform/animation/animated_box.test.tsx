/*
 * Checks that motion values reach the element's style directly, while the component that made them
 * is drawn just once.
 */
import { motionValue } from 'motion';
import { expect, test, vi } from 'vitest';
import { testRoot } from '../testing/test_root.ts';
import { AnimatedBox } from './animated_box.tsx';

const { host, render } = testRoot();

test('a box follows its values without a redraw, and has no transform at rest', async () => {
  const opacity = motionValue(0);
  const x = motionValue('100%');
  const draw = vi.fn<() => void>();
  function Page() {
    draw();
    return <AnimatedBox data-testid="box" style={{ opacity, x, height: 10 }} />;
  }
  render(<Page />);
  await expect.poll(() => host.firstElementChild).not.toBeNull();

  const { style } = host.firstElementChild as HTMLElement;
  // The box is given "100% 0px"; the browser reports it without the zero.
  expect([style.opacity, style.translate, style.height]).toEqual(['0', '100%', '10px']);
  opacity.set(0.5);
  x.set('-30%');
  expect([style.opacity, style.translate]).toEqual(['0.5', '-30%']);
  x.set('0%');
  // A zero in percent counts as "0px", and with y at 0 too the transform is dropped.
  expect(style.translate).toBe('none');
  expect(draw).toHaveBeenCalledOnce();
});
