import { createRoot } from 'react-dom/client';
import { afterEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { HostConnectionState } from './connect_host.ts';
import { ConnectionNotice } from './connection_notice.tsx';

const root = createRoot(document.body.appendChild(document.createElement('div')));

afterEach(() => root.render(null));

test('says what became of the connection, and takes it back by the remote', async () => {
  let changed: ((state: HostConnectionState) => void) | undefined;
  const connection = {
    state: 'connected' as HostConnectionState,
    // Keeps a single listener, which `change` calls.
    listen(listener: (state: HostConnectionState) => void) {
      changed = listener;
      return () => undefined;
    },
  };
  // The state is set before the listener runs, because the notice reads `connection.state` and
  // ignores the argument.
  const change = (state: HostConnectionState): void => {
    connection.state = state;
    changed?.(state);
  };
  const useHere = vi.fn<() => void>();
  const play = vi.fn<() => void>();
  const anyKey = vi.fn<() => void>();
  const lightUp = vi.fn<() => void>();
  window.addEventListener('keydown', anyKey);
  root.render(
    <ConnectionNotice connection={connection} language="fr" onUseHere={useHere}>
      <button onClick={play} onFocus={lightUp}>
        Play
      </button>
    </ConnectionNotice>,
  );
  const beneath = page.getByText('Play');
  await expect.element(beneath).toBeVisible();
  (beneath.element() as HTMLElement).focus();

  change('lost');
  await expect.element(page.getByRole('alertdialog', { name: 'Connexion perdue' })).toBeVisible();
  await userEvent.keyboard('{Enter}{Escape}');
  change('takenOver');
  await expect.element(page.getByRole('button', { name: 'Utiliser ici' })).toHaveFocus();
  await userEvent.keyboard('{Enter}');
  expect(useHere).toHaveBeenCalledOnce();
  // The keys reached neither the button beneath nor the window.
  expect([play, anyKey].map(({ mock }) => mock.calls.length)).toEqual([0, 0]);

  change('connected');
  await expect.element(page.getByRole('alertdialog')).not.toBeInTheDocument();
  await expect.element(beneath).toHaveFocus();
  // Once for the focus given by hand, once when the notice gave it back.
  expect(lightUp).toHaveBeenCalledTimes(2);
  window.removeEventListener('keydown', anyKey);
});
