/*
 * Presses real keys in a browser and reads the outcome off the text of the focused button. Each
 * test first puts the focus somewhere, and every press goes on from where the one before ended, so
 * the order of the expectations matters. The first test runs the same steps twice: with a keyboard
 * the row handles its keys itself, on TV the window's listeners do.
 */
import { useState } from 'react';
import { describe, expect, it } from 'vitest';
import { userEvent } from 'vitest/browser';
import { testRoot } from '../../platform/testing/test_root.ts';
import { TvFocusScope } from '../scope/tv_focus_scope.tsx';
import {
  PairedRowFocusTraversalPolicy,
  TaggedFocusNode,
} from './paired_row_focus_traversal_policy.ts';
import { RowFocusTraversalPolicy } from './row_focus_traversal_policy.ts';
import { RowTraversalGroup } from './row_traversal_group.tsx';

const { render } = testRoot();

const focused = () => document.activeElement?.textContent;

async function start(at: string): Promise<void> {
  // Looked up anew on each poll, since the button may not be in the page yet when rendering has
  // only been asked for.
  const find = () => [...document.querySelectorAll('button')].find((one) => one.textContent === at);
  await expect.poll(find).toBeDefined();
  find()?.focus();
}

async function press(keys: string): Promise<string | null | undefined> {
  await userEvent.keyboard(keys);
  return focused();
}

function Row({ name }: { name: string }) {
  // Kept in state so that a redraw doesn't bring a new policy, which would have forgotten the card
  // focused last.
  const [policy] = useState(() => new RowFocusTraversalPolicy());
  return (
    <RowTraversalGroup policy={policy}>
      <div>
        {[1, 2, 3].map((index) => (
          <button key={index}>{`${name}${index}`}</button>
        ))}
      </div>
    </RowTraversalGroup>
  );
}

describe.each([
  ['with a keyboard', false],
  ['on TV', true],
])('a row %s', (_where, isTv) => {
  it('is one stop for Tab, which comes back to the card focused last', async () => {
    render(
      <TvFocusScope isTv={isTv}>
        <button>before</button>
        <Row name="a" />
        <Row name="b" />
        <button>after</button>
      </TvFocusScope>,
    );
    await start('before');
    expect(await press('{Tab}')).toBe('a1');
    expect(await press('{ArrowRight}')).toBe('a2');
    expect(await press('{Tab}')).toBe('b1');
    expect(await press('{Shift>}{Tab}{/Shift}')).toBe('a2');
    expect(await press('{Tab}{Tab}')).toBe('after');
    expect(await press('{Shift>}{Tab}{/Shift}')).toBe('b1');
    // Up goes by position: a1 is above b1, although a2 is the card that row a remembers for Tab.
    expect(await press('{ArrowUp}')).toBe('a1');
  });
});

it('changes between a card and the button above it', async () => {
  // A card and its button share an index, which is how the policy finds the partner and, on the
  // way back, the card.
  const nodes = [0, 1, 2].map((index) => ({
    card: new TaggedFocusNode('continue-card', index, false),
    info: new TaggedFocusNode('continue-card-info', index, true),
  }));
  const policy = new PairedRowFocusTraversalPolicy();
  render(
    <>
      <button>before</button>
      <RowTraversalGroup policy={policy}>
        <div style={{ display: 'flex' }}>
          {nodes.map(({ card, info }, index) => (
            <div key={card.index} style={{ display: 'grid' }}>
              <button ref={info.attach}>{`info ${index}`}</button>
              <button ref={card.attach}>{`card ${index}`}</button>
            </div>
          ))}
        </div>
      </RowTraversalGroup>
    </>,
  );
  await start('before');
  expect(await press('{Tab}')).toBe('card 0');
  expect(await press('{ArrowRight}')).toBe('card 1');
  expect(await press('{ArrowUp}')).toBe('info 1');
  // The page has two stops, the button and the row, so the one after the row is (1 + 1) % 2 = 0,
  // the button again.
  expect(await press('{Tab}')).toBe('before');
  // The row was left from info 1, but only cards are entered by Tab, so the card with the same
  // index gets the focus.
  expect(await press('{Tab}')).toBe('card 1');
});

// The rows have 80 px of padding each and don't fit into 100 px together, so row a has to be
// reached by scrolling while the header stays over the top 20 px. Up must still prefer a1 to the
// header.
it('leads up from row to row, and from the first one to what lies over the page', async () => {
  render(
    <>
      <button style={{ position: 'absolute', top: 0, height: 20 }}>header</button>
      <div style={{ height: 100, overflow: 'hidden auto', scrollPaddingTop: 40 }}>
        {['a', 'b'].map((name) => (
          <div key={name} style={{ padding: '40px 0' }}>
            <Row name={name} />
          </div>
        ))}
      </div>
    </>,
  );
  await start('b1');
  expect(await press('{ArrowUp}')).toBe('a1');
  expect(await press('{ArrowUp}')).toBe('header');
});
