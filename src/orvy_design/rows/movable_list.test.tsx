import { useState } from 'react';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { testRoot } from '../../platform/testing/test_root.ts';
import { onPage } from '../testing/on_page.tsx';
import { MovableList } from './movable_list.tsx';

const { host, render } = testRoot();

function List() {
  const [names, setNames] = useState(['One', 'Two', 'Three']);
  return (
    <MovableList
      items={names.map((name) => ({ key: name, name }))}
      onMoved={(moved) => setNames(moved.map(({ name }) => name))}
    >
      {({ name }, mover) => (
        <div style={{ display: 'flex', height: 60 }}>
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

test('on a TV buttons move a row, and the focus goes with it', async () => {
  render(onPage(<List />, { surface: 'tv' }));
  focus('Move One down');
  await userEvent.keyboard('{Enter}');
  await expect.poll(shown).toEqual(['Two', 'One', 'Three']);
  // The last press finds it at the end already.
  await userEvent.keyboard('{Enter}{Enter}');
  await expect.poll(shown).toEqual(['Two', 'Three', 'One']);
  expect(focused()).toBe('Move One down');
});

test('elsewhere a row is moved with the arrow keys, or dragged', async () => {
  render(onPage(<List />, { surface: 'mobile' }));
  focus('Move Three');
  await userEvent.keyboard('{ArrowUp}{ArrowUp}{ArrowUp}');
  await expect.poll(shown).toEqual(['Three', 'One', 'Two']);
  expect(focused()).toBe('Move Three');
  await userEvent.dragAndDrop(page.getByLabelText('Move Two'), page.getByLabelText('Move Three'), {
    steps: 10,
  });
  await expect.poll(shown).toEqual(['Two', 'Three', 'One']);
});
