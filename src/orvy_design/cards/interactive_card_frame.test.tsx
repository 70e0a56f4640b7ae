/*
 * Checks the frame with a real mouse and keyboard: what it draws, whom it tells, and how it
 * behaves without an action. The content writes the names of the flags that are on, so the text
 * shows the state. A second button gives the mouse and the focus somewhere else to go.
 */
import { expect, it, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { nextFrame } from '../../platform/testing/next_frame.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import { InteractiveCardFrame } from './interactive_card_frame.tsx';

const { host, render } = testRoot();

/**
 * Calling it again updates the same card, so a test can take `onTap` away and give it back. Each
 * call makes a new spy.
 */
function show(onTap?: () => void) {
  const onHighlightChanged = vi.fn<(isHighlighted: boolean) => void>();
  render(
    <>
      <InteractiveCardFrame label="Card" onTap={onTap} onHighlightChanged={onHighlightChanged}>
        {(flags) => (
          <p style={{ height: 20 }}>
            {Object.entries(flags).flatMap(([name, isOn]) => (isOn ? name : []))}
          </p>
        )}
      </InteractiveCardFrame>
      <button>Other</button>
    </>,
  );
  return onHighlightChanged;
}

it('shows the mouse and the keyboard, and tells of both as one', async () => {
  const onTap = vi.fn<() => void>();
  const onHighlightChanged = show(onTap);
  // The test before may have left the mouse where the card is now.
  await userEvent.hover(page.getByText('Other'));
  // Leaving the card may have been reported just now; only what follows should count.
  onHighlightChanged.mockClear();
  await userEvent.hover(page.getByLabelText('Card'));
  // Enter and the space at the end are one press each, hence two taps below.
  await userEvent.keyboard('{Tab}{Enter} ');
  // The names come in the order of the flags' fields, with nothing between them.
  expect(host.textContent).toContain('hoveredfocused');
  await userEvent.hover(page.getByText('Other'));
  await userEvent.keyboard('{Tab}');
  // Focus came while the mouse was already there, and the mouse left while the focus stayed.
  // Neither changes the sum, so only the first and the last step are told.
  expect(onHighlightChanged.mock.calls).toEqual([[true], [false]]);
  expect(onTap).toHaveBeenCalledTimes(2);
});

it('is no button and shows nothing while there is nothing to do', async () => {
  show();
  await userEvent.hover(page.getByLabelText('Card'));
  await userEvent.keyboard('{Tab}');
  expect(host.querySelector('p')?.textContent).toBe('');
  // The first Tab skips the card, as it has no `tabIndex` without an action.
  expect(document.activeElement?.textContent).toBe('Other');
});

it('keeps the focus of a keyboard while it is busy', async () => {
  const onTap = vi.fn<() => void>();
  show(onTap);
  await userEvent.keyboard('{Tab}');
  // Same card without an action, as while it is busy.
  show();
  // By then what can't have the focus has lost it.
  await nextFrame();
  show(onTap);
  // No Tab before it: the tap arrives only if the card kept the focus throughout.
  await userEvent.keyboard('{Enter}');
  expect(onTap).toHaveBeenCalledOnce();
});
