/*
 * Follows the focus through a group of buttons, out of it again, and past the removal of the one
 * that had it.
 */
import { expect, it, vi } from 'vitest';
import { testRoot } from '../../platform/testing/test_root.ts';
import { FocusWithinBuilder } from './focus_within_builder.tsx';

const { host, render } = testRoot();

it('notices that the focus left, also when its element was removed', async () => {
  const onFocusChange = vi.fn<(hasFocus: boolean) => void>();
  // Drawing again with fewer names removes those buttons while the builder itself stays mounted.
  const draw = (inside: readonly string[]) =>
    render(
      <>
        <FocusWithinBuilder onFocusChange={onFocusChange}>
          {(hasFocus) => [
            <output key="state">{String(hasFocus)}</output>,
            ...inside.map((name) => <button key={name} id={name} />),
          ]}
        </FocusWithinBuilder>
        <button id="outside" />
      </>,
    );
  const state = () => host.querySelector('output')?.textContent;
  const focus = (id: string) => host.querySelector<HTMLElement>(`#${id}`)?.focus();
  draw(['first', 'second']);
  await expect.poll(state).toBe('false');
  focus('first');
  focus('second');
  await expect.poll(state).toBe('true');
  // "second" has the focus at this moment and is taken out of the page with it.
  draw(['first']);
  await expect.poll(() => host.querySelector('#second')).toBeNull();
  focus('outside');
  await expect.poll(state).toBe('false');
  // Moving from "first" to "second" stays inside and reports nothing, so one entry and one exit
  // are all.
  expect(onFocusChange.mock.calls).toEqual([[true], [false]]);
});
