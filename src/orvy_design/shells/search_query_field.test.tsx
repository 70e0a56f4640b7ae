/*
 * Checks the search field's contract with its parent through one log: each callback writes a word
 * to `heard`, and the tests compare the words and their order. `Field` plays the parent that holds
 * the text, and `show` mounts it with a button after it, so that the keyboard has somewhere to go.
 */
import { createRef, useState } from 'react';
import { beforeEach, expect, it, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { uiLocaleProvider } from '../../core/texts/app_locale.ts';
import { overrideValue, ProviderContainer } from '../../platform/providers/providers.ts';
import { ProviderScope } from '../../platform/providers/react.tsx';
import { testRoot } from '../../platform/testing/test_root.ts';
import { SearchQueryField } from './search_query_field.tsx';

const { render } = testRoot();
const heard = vi.fn<(event: string) => void>();
const field = createRef<HTMLInputElement>();

beforeEach(() => heard.mockReset());

/**
 * The text has to live in state, since the input shows only what it is given: typing and clearing
 * would otherwise have no effect.
 */
function Field({ hasEscape }: { hasEscape: boolean }) {
  const [text, setText] = useState('');
  return (
    <SearchQueryField
      field={field}
      text={text}
      hint="Search"
      onType={setText}
      onFocus={() => heard('focus')}
      onLeave={() => heard('leave')}
      onArrow={(step) => heard(`arrow ${step}`)}
      onEnter={() => heard('enter')}
      onEscape={hasEscape ? () => heard('escape') : undefined}
    />
  );
}

function show(hasEscape: boolean): void {
  // Fixes the language, because a test finds the clear button by its English name.
  const container = new ProviderContainer({ overrides: [overrideValue(uiLocaleProvider, 'en')] });
  render(
    <ProviderScope container={container}>
      <Field hasEscape={hasEscape} />
      <button>Next</button>
    </ProviderScope>,
  );
}

it('takes arrows, Enter and Escape, and keeps the focus when it is cleared', async () => {
  show(true);
  await userEvent.click(field.current!);
  await userEvent.keyboard('news{ArrowDown}{ArrowUp}{Enter}');
  // The button must not take the focus on the way: that would add a second 'focus' to the log
  // below.
  await userEvent.click(page.getByRole('button', { name: 'Clear' }));
  expect(field.current?.value).toBe('');
  expect(document.activeElement).toBe(field.current);
  await userEvent.keyboard('{Escape}');
  expect(document.activeElement).toBe(document.body);
  // No 'leave' follows 'escape': the field blurs itself then, and nothing else receives the focus.
  expect(heard.mock.calls.flat()).toEqual(['focus', 'arrow 1', 'arrow -1', 'enter', 'escape']);
});

it('tells when the keyboard goes on past it, but not while it is on its own button', async () => {
  show(true);
  await userEvent.click(field.current!);
  // Typed text brings up the clear button, so the first Tab lands on it, still within the form.
  // The second reaches the button outside.
  await userEvent.keyboard('news{Tab}');
  expect(heard).not.toHaveBeenCalledWith('leave');
  await userEvent.keyboard('{Tab}');
  expect(heard).toHaveBeenLastCalledWith('leave');
});

it('leaves keys to an input method that is composing, and Escape to others on a phone', async () => {
  show(false);
  const leftToOthers = vi.fn<(key: string) => void>();
  window.addEventListener('keydown', ({ key }) => leftToOthers(key), { once: true });
  await userEvent.click(field.current!);
  field.current?.dispatchEvent(
    new KeyboardEvent('keydown', { key: 'Enter', isComposing: true, bubbles: true }),
  );
  await userEvent.keyboard('{Escape}');
  // The composing Enter is passed over, and Escape has no action without `onEscape`, so neither is
  // logged and the field keeps the focus.
  expect(heard.mock.calls.flat()).toEqual(['focus']);
  expect(leftToOthers).toHaveBeenCalled();
  expect(document.activeElement).toBe(field.current);
});
