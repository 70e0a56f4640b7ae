import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { dragToScroll } from './drag_to_scroll.ts';

const onClick = vi.fn<() => void>();
let stop: () => void;

beforeEach(() => {
  document.body.innerHTML = `
    <div id="page" style="height: 200px; overflow: auto; user-select: none">
      <div id="row" style="width: 300px; overflow: auto hidden; display: flex">
        <button id="a" style="flex: none; width: 140px; height: 120px">a</button>
        <button id="b" style="flex: none; width: 140px; height: 120px">b</button>
        <button id="c" style="flex: none; width: 140px; height: 120px">c</button>
      </div>
      <button id="below" style="display: block; height: 40px">below</button>
      <p id="text" style="height: 20px; margin: 0; user-select: text">To be marked</p>
      <div style="height: 500px"></div>
    </div>`;
  for (const button of document.querySelectorAll('button')) {
    button.addEventListener('click', onClick);
  }
  stop = dragToScroll(document);
});

afterEach(() => {
  stop();
  onClick.mockReset();
  document.body.innerHTML = '';
});

const element = (id: string) => document.getElementById(id)!;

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
