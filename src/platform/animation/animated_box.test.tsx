import { motionValue } from 'motion';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { AnimatedBox } from './animated_box.tsx';

test('a box follows its values without a redraw, and has no transform at rest', async () => {
  const root = document.body.appendChild(document.createElement('div'));
  const opacity = motionValue(0);
  const x = motionValue('100%');
  const draw = vi.fn<() => void>();
  function Page() {
    draw();
    return <AnimatedBox data-testid="box" style={{ opacity, x, height: 10 }} />;
  }
  const react = createRoot(root);
  react.render(<Page />);
  await expect.poll(() => root.firstElementChild).not.toBeNull();

  const { style } = root.firstElementChild as HTMLElement;
  expect([style.opacity, style.translate, style.height]).toEqual(['0', '100%', '10px']);
  opacity.set(0.5);
  x.set('-30%');
  expect([style.opacity, style.translate]).toEqual(['0.5', '-30%']);
  x.set('0%');
  expect(style.translate).toBe('none');
  expect(draw).toHaveBeenCalledOnce();
  react.unmount();
  root.remove();
});
