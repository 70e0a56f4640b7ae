/*
 * Checks how far a focused row is scrolled to clear a bottom bar, in a box 300 px high.
 */
import { expect, it } from 'vitest';
import { testRoot } from '../../platform/testing/test_root.ts';
import { focusNodeOf } from '../../tv_focus/elements/element_focus_node.ts';
import { BottomInsetScope } from '../shells/bottom_inset_scope.tsx';
import { requestFocusAndReveal } from './request_focus_and_reveal.ts';

const { host, render } = testRoot();

const find = (selector: string) => host.querySelector<HTMLElement>(selector)!;

it.each([
  // 20 px above the foot, a bar of 90 and room for the ring.
  ['a row under the bar', 40, 76.5],
  ['a row so tall that its top would be lost', 260, 20],
  ['a row that is clear of the bar', 40, 0, 0],
])('scrolls %s clear of it', (_what, height, expected, top = 280 - height) => {
  render(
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
