/*
 * Moves the rows of a MovableList in a browser: by finger, with the buttons of a TV and with the
 * arrow keys. `List` keeps the order in its state, so each move leaves through `onMoved` and comes
 * back as new items. The tests read the order from the `output` elements, and the focus from the
 * label of the element that has it.
 */
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { dragByFinger } from '../../platform/testing/drag_by_finger.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import { onPage } from '../testing/on_page.tsx';
import { MovableList } from './movable_list.tsx';

const { host, render } = testRoot();

const ROW_HEIGHT = 60;

function List() {
  const [names, setNames] = useState(['One', 'Two', 'Three']);
  return (
    <MovableList
      items={names.map((name) => ({ key: name, name }))}
      onMoved={(moved) => setNames(moved.map(({ name }) => name))}
    >
      {({ name }, mover) => (
        <div style={{ display: 'flex', height: ROW_HEIGHT }}>
          <output>{name}</output>
          {mover}
        </div>
      )}
    </MovableList>
  );
}

const shown = () => [...host.querySelectorAll('output')].map(({ textContent }) => textContent);
const focused = () => document.activeElement?.getAttribute('aria-label');
const focus = (name: string) => (page.getByLabelText(name).element() as HTMLElement).focus();

// Comes first: once a row has moved, every new one is measured by itself.
test('a row that was never moved before makes way for the one that is dragged', async () => {
  render(onPage(<List />, { surface: 'mobile' }));
  // What drags is loaded when it is first drawn.
  await vi.dynamicImportSettled();
  // 120 pixels are the height of two rows, which takes One from the first place to the last.
  await dragByFinger(page.getByLabelText('Move One').element(), 2 * ROW_HEIGHT);
  await expect.poll(shown).toEqual(['Two', 'Three', 'One']);
});

test('on a TV buttons move a row, and the focus goes with it', async () => {
  render(onPage(<List />, { surface: 'tv' }));
  focus('Move One down');
  await userEvent.keyboard('{Enter}');
  await expect.poll(shown).toEqual(['Two', 'One', 'Three']);
  // The last press finds it at the end already.
  await userEvent.keyboard('{Enter}{Enter}');
  await expect.poll(shown).toEqual(['Two', 'Three', 'One']);
  // The row now stands last and its button leads no further, yet the focus is still on it.
  expect(focused()).toBe('Move One down');
});

test('elsewhere a row is moved with the arrow keys', async () => {
  render(onPage(<List />, { surface: 'mobile' }));
  focus('Move Three');
  // Three starts at place 2, so two presses bring it to the top; the third would need place -1 and
  // changes nothing.
  await userEvent.keyboard('{ArrowUp}{ArrowUp}{ArrowUp}');
  await expect.poll(shown).toEqual(['Three', 'One', 'Two']);
  expect(focused()).toBe('Move Three');
});
