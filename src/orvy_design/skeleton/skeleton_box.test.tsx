/*
 * Checks that the lights of separate skeletons stand at one place on the screen, and that a light
 * is animated only while its box is in view.
 */
import { expect, it } from 'vitest';
import { testRoot } from '../../platform/testing/test_root.ts';
import { SkeletonBox } from './skeleton_box.tsx';

const { host, render } = testRoot();

it('sweeps one light over skeletons wherever they are', async () => {
  render(
    <div style={{ display: 'flex', gap: 300 }}>
      <SkeletonBox width={100} height={20} />
      <SkeletonBox width={100} height={20} />
    </div>,
  );
  const lights = () =>
    Array.from(
      host.querySelectorAll('[data-animated] > div'),
      (light) => light.getBoundingClientRect().left,
    );
  expect(lights()).toHaveLength(2);
  // The boxes begin 400 pixels apart, 100 of width and 300 of gap, so equal left edges mean that
  // each light makes up for the place of its own box.
  await expect.poll(() => Math.abs(lights()[0]! - lights()[1]!)).toBeLessThan(0.05);
});

it('moves no light that nobody sees', async () => {
  render(
    <div style={{ display: 'flex', gap: 10, height: 100, overflow: 'auto' }}>
      {[0, 1, 2].map((box) => (
        <div key={box} style={{ flex: 'none', width: '100%' }}>
          <SkeletonBox />
        </div>
      ))}
    </div>,
  );
  const moving = () =>
    Array.from(
      host.querySelectorAll('[data-animated] > div'),
      (light) => light.getAnimations().length,
    );
  await expect.poll(moving).toEqual([1, 0, 0]);
  // Two parents above the first box is the scrolling row.
  host.querySelector('[data-animated]')!.parentElement!.parentElement!.scrollLeft = innerWidth + 10;
  await expect.poll(moving).toEqual([0, 1, 0]);
});
