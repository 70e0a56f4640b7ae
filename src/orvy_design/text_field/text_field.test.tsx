/*
 * Runs the text fields in a real browser, driven by key presses and clicks as a person would make
 * them. The TV tests cover the keys on the screen, a real keyboard, a remote's digits, spoken
 * names and a native view put in place of the built-in one. The last two cover the desktop field.
 * Most checks read the focused element, because focus shows both where the keys lead and what the
 * field holds.
 */
import search from '@material-symbols/svg-400/rounded/search.svg';
import { useState } from 'react';
import { describe, expect, it, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { createPageChannel } from '../../platform/channels/page_channel.ts';
import { overrideValue } from '../../platform/providers/providers.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import { FilledButton } from '../controls/button.tsx';
import { onPage } from '../testing/on_page.tsx';
import type { NativeTextFieldViewProps } from './native/native_text_field.ts';
import { nativeTextFieldProvider } from './native/native_text_field_provider.ts';
import { OrvyTextField, type OrvyTextFieldProps } from './orvy_text_field.tsx';

const { host, render } = testRoot();

const focused = () => {
  const { activeElement } = document;
  return activeElement instanceof HTMLInputElement
    ? `${activeElement.ariaLabel}=${activeElement.value}`
    : activeElement?.textContent;
};

/**
 * Owns the text, as a controlled field needs. The button changes it from outside and is also a
 * second place for the focus to go.
 */
function Form(props: Partial<OrvyTextFieldProps>) {
  const [text, setText] = useState('');
  return (
    <>
      <OrvyTextField label="Address" {...props} autofocus value={text} onChanged={setText} />
      <FilledButton onPressed={() => setText('')}>Clear</FilledButton>
    </>
  );
}

describe('on a TV', () => {
  it('takes a text from arrows and OK alone, and keeps it when Back closes the keys', async () => {
    render(onPage(<Form inputMode="url" />, { surface: 'tv' }));
    await expect.poll(focused).toBe('Address=');
    // Held for long: it opens the keys and types nothing.
    await userEvent.keyboard('{Enter>5/}');
    // The url mode has shortcuts, so the focus starts on the first of them instead of on "q".
    await expect.poll(focused).toBe('http://');
    await userEvent.keyboard('{Enter}');
    for (const [way, key] of [
      ['{ArrowDown}{ArrowDown}', 'q'],
      // Capitals, and back around the end of the row.
      ['{ArrowDown}{ArrowDown}{Enter}{ArrowUp}{ArrowUp}{ArrowLeft}', 'P'],
      ['{ArrowUp}{ArrowUp}', '%'],
    ] as const) {
      await userEvent.keyboard(way);
      expect(focused()).toBe(key);
      await userEvent.keyboard('{Enter}');
    }
    // Back only closes the layer. The text went into the input key by key, so nothing has to be
    // confirmed.
    await userEvent.keyboard('{Escape}');
    await expect.poll(focused).toBe('Address=http://qP%');
  });

  it('takes a real keyboard at once, also while the keys are shown', async () => {
    render(onPage(<Form />, { surface: 'tv' }));
    await expect.poll(focused).toBe('Address=');
    // The arrow puts the cursor before "c", so "b" makes "a bc" with the cursor after the "b".
    // Enter then opens the keys instead of submitting.
    await userEvent.keyboard('a c{ArrowLeft}b{Enter}');
    await expect.poll(focused).toBe('q');
    await userEvent.keyboard('X');
    // The capital lands at that same cursor, closes the keyboard and gives the focus back to the
    // field.
    await expect.poll(focused).toBe('Address=a bXc');
    // Goes down to the button, presses it and returns, which shows that a text set by the app
    // reaches the input.
    await userEvent.keyboard('{ArrowDown}{Enter}{ArrowUp}');
    expect(focused()).toBe('Address=');
  });

  it('takes the digits of the remote while the keys are shown, and hides a password soon', async () => {
    render(onPage(<Form obscureText />, { surface: 'tv' }));
    await expect.poll(focused).toBe('Address=');
    await userEvent.keyboard('{Enter}');
    await expect.poll(focused).toBe('q');
    await userEvent.keyboard('19');
    // Digits leave the keyboard open, so the focus is still on its first letter.
    expect(focused()).toBe('q');
    const typed = () => host.querySelector('output')?.textContent;
    // Only the last character typed is readable, and only for a moment: "1" is covered once "9"
    // follows, and "9" when its time is up.
    await expect.poll(typed).toBe('•9');
    await expect.poll(typed).toBe('••');
  });

  it('names its keys for a screen reader, also those with an icon', async () => {
    render(onPage(<Form />, { surface: 'tv' }));
    await expect.poll(focused).toBe('Address=');
    await userEvent.keyboard('{Enter}');
    for (const name of ['Capital letters', 'Erase', 'Space'])
      await expect.element(page.getByRole('button', { name })).toBeVisible();
  });

  // Puts a bare focusable element in place of the view and records which methods arrive at the
  // native end of the channel.
  it('leaves typing to a field of the system, where there is one', async () => {
    const { app, native } = createPageChannel();
    const calls: string[] = [];
    native.setHandler((method) => {
      calls.push(method);
      return null;
    });
    const View = ({ focusTarget }: NativeTextFieldViewProps) => (
      <div {...focusTarget} tabIndex={0}>
        native
      </div>
    );
    const overrides = [overrideValue(nativeTextFieldProvider, { View, channel: app })];
    render(onPage(<Form />, { surface: 'tv', overrides }));
    await expect.poll(focused).toBe('native');
    // The left arrow is sent when it is let go and the focus stays. The down arrow moves the focus
    // to the button, which makes the field send clearFocus.
    await userEvent.keyboard('{ArrowLeft}{ArrowDown}');
    expect(focused()).toBe('Clear');
    expect(calls).toEqual(['requestFocus', 'moveCursor', 'clearFocus']);
  });
});

test('elsewhere a password can be shown, Enter submits, and an error hides the help', async () => {
  const onSubmitted = vi.fn<(text: string) => void>();
  const field = <Form obscureText errorText="Wrong" helperText="Help" onSubmitted={onSubmitted} />;
  render(onPage(field, { surface: 'desktop', language: 'fr' }));
  // No click comes first: autofocus has already put the focus into the field.
  await userEvent.keyboard('secret{Enter}');
  expect(onSubmitted.mock.calls).toEqual([['secret']]);
  const input = host.querySelector('input')!;
  // Submitting does not reveal the password; only the button changes the type of the input.
  expect(input.type).toBe('password');
  await userEvent.click(host.querySelector('[aria-label="Afficher le mot de passe"]')!);
  expect(input.type).toBe('text');
  expect(host.querySelector('[aria-label="Masquer le mot de passe"]')).not.toBeNull();
  expect([host.textContent?.includes('Wrong'), host.textContent?.includes('Help')]).toEqual([
    true,
    false,
  ]);
});

test('elsewhere the name above a field, its icon and its edge lead into it', async () => {
  render(onPage(<Form prefixIcon={search} />, { surface: 'desktop' }));
  const input = page.getByRole('textbox', { name: 'Address' });
  // The first place is the name above the field, the second the fieldset that draws its edge.
  const places = [page.getByText('Address'), page.elementLocator(host.querySelector('fieldset')!)];
  for (const place of places) {
    // Takes the focus away first, so that each place has to bring it back by itself.
    await userEvent.click(page.getByRole('button', { name: 'Clear' }));
    // Aims near the upper left corner, and force lets the click go ahead even if another element
    // covers that spot.
    await userEvent.click(place, { position: { x: 20, y: 8 }, force: true });
    await expect.element(input).toHaveFocus();
  }
});
