/*
 * Checks which back gestures reach two nested scopes, and when they must reach neither. Each test
 * starts from a fresh mock and a page that has already taken the focus.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { nextFrame } from '../../../platform/testing/next_frame.ts';
import { testRoot } from '../../../platform/testing/test_root.ts';
import { BackNavigationScope } from './back_navigation_scope.tsx';

const { host, render } = testRoot();
const onBack = vi.fn<(scope: string) => void>();

beforeEach(async () => {
  onBack.mockReset();
  render(
    <>
      <input id="outside" />
      <div id="page">
        <BackNavigationScope onBack={() => onBack('outer')}>
          <BackNavigationScope onBack={() => onBack('inner')}>
            <input id="inside" />
          </BackNavigationScope>
        </BackNavigationScope>
      </div>
    </>,
  );
  // A scope takes the focus only after a frame. Keys sent sooner would test a page that is not
  // ready yet.
  await nextFrame();
  await expect.poll(() => host.querySelector('#page')?.contains(document.activeElement)).toBe(true);
});

const find = (id: string) => host.querySelector<HTMLElement>(`#${id}`)!;
const pressSideButton = (id: string) =>
  find(id).dispatchEvent(
    new MouseEvent('mousedown', { button: 3, bubbles: true, cancelable: true }),
  );

it('hears its keys from the start, and the innermost takes them', async () => {
  // Escape and Alt with the arrow count, the bare arrow does not. With the Escape and the button
  // below that makes four calls, all of them for the inner scope.
  await userEvent.keyboard('{Escape}{Alt>}{ArrowLeft}{/Alt}{ArrowLeft}');
  find('inside').focus();
  await userEvent.keyboard('{Escape}');
  pressSideButton('inside');
  expect(onBack.mock.calls).toEqual([['inner'], ['inner'], ['inner'], ['inner']]);
});

it('leaves Escape to a field outside, and does nothing while another page covers it', async () => {
  find('outside').focus();
  await userEvent.keyboard('{Escape}');
  find('page').inert = true;
  // The focus falls back to the body, which contains the scope, so now only `inert` keeps the key
  // from it.
  find('outside').blur();
  await userEvent.keyboard('{Escape}');
  pressSideButton('outside');
  expect(onBack).not.toHaveBeenCalled();
});
