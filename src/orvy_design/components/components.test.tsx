/*
 * Tries shared parts of the design in a real browser, since what matters here is computed styles,
 * scroll offsets and true focus. Each test draws into one host and reads the page directly;
 * whatever settles later is polled. Some tests set a clock or an animation by hand, so that they
 * can name exact numbers instead of waiting for a moment.
 */
import type { ReactNode } from 'react';
import { flushSync } from 'react-dom';
import { expect, it, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { AnimationController } from '../../platform/animation/animation_controller.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import { focusNodeOf } from '../../tv_focus/elements/element_focus_node.ts';
import { loaderFrameClock } from '../brand/loader_frame_clock.ts';
import { SkeletonBox } from '../skeleton/skeleton_box.tsx';
import { BottomInsetScope } from '../shells/bottom_inset_scope.tsx';
import { BrandLoader } from '../progress/brand_loader.tsx';
import { PageBackButton } from '../controls/page_back_button.tsx';
import { PressScaleSurface } from '../controls/press_scale_surface.tsx';
import { requestFocusAndReveal } from '../focus/request_focus_and_reveal.ts';
import { clearSavedScrollOffsets, ScrollOffsetMemory } from '../layout/scroll_offset_memory.tsx';
import { RevealAnimationScope, StaggeredEntrance } from '../motion/staggered_entrance.tsx';

const { host, render } = testRoot();

/**
 * `flushSync` puts the content into the page before it returns. Without it the lines that follow
 * would still find the old page.
 */
function show(content: ReactNode): void {
  flushSync(() => render(content));
}

const find = (selector: string) => host.querySelector<HTMLElement>(selector)!;
const all = (selector: string) => [...host.querySelectorAll<HTMLElement>(selector)];

const nextFrame = () => new Promise<unknown>((resolve) => requestAnimationFrame(resolve));

it('moves all loaders alike, and holds them while the clock does', async () => {
  // The last `svg` of each loader is the part that moves. Its computed transform is a matrix,
  // which can be compared as text.
  const eyes = () => all('svg:last-child').map((eye) => getComputedStyle(eye).transform);
  // An array even for one loader, so that its `key` keeps it mounted when a second joins. The old
  // one then has a head start of two frames, which a clock of its own would show.
  show([<BrandLoader key="old" size="xl" />]);
  await nextFrame();
  await nextFrame();
  show([<BrandLoader key="old" size="xl" />, <BrandLoader key="new" size="xl" />]);
  await nextFrame();
  const [first, second] = eyes();
  expect(first).toBe(second);

  // Holds the clock at 48 % of 1700, which is 816.
  loaderFrameClock.set(1700 * 0.48);
  await nextFrame();
  // 11 of 54 to the left and 12 of 50 down, on a mark of 51.84 × 48.
  const held = eyes();
  // 51.84 × 11 / 54 = 10.56 to the left, and 48 × 12 / 50 = 11.52 down.
  expect(held[0]).toMatch(/^matrix\(1, 0, 0, 1, -10\.5\d+, 11\.52\d*\)$/);
  await nextFrame();
  expect(eyes()).toEqual(held);
  // Lets the clock run again, for this check and for the tests after it.
  loaderFrameClock.set(undefined);
  await expect.poll(eyes).not.toEqual(held);
});

it('sweeps one light over skeletons wherever they are', async () => {
  show(
    <div style={{ display: 'flex', gap: 300 }}>
      <SkeletonBox width={100} height={20} />
      <SkeletonBox width={100} height={20} />
    </div>,
  );
  await nextFrame();
  // Measured from the window, not from each box. The boxes begin 400 px apart, so equal values
  // mean that both are windows onto one light.
  const lights = all('[data-animated] > div').map((light) => light.getBoundingClientRect().left);
  expect(lights).toHaveLength(2);
  expect(lights[0]).toBeCloseTo(lights[1]!, 1);
});

it.each([
  // 20 px above the foot, a bar of 90 and room for the ring.
  ['a row under the bar', 40, 76.5],
  ['a row so tall that its top would be lost', 260, 20],
  ['a row that is clear of the bar', 40, 0, 0],
])('scrolls %s clear of it', (_what, height, expected, top = 280 - height) => {
  // Unless a case gives its own `top`, the row ends at 280, whatever its height.
  show(
    <BottomInsetScope inset={90}>
      <div style={{ height: 300, overflowY: 'auto' }}>
        <div style={{ height: 1000, paddingTop: top }}>
          <button type="button" style={{ display: 'block', height }}>
            Row
          </button>
        </div>
      </div>
    </BottomInsetScope>,
  );
  requestFocusAndReveal(focusNodeOf(find('button')));
  expect(document.activeElement).toBe(find('button'));
  // The browser rounds to whole device pixels.
  expect(Math.abs(find('[style*=auto]').scrollTop - expected)).toBeLessThan(1);
});

it('scrolls a page that comes back to where it was, until it is told to forget', async () => {
  // The same component with another key, as when tabs share one scroller: the change of key alone
  // has to save and restore.
  const showTab = (memoryKey: string) =>
    show(
      <ScrollOffsetMemory memoryKey={memoryKey}>
        {(scroller) => (
          <div ref={scroller} id="scroller" style={{ height: 100, overflowY: 'auto' }}>
            <div style={{ height: 2000 }} />
          </div>
        )}
      </ScrollOffsetMemory>,
    );
  showTab('tab:home');
  find('#scroller').scrollTop = 800;
  // The browser reports scrolling with a frame, not at the assignment, so the offset needs time to
  // be noticed before the tab changes.
  await nextFrame();
  await nextFrame();
  showTab('tab:settings');
  expect(find('#scroller').scrollTop).toBe(0);
  showTab('tab:home');
  expect(find('#scroller').scrollTop).toBe(800);
  // The page still stands at 800 here. Leaving it afterwards must not bring that offset back.
  clearSavedScrollOffsets();
  showTab('tab:settings');
  showTab('tab:home');
  expect(find('#scroller').scrollTop).toBe(0);
});

it('lets the parts of a page in one after the other', async () => {
  // Never started: the test sets its value by hand, so the 560 ms do not pass.
  const entrance = new AnimationController({ durationMs: 560 });
  show(
    <RevealAnimationScope value={entrance}>
      {[0, 7, 12].map((index) => (
        <StaggeredEntrance key={index} index={index}>
          {index}
        </StaggeredEntrance>
      ))}
    </RevealAnimationScope>,
  );
  // Inline styles are read, so these are strings.
  const opacities = () => [...host.children].map((part) => (part as HTMLElement).style.opacity);
  // At 0.7 the first part is fully in, while those at 7 and 12 have not begun.
  entrance.value.set(0.7);
  await expect.poll(opacities).toEqual(['1', '0', '0']);
  // Even just before the end the part at index 12 is hidden. It must still be there at 1, or late
  // parts would never appear.
  entrance.value.set(0.999);
  await expect.poll(() => opacities()[2]).toBe('0');
  entrance.value.set(1);
  await expect.poll(opacities).toEqual(['1', '1', '1']);
});

it('draws the focus that the keyboard brings, and takes Enter once', async () => {
  const onTap = vi.fn<() => void>();
  show(
    <PressScaleSurface isFocusable label="Card" onTap={onTap}>
      {(isFocused) => <span>{isFocused ? 'focused' : 'resting'}</span>}
    </PressScaleSurface>,
  );
  // A click gives the focus too, but the card must not draw it.
  await userEvent.click(page.getByRole('button', { name: 'Card' }));
  expect(host.textContent).toBe('resting');
  // Drops the focus of the click, so that the next one comes from the keyboard.
  (document.activeElement as HTMLElement).blur();
  await userEvent.keyboard('{Tab}{Enter}');
  expect(host.textContent).toBe('focused');
  // One from the click and one from Enter. If both the key and the click it causes were handled,
  // there would be three.
  expect(onTap).toHaveBeenCalledTimes(2);
});

it('explains a button on which the mouse rests', async () => {
  // Looks in the whole document, so it finds the tooltip even outside the host; undefined means
  // that there is none.
  const tooltip = () => document.querySelector('[role=tooltip]')?.textContent;
  show(<PageBackButton label="Back" onPressed={() => {}} />);
  await userEvent.hover(page.getByRole('button'));
  await expect.poll(tooltip).toBe('Back');
  await userEvent.unhover(page.getByRole('button'));
  await expect.poll(tooltip).toBeUndefined();
});
