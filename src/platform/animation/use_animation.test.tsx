/*
 * Checks that a curved value follows the controller without redraws, and that a slow first frame
 * doesn't shorten a run.
 */
import { motion } from 'motion/react';
import { expect, it } from 'vitest';
import { testRoot } from '../testing/test_root.ts';
import { AnimationController } from './animation_controller.ts';
import type { Curve } from './curves.ts';
import { useCurved } from './use_animation.ts';

const { host, render } = testRoot();

/** Stays at one value between the two ends. */
function holdAt(value: number): Curve {
  // The ends must pass through, or a finished run would never show 0 or 1.
  return (progress) => (progress === 0 || progress === 1 ? progress : value);
}

it('draws the curve of the way the run set out on, without a redraw of React', async () => {
  // Long enough for any machine to draw some of it.
  const controller = new AnimationController({ durationMs: 60_000 });
  let redraws = 0;
  function Fading() {
    redraws++;
    // Each curve holds a value of its own, so the opacity tells which one is in use.
    const opacity = useCurved(controller, holdAt(0.25), holdAt(0.75));
    return <motion.div style={{ opacity }} />;
  }
  render(<Fading />);
  await expect.poll(() => host.firstElementChild).not.toBeNull();
  const element = host.firstElementChild as HTMLElement;
  // Counted after the first drawing, so that only redraws caused by the animation show up.
  const before = redraws;

  controller.forward();
  await expect.poll(() => element.style.opacity).toBe('0.25');
  controller.jumpTo(1);
  await expect.poll(() => element.style.opacity).toBe('1');
  // The jump ended the forward run, so this one sets out anew from 1 and takes the reverse curve.
  controller.reverse();
  await expect.poll(() => element.style.opacity).toBe('0.75');
  controller.jumpTo(0);
  await expect.poll(() => element.style.opacity).toBe('0');
  expect(redraws).toBe(before);
});

it('gives a run its whole time, however long the first drawing takes', async () => {
  const controller = new AnimationController({ durationMs: 2000 });
  const seen: number[] = [];
  controller.value.on('change', (value) => seen.push(value));
  controller.forward();
  // Blocks the first frame for 1600 of the 2000 ms. Had the run's clock started before it, the
  // linear value would be at least 1600 / 2000 = 0.8, above the limit of 0.75.
  requestAnimationFrame((start) => {
    while (performance.now() < start + 1600);
  });
  await expect.poll(() => seen.length).toBeGreaterThan(1);
  controller.stop();
  expect(seen[1]).toBeLessThan(0.75);
});
