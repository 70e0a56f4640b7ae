import { motion } from 'motion/react';
import { expect, it } from 'vitest';
import { testRoot } from '../testing/test_root.ts';
import { AnimationController } from './animation_controller.ts';
import type { Curve } from './curves.ts';
import { useCurved } from './use_animation.ts';

const { host, render } = testRoot();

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
    return <motion.div style={{ opacity }} />;
  }
  render(<Fading />);
  await expect.poll(() => host.firstElementChild).not.toBeNull();
  const element = host.firstElementChild as HTMLElement;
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
