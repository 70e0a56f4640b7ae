/*
 * Plays through the Simkl settings page in a browser, against a made-up API and a clock that the
 * tests move. Each test calls open() first, which builds new time and a new api and renders the
 * page with them. Later a test swaps single methods on that same api object, so the page meets the
 * new answer at its next call. time.pass() then moves the countdown and the polling forward.
 */
import { useEffect } from 'react';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { accountBootstrapProvider } from '../../../account/auth/account_bootstrap.ts';
import type { AccountBootstrap } from '../../../account/auth/read_account_bootstrap.ts';
import { type SimklApi, simklApiProvider } from '../../../account/simkl/simkl_api.ts';
import type { SimklConnection } from '../../../account/simkl/simkl_connection.ts';
import { OrvyApiException } from '../../../core/backend/orvy_api_exception.ts';
import type { AppSurface } from '../../../core/environment/app_surface.ts';
import { hostProvider } from '../../../core/environment/host_provider.ts';
import { appSurfaceProvider } from '../../../core/environment/surface_detection.ts';
import { FakeTime } from '../../../core/environment/testing/fake_time.ts';
import { isSignedInProvider } from '../../../core/session/is_signed_in.ts';
import { SnackBarHost } from '../../../orvy_design/notices/snack_bar_host.tsx';
import { onPage } from '../../../orvy_design/testing/on_page.tsx';
import type { Host } from '../../../platform/host/host.ts';
import type { Router } from '../../../platform/navigator/router.ts';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import { AsyncValue, overrideValue } from '../../../platform/providers/providers.ts';
import { testRoot } from '../../../platform/testing/test_root.ts';
import { SimklSettingsPage } from './simkl_settings_page.tsx';

const { render } = testRoot();

const features = {
  scrobbling: true,
  historyImport: false,
  historyExport: false,
  playbackImport: false,
  watchlist: false,
  ratings: false,
};
const link: SimklConnection = { userName: 'anna', features, isLegacy: true, needsReauth: false };

let time: FakeTime;
/**
 * Partial, so that a test supplies just the methods its path calls. One that is not set is
 * undefined, and calling it would throw.
 */
let api: { [Name in keyof SimklApi]?: SimklApi[Name] };

/**
 * Shared by the tests of this file and not emptied between them, so a check looks at the last
 * entry and not at the length.
 */
const copied: string[] = [];
const host = { device: { writeClipboard: async (text: string) => void copied.push(text) } };

let router: Router;
/**
 * Lies inside the rendered tree because useRouter is a hook, and hands the router out to tests
 * that have to put a layer over the page.
 */
function KeepRouter() {
  const ownRouter = useRouter();
  // The void matters: without it the effect would return the router, and React takes a returned
  // value for a cleanup function.
  useEffect(() => void (router = ownRouter), [ownRouter]);
  return null;
}

/**
 * Without a connection the page starts unlinked. The surface goes both to the provider and to
 * onPage, which have to agree.
 */
function open(connection?: SimklConnection, surface: AppSurface = 'tv'): void {
  time = new FakeTime();
  api = {
    connection: async () => connection,
    startPin: async () => ({
      userCode: '12345',
      verificationUrl: 'https://simkl.test/pin',
      expiresInS: 65,
    }),
    // No connection in the answer means that the code has not been typed yet, so by default a PIN
    // goes on waiting.
    pollPin: async () => undefined,
    syncCheck: async () => 0,
  };
  const bootstrap = {} as AccountBootstrap;
  const overrides = [
    ...time.overrides,
    overrideValue(simklApiProvider, api as SimklApi),
    overrideValue(accountBootstrapProvider, AsyncValue.data(bootstrap)),
    overrideValue(isSignedInProvider, true),
    overrideValue(appSurfaceProvider, surface),
    overrideValue(hostProvider, host as unknown as Host),
  ];
  const withNotices = (
    <SnackBarHost>
      <SimklSettingsPage />
      <KeepRouter />
    </SnackBarHost>
  );
  render(onPage(withNotices, { surface, overrides }));
}
const press = (name: string | RegExp) => userEvent.click(page.getByRole('button', { name }));
/**
 * Asks once and gives null when there is no such button, so it can prove that a row is missing,
 * where press would wait for it.
 */
const row = (name: string) => page.getByRole('button', { name }).query();

test('a PIN that nobody types gives way to what stood there before', async () => {
  open(link);
  await press('Reconnect Simkl');
  await expect.element(page.getByText('Waiting… (01:05)')).toBeVisible();
  // 65 seconds less 64 leave one, which shows that the panel stays up to the very end and gives
  // way only with the next second.
  await time.pass(64_000);
  await expect.element(page.getByText('Waiting… (00:01)')).toBeVisible();
  await time.pass(1000);
  await expect.element(page.getByText('Connected (legacy sign-in)')).toBeVisible();
  // Neither the countdown nor the polling may leave a timer behind once the PIN has run out.
  expect(time.delaysMs).toEqual([]);
});

test('a PIN that is typed in its last seconds connects', async () => {
  open();
  // Its end is no time for a poll.
  api.startPin = async () => ({ userCode: '12345', verificationUrl: '', expiresInS: 12 });
  await press(/^Connect Simkl/);
  await expect.element(page.getByText('Waiting… (00:12)')).toBeVisible();
  // For 11 of the 12 seconds the answer is still "not typed". The link is there only for the last
  // second, so it has to be found as the PIN ends.
  await time.pass(11_000);
  api.pollPin = async () => link;
  // Nothing to export and nothing to import takes the greeting straight to its last step.
  api.syncPreview = async () => ({ orvyCompleted: 0, simklCompleted: 0 });
  await time.pass(1000);
  await expect.element(page.getByText('Simkl connected')).toBeVisible();
});

test('who connects Simkl while something lies over its page is greeted afterwards', async () => {
  open();
  await press(/^Connect Simkl/);
  await expect.element(page.getByText('12345')).toBeVisible();
  let leaveFilm = (): void => undefined;
  // The close function is kept outside, so that the test decides when the layer goes away.
  void router.showLayer((close) => {
    leaveFilm = close;
    return <p>A film</p>;
  });
  api.pollPin = async () => link;
  api.syncPreview = async () => ({ orvyCompleted: 0, simklCompleted: 0 });
  await time.pass(5000);
  // In the document but not necessarily visible, because the film still lies over the page.
  await expect.element(page.getByText(/^Connected/)).toBeInTheDocument();
  // Checked after the connection has arrived. Before that, a missing greeting would prove nothing.
  expect(page.getByText('Simkl connected').query()).toBeNull();
  leaveFilm();
  await expect.element(page.getByText('Simkl connected')).toBeVisible();
});

test('on a TV a link that has to be renewed shows so, above the row that does it', async () => {
  open({ ...link, needsReauth: true });
  // The row takes the focus, and the next check makes sure that the message above it has not been
  // scrolled out of sight by that.
  await expect.element(page.getByRole('button', { name: 'Reconnect Simkl' })).toHaveFocus();
  await expect.element(page.getByText('Reconnection needed')).toBeInViewport();
});

// Each case gives the known link, the button that starts the PIN, and whether Cancel is there
// after the refusal. Without an earlier link there is nothing to go back to.
test.each([
  [undefined, 'Connect Simkl', false],
  [link, 'Reconnect Simkl', true],
])('a refused code can be replaced, and a reconnection be left', async (known, name, canLeave) => {
  open(known);
  await press(name);
  await expect.element(page.getByText('12345')).toBeVisible();
  // Set once the code is visible, so that starting the PIN succeeds and a poll is what gets
  // refused.
  api.pollPin = async () => {
    throw new OrvyApiException('VALIDATION_ERROR', 'Refused', { status: 400 });
  };
  await time.pass(5000);
  await expect.element(page.getByText(/^Simkl did not accept this code/)).toBeVisible();
  await expect.element(page.getByRole('button', { name: 'Retry' })).toHaveFocus();
  expect(row('Cancel') !== null).toBe(canLeave);
});

// The second value says whether a notice comes along with the green: on mobile it does, on desktop
// it doesn't.
test.each<[AppSurface, boolean]>([
  ['mobile', true],
  ['desktop', false],
])('on %s a copied code is green for two seconds, with a notice: %s', async (surface, isTold) => {
  open(undefined, surface);
  await press(/^Connect Simkl/);
  const code = page.getByRole('button', { name: '12345' });
  await userEvent.click(code);
  // The mark is read from the element that holds the text, while the click goes to the button.
  const frame = page.getByText('12345');
  await expect.element(frame).toHaveAttribute('data-copied', 'true');
  expect(copied.at(-1)).toBe('12345');
  expect(page.getByText('Code copied').query() !== null).toBe(isTold);
  await time.pass(2000);
  await expect.element(frame).toHaveAttribute('data-copied', 'false');
});

test('an import runs once at a time, an export beside it; both say what they brought', async () => {
  open(link);
  let answer: (count: number) => void = () => undefined;
  // The promise stays open until the test calls answer, which keeps the import running for as long
  // as the presses below need.
  const importHistory = vi.fn(() => new Promise<number>((resolve) => (answer = resolve)));
  Object.assign(api, { importHistory, exportHistory: async () => 2 });
  await press(/^Import from Simkl/);
  // Falls into the running import and has to come to nothing. The count of calls further down
  // proves it.
  await press(/^Import from Simkl/);
  await press(/^Export to Simkl/);
  // The import is still open here, so the export can't have waited for it.
  await expect.element(page.getByText('2 items sent to Simkl')).toBeVisible();
  answer(0);
  await expect.element(page.getByText('Nothing new to import')).toBeVisible();
  expect(importHistory).toHaveBeenCalledOnce();
  // Holds for one call. That this press reaches the API at all also shows that the row was
  // released after the first import.
  importHistory.mockRejectedValueOnce(new OrvyApiException('RATE_LIMITED', 'Later'));
  await press(/^Import from Simkl/);
  await expect.element(page.getByText(/^Too many attempts/)).toBeVisible();
});
