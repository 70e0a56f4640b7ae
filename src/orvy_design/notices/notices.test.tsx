/*
 * Tests the notices and the snack bars in a real browser, from the press of a button to what is on
 * the screen. Notices go through the shared queue, which `Tell` fills and the overlay shows; snack
 * bars need a `SnackBarHost` around the component that calls the hook. Positions are measured in a
 * window 540 px high.
 */
import { useState } from 'react';
import { flushSync } from 'react-dom';
import { afterEach, expect, test, vi } from 'vitest';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import { appNotificationsProvider } from '../../core/notifications/app_notification_queue.ts';
import { useProviders } from '../../platform/providers/react.tsx';
import { testRoot } from '../../platform/testing/test_root.ts';
import { FilledButton } from '../controls/button.tsx';
import { onPage } from '../testing/on_page.tsx';
import { AppNotificationOverlay } from './app_notification_overlay.tsx';
import { SnackBarHost } from './snack_bar_host.tsx';
import { useAppSnackBar, useSnackBarInset } from './use_app_snack_bar.ts';

const { host, render } = testRoot();

// Runs even after a failed test, so that fake timers don't leak into the next one.
afterEach(() => void vi.useRealTimers());

/**
 * `flushSync` has React render before the next line, so the result can be checked without waiting.
 * A label that no button has does nothing here and shows up only in a later expectation.
 */
const press = (label: string) =>
  flushSync(() =>
    [...host.querySelectorAll('button')].find((button) => button.textContent === label)?.click(),
  );

function Tell() {
  const queue = useProviders().read(appNotificationsProvider.notifier);
  // The message is built from the texts of the current language, which lets the first test see
  // that `fr` reaches the card.
  const tell = (id: string) =>
    queue.show({ id, kind: 'error', title: id, messageBuilder: ({ common }) => common.retry });
  return (
    <FilledButton onPressed={() => ['a', 'b', 'c', 'd', 'e'].forEach(tell)}>tell</FilledButton>
  );
}

const cards = () => [...host.querySelectorAll('section')];

// The number is where the outermost card ends, from the top of the window: 500 leaves 40 px below
// it on `tv`, 444 leaves 96 px on `mobile`.
test.each<[AppSurface, 'top' | 'bottom', number]>([
  ['tv', 'bottom', 500],
  ['mobile', 'bottom', 444],
  ['desktop', 'top', 96],
])(
  'on %s the newest four notices end at the %s, in the app’s language',
  async (surface, end, at) => {
    const overlay = <AppNotificationOverlay key="overlay" surface={surface} />;
    render(onPage([<Tell key="tell" />, overlay], { surface, language: 'fr' }));
    press('tell');
    // Five are told and four remain: `a`, the oldest, is gone, and the newest comes first.
    const texts = ['e', 'd', 'c', 'b'].map((id) => `${id}Réessayer`);
    expect(cards().map(({ textContent }) => textContent)).toEqual(texts);
    // The stack grows away from its edge, so the card to measure is the first one at the top and
    // the last one at the bottom.
    const outermost = () => cards().at(end === 'top' ? 0 : -1);
    await expect.poll(() => outermost()?.getBoundingClientRect()[end]).toBe(at);
  },
);

test('a notice goes when a finger pushes it up, not when it only touches it', async () => {
  render(
    onPage([<Tell key="tell" />, <AppNotificationOverlay key="overlay" surface="mobile" />], {
      surface: 'mobile',
    }),
  );
  press('tell');
  const push = (distance: number) => {
    const card = cards()[0]!;
    const at = (type: string, clientY: number) =>
      card.dispatchEvent(
        new PointerEvent(type, { clientY, isPrimary: true, bubbles: true, pointerType: 'touch' }),
      );
    // Upwards is towards smaller values: a push of 80 goes from 200 to 120.
    at('pointerdown', 200);
    at('pointermove', 200 - distance);
    at('pointerup', 200 - distance);
  };
  // Four pixels are still a touch, so all four cards stay.
  push(4);
  expect(cards()).toHaveLength(4);
  push(80);
  // The first letter of a card is its id. Only `e`, the card that was pushed, has gone, and `a`
  // doesn't come back to fill the gap.
  await expect
    .poll(() => cards().map(({ textContent }) => textContent?.[0]))
    .toEqual(['d', 'c', 'b']);
});

test('one snack bar at a time stays 4 s, or 6 s when there is something to do', () => {
  const undo = vi.fn<() => void>();
  const Page = () => {
    const showAppSnackBar = useAppSnackBar();
    const action = { actionLabel: 'Undo', onAction: undo };
    return (
      <>
        <FilledButton onPressed={() => showAppSnackBar('Saved')}>save</FilledButton>
        <FilledButton onPressed={() => showAppSnackBar('Gone', action)}>remove</FilledButton>
      </>
    );
  };
  // A bar that is on its way out may still be in the document, marked `inert`, and doesn't count
  // as shown.
  const shown = () =>
    [...host.querySelectorAll('[role="status"]:not([inert])')].map((bar) => bar.textContent);
  // Only the timeouts are faked; everything else in the browser keeps its real clock.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  render(
    onPage(
      <SnackBarHost>
        <Page />
      </SnackBarHost>,
      { surface: 'desktop' },
    ),
  );
  press('save');
  vi.advanceTimersByTime(3999);
  expect(shown()).toEqual(['Saved']);
  // The 4000th millisecond ends the bar, and `flushSync` renders that before the check.
  flushSync(() => vi.advanceTimersByTime(1));
  expect(shown()).toEqual([]);
  press('save');
  // Replaces `Saved` at once instead of queueing behind it, and its own time starts here: it is
  // still there after 5999 ms.
  press('remove');
  vi.advanceTimersByTime(5999);
  expect(shown()).toEqual(['GoneUndo']);
  // Pressing the action runs it once and also closes the bar, before its 6 s are over.
  press('Undo');
  expect(undo).toHaveBeenCalledOnce();
  expect(shown()).toEqual([]);
});

test('on a phone a snack bar floats over the bar of the shell, also when that returns', async () => {
  const Page = () => {
    const showAppSnackBar = useAppSnackBar();
    return <FilledButton onPressed={() => showAppSnackBar('Saved')}>save</FilledButton>;
  };
  const Shell = () => {
    // None while a keyboard is open.
    const [bottomInset, setBottomInset] = useState(0);
    // Tells the host how much room the shell's bar takes at the bottom.
    useSnackBarInset(bottomInset);
    return (
      <>
        <Page />
        <FilledButton onPressed={() => setBottomInset(82)}>close the keyboard</FilledButton>
      </>
    );
  };
  render(
    onPage(
      <SnackBarHost>
        <Shell />
      </SnackBarHost>,
      { surface: 'mobile' },
    ),
  );
  press('save');
  const bar = () => host.querySelector('[role="status"]')?.getBoundingClientRect();
  // With no inset the bar keeps 12 px from the edge of the window and ends at 528.
  await expect.poll(() => bar()?.bottom).toBe(540 - 12);
  // The bar is already showing when the inset changes from 0 to 82, so it has to move up, to 446,
  // rather than only start there the next time.
  press('close the keyboard');
  await expect.poll(() => bar()?.bottom).toBe(540 - 12 - 82);
});
