/*
 * Pulls real elements with a real mouse in a small page that scrolls down and holds a row that
 * scrolls sideways. The tests tell apart three outcomes: a pull scrolls the right part without a
 * click, a press without a pull still clicks, and snapping comes back after the release.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { testRoot } from '../../platform/testing/test_root.ts';
import { dragToScroll } from './drag_to_scroll.ts';

const { render } = testRoot();
const onClick = vi.fn<() => void>();
let stop: () => void;

// Three buttons of 140 px make 420 px in a row 300 px wide, which leaves 120 px to scroll.
beforeEach(() => {
  onClick.mockReset();
  render(
    <div id="page" style={{ height: 200, overflow: 'auto', userSelect: 'none' }}>
      <div id="row" style={{ width: 300, overflow: 'auto hidden', display: 'flex' }}>
        {['a', 'b', 'c'].map((id) => (
          <button
            key={id}
            id={id}
            onClick={onClick}
            style={{ flex: 'none', width: 140, height: 120 }}
          >
            {id}
          </button>
        ))}
      </div>
      <button id="below" style={{ display: 'block', height: 40 }} onClick={onClick}>
        below
      </button>
      <p id="text" style={{ height: 20, margin: 0, userSelect: 'text' }}>
        To be marked
      </p>
      <div style={{ height: 500 }} />
    </div>,
  );
  stop = dragToScroll(document);
});

afterEach(() => stop());

const element = (id: string) => document.getElementById(id)!;

// From b to a is 140 px, but the row ends at 120. From the middle of below (140) to that of a (60)
// is 80 px down the page. Text that can be marked starts no pull. The precision of -1 allows a
// difference of under 5 px.
test.each([
  ['b', 'a', { row: 120, page: 0 }],
  ['below', 'a', { row: 0, page: 80 }],
  ['text', 'below', { row: 0, page: 0 }],
])('pulled from %s to %s, the right part scrolls and nothing is clicked', async (from, to, at) => {
  await userEvent.dragAndDrop(element(from), element(to));
  expect(element('row').scrollLeft).toBeCloseTo(at.row, -1);
  expect(element('page').scrollTop).toBeCloseTo(at.page, -1);
  expect(onClick).not.toHaveBeenCalled();
});

test('a click stays a click', async () => {
  await userEvent.click(element('b'));
  expect(onClick).toHaveBeenCalledOnce();
});

test('what snaps into place does so once it is let go', async () => {
  const scroller = element('page');
  const style = document.createElement('style');
  style.textContent = '#page { scroll-snap-type: y mandatory } #row { scroll-snap-align: start }';
  scroller.append(style);
  let pulledTo = 0;
  // The scroller hears the release before the document does, so this is the position while
  // snapping is still off.
  scroller.addEventListener('pointerup', () => (pulledTo = scroller.scrollTop));
  await userEvent.dragAndDrop(element('below'), element('a'));
  expect(pulledTo).toBeCloseTo(80, -1);
  await expect.poll(() => scroller.scrollTop).toBe(0);
});
