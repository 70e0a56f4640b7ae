import { motion } from 'motion/react';
import { createRoot } from 'react-dom/client';
import { expect, it } from 'vitest';
import { AnimationController } from './animation_controller.ts';
import type { Curve } from './curves.ts';
import { useCurved } from './use_animation.ts';

/** Stays at one value between the two ends. */
function holdAt(value: number): Curve {
  return (progress) => (progress === 0 || progress === 1 ? progress : value);
}

it('draws the curve of the way the run set out on, without a redraw of React', async () => {
  const controller = new AnimationController({ durationMs: 100, reverseDurationMs: 100 });
  let redraws = 0;
  function Fading() {
    redraws++;
    const opacity = useCurved(controller, holdAt(0.25), holdAt(0.75));
    return <motion.div data-testid="fading" style={{ opacity }} />;
  }
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  root.render(<Fading />);
  await expect.poll(() => document.querySelector('[data-testid]')).not.toBeNull();
  const element = document.querySelector<HTMLElement>('[data-testid]')!;
  const seen = new Set<string>();
  new MutationObserver(() => seen.add(element.style.opacity)).observe(element, {
    attributeFilter: ['style'],
  });
  const before = redraws;

  controller.forward();
  await expect.poll(() => element.style.opacity).toBe('1');
  controller.reverse();
  await expect.poll(() => element.style.opacity).toBe('0');
  expect([...seen]).toEqual(['0.25', '1', '0.75', '0']);
  expect(redraws).toBe(before);
  root.unmount();
});

it('gives a run its whole time, however long the first drawing takes', async () => {
  const controller = new AnimationController({ durationMs: 100 });
  const seen: number[] = [];
  controller.value.on('change', (value) => seen.push(value));
  controller.forward();
  const end = performance.now() + 150;
  while (performance.now() < end);
  await expect.poll(() => controller.status).toBe('completed');
  expect(seen[0]).toBeLessThan(0.9);
});
