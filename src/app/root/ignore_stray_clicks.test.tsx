/*
 * Double-clicks a button that is replaced at each press, and reads from its step number how many
 * of the clicks counted.
 */
import { useState } from 'react';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { testRoot } from '../../platform/testing/test_root.ts';
import { ignoreStrayClicks } from './ignore_stray_clicks.ts';

const { render } = testRoot();

let stop: () => void;
beforeEach(() => {
  stop = ignoreStrayClicks(document);
});
afterEach(() => stop());

/** Each press leads on to another button in the same place. */
function Steps({ names }: { names: readonly string[] }) {
  // The step is also the key, so React puts a new element in place of the old one, and the clicked
  // button leaves the document.
  const [step, setStep] = useState(0);
  return (
    <button key={step} data-step={step} onClick={() => setStep(step + 1)}>
      {names[step]}
    </button>
  );
}

// "Playlist" differs from "Add", so the second click is dropped and the step stays at 1. Two equal
// arrows look alike, so both clicks count and the step reaches 2.
test.each([
  ['opens a step, and chooses nothing in it', ['Add', 'Playlist', 'Form'], '1'],
  ['leads back twice', ['←', '←', 'Home'], '2'],
])('a double click %s', async (_, names, step) => {
  render(<Steps names={names} />);
  const button = page.getByRole('button');
  await userEvent.dblClick(button);
  await expect.element(button).toHaveAttribute('data-step', step);
});

test('what was clicked twice before can be clicked', async () => {
  render(<Steps names={['Add', 'Playlist', 'Form']} />);
  const button = page.getByRole('button');
  await userEvent.dblClick(button);
  // A separate click counts from one again, so it is not taken for a second one.
  await userEvent.click(button);
  await expect.element(button).toHaveTextContent('Form');
});
