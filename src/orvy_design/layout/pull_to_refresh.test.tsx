/*
 * Pulls a scrolling page with made-up touches and counts the refreshes. Three swipes must do
 * nothing; of the two that follow, only the first may refresh, because its promise stays pending
 * until the test resolves it by hand.
 */
import { expect, it, vi } from 'vitest';
import { nextFrame } from '../../platform/testing/next_frame.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import { PullToRefresh } from './pull_to_refresh.tsx';

const { host, render } = testRoot();

it('loads anew once it is pulled far enough, from its top', async () => {
  let end = () => {};
  const onRefresh = vi.fn<() => Promise<void>>(() => new Promise((resolve) => (end = resolve)));
  host.style.height = '400px';
  render(
    <PullToRefresh onRefresh={onRefresh}>
      <div style={{ height: '100%', overflow: 'hidden auto' }}>
        <p style={{ height: 2000 }}>Films</p>
      </div>
    </PullToRefresh>,
  );
  const scroller = host.querySelector('p')!.parentElement!;
  const isTurning = () => host.querySelector('[role=progressbar]') !== null;

  // Only 60 px of the 110 needed, then a swipe that goes 200 px aside and 50 down and so counts as
  // sideways.
  await swipe([100, 50], [100, 110]);
  await swipe([100, 50], [300, 100]);
  scroller.scrollTop = 500;
  await swipe([100, 50], [100, 250]);
  expect(onRefresh).not.toHaveBeenCalled();

  scroller.scrollTop = 0;
  await swipe([100, 50], [100, 250]);
  // Comes while the first refresh still runs, when a new touch starts no pull.
  await swipe([100, 50], [100, 250]);
  expect(onRefresh).toHaveBeenCalledOnce();
  expect(isTurning()).toBe(true);
  end();
  await expect.poll(isTurning).toBe(false);
});

type Place = readonly [x: number, y: number];

/** Made in the page: the browser's own moving touches have closed the whole window of the tests. */
async function swipe([fromX, fromY]: Place, [toX, toY]: Place): Promise<void> {
  const target = host.querySelector('p')!;
  const touch = (type: string, ...places: Place[]) => {
    const touches = places.map(
      ([clientX, clientY]) => new Touch({ identifier: 1, target, clientX, clientY }),
    );
    target.dispatchEvent(new TouchEvent(type, { bubbles: true, touches }));
    // Letting go reads the share from the last render, so each touch waits a frame for React to
    // draw.
    return nextFrame();
  };
  await touch('touchstart', [fromX, fromY]);
  for (const share of [0.2, 0.4, 0.6, 0.8, 1]) {
    await touch('touchmove', [fromX + (toX - fromX) * share, fromY + (toY - fromY) * share]);
  }
  await touch('touchend');
}
