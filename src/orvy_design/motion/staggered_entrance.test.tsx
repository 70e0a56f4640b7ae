/*
 * Sets the value of a page's entrance by hand and reads the opacity of three parts, so no timing
 * is involved. Their indexes 0, 7 and 12 give the starts 0, 0.7 and 1.2, of which the last lies
 * beyond the end of the entrance.
 */
import { expect, it } from 'vitest';
import { AnimationController } from '../../platform/animation/animation_controller.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import { StaggeredEntrance } from './staggered_entrance.tsx';
import { RevealAnimationScope } from './staggered_reveal.tsx';

const { host, render } = testRoot();

it('lets the parts of a page in one after the other', async () => {
  const entrance = new AnimationController({ durationMs: 560 });
  render(
    <RevealAnimationScope value={entrance}>
      {[0, 7, 12].map((index) => (
        <StaggeredEntrance key={index} index={index}>
          {index}
        </StaggeredEntrance>
      ))}
    </RevealAnimationScope>,
  );
  const opacities = () => [...host.children].map((part) => (part as HTMLElement).style.opacity);
  entrance.value.set(0.7);
  // The first part was done at 0.5, while the second is only about to start.
  await expect.poll(opacities).toEqual(['1', '0', '0']);
  entrance.value.set(0.999);
  // A start of 1.2 is cut to 1, which leaves the third part an interval without length: it stays
  // hidden until the very end, then appears at once.
  await expect.poll(() => opacities()[2]).toBe('0');
  entrance.value.set(1);
  await expect.poll(opacities).toEqual(['1', '1', '1']);
});
