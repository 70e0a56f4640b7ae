/*
 * Drives the TV shell in a real browser with remote keys and router calls, and reads the result
 * from the focused element. Each test gets a fresh router at /home, whose shell route puts the
 * pages inside the navigation shell. Cards that vanish when pressed and pages whose content comes
 * on demand create the moments in which focus could get lost. Focus settles over several frames
 * and timers, so the tests poll for it, or pause first where nothing more may happen.
 */
import home from '@material-symbols/svg-400/rounded/home.svg';
import live from '@material-symbols/svg-400/rounded/live_tv.svg';
import { type ReactNode, useEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { beforeEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { NavigatorView } from '../../../platform/navigator/navigator_view.tsx';
import { instantKind } from '../../../platform/navigator/page.ts';
import { Router } from '../../../platform/navigator/router.ts';
import { useRouterState } from '../../../platform/navigator/use_page.ts';
import { testRoot } from '../../../platform/testing/test_root.ts';
import { TvFocusScope } from '../../../tv_focus/scope/tv_focus_scope.tsx';
import { TvPageFocusable } from '../../../tv_focus/tv_page_focusable.tsx';
import { ThemeScope } from '../../theme/theme_scope.tsx';
import { TvNavigationShell } from './tv_navigation_shell.tsx';

const { host, render } = testRoot();
/**
 * Replaced before each test; the shell's destinations read it when pressed, so they reach the
 * router of the running test.
 */
let router: Router;

// The page constants used here are declared further down, which works because this callback runs
// after the whole module has been evaluated.
beforeEach(() => {
  // A fixed size makes the measured widths repeatable, and three cards of 100 pixels fit into the
  // 540 of height.
  host.style.cssText = 'position: fixed; inset: 0; width: 960px; height: 540px';
  router = new Router({
    routes: [
      {
        shell: (_, pages) => <Shell>{pages}</Shell>,
        routes: [page('/home'), page('/live'), page('/details'), latePage, waitingPage],
      },
    ],
    initialLocation: '/home',
    errorPage: () => ({ kind: instantKind, content: null }),
  });
  render(
    <ThemeScope isTvLayout>
      <TvFocusScope isTv>
        <NavigatorView router={router} />
      </TvFocusScope>
    </ThemeScope>,
  );
});

const page = (path: string) => ({
  path,
  page: () => ({ kind: instantKind, content: <Cards path={path} /> }),
});

/**
 * Set by LateCards once it is mounted; until then a call does nothing.
 */
let showLatePage = () => {};

/** Its code takes as long to load as the test wants. */
function LateCards({ children }: { children?: ReactNode }) {
  const [isThere, setIsThere] = useState(false);
  useEffect(() => {
    showLatePage = () => setIsThere(true);
  }, []);
  // Without children the page stays empty until it is shown, which is how /late differs from
  // /waiting.
  return isThere ? <Cards path="/late" /> : children;
}

const latePage = {
  path: '/late',
  page: () => ({ kind: instantKind, content: <LateCards /> }),
};

/**
 * Has something to focus from the start, but that element is replaced by the cards of /late when
 * the page is shown.
 */
const waitingPage = {
  path: '/waiting',
  page: () => ({
    kind: instantKind,
    content: (
      <LateCards>
        <TvPageFocusable label="/waiting 1" borderRadius={0}>
          <div style={{ height: 100 }} />
        </TvPageFocusable>
      </LateCards>
    ),
  }),
};

function Shell({ children }: { children: ReactNode }) {
  const { path } = useRouterState();
  const destination = (label: string, icon: string) => ({
    label,
    icon,
    isSelected: path === label,
    onSelect: () => router.go(label),
  });
  return (
    <TvNavigationShell
      location={path}
      isBare={false}
      destinations={[destination('/home', home), destination('/live', live)]}
    >
      {children}
    </TvNavigationShell>
  );
}

/** Three cards below each other; pressing one takes it away. */
function Cards({ path }: { path: string }) {
  // Cards are keyed by number, so taking away 2 leaves the elements of 1 and 3 in place and a
  // focus on them intact.
  const [numbers, setNumbers] = useState([1, 2, 3]);
  return numbers.map((number) => (
    <TvPageFocusable
      key={number}
      label={`${path} ${number}`}
      borderRadius={0}
      onSelect={() => setNumbers(numbers.filter((one) => one !== number))}
    >
      <div style={{ height: 100 }}>{number}</div>
    </TvPageFocusable>
  ));
}

/**
 * Undefined while the focus is on something without a focus id, such as the body.
 */
const focused = () => (document.activeElement as HTMLElement).dataset['focusId'];
const has = (label: string) => expect.poll(focused).toBe(label);
/** Longer than any frame or timer that the shell waits for. */
const pause = () => new Promise((resolve) => void setTimeout(resolve, 500));
const rail = () => host.querySelector('nav')!;

test('the rail widens over the page, and leads into the page that is chosen', async () => {
  await has('/home 1');
  await userEvent.keyboard('{ArrowDown}{ArrowLeft}');
  await has('rail:/home');
  await expect.poll(() => rail().offsetWidth).toBe(268);
  // The rail is 268 wide by now, yet the card still begins at 80, the narrow rail's width: the
  // page is covered, not pushed aside.
  expect(host.querySelector('[data-focus-id="/home 1"]')!.getBoundingClientRect().left).toBe(80);

  // Home is already open, so the location does not change; the press alone has to lead back to
  // card 2.
  await userEvent.keyboard('{Enter}');
  await has('/home 2');
  await expect.poll(() => rail().offsetWidth).toBe(80);

  await userEvent.keyboard('{ArrowLeft}{ArrowDown}{Enter}');
  await has('/live 1');
  await userEvent.keyboard('{ArrowLeft}');
  await has('rail:/live');

  // No destination belongs to /details, so this shows where the rail is entered when the open page
  // is not one of its own.
  void router.push('/details');
  await has('/details 1');
  await userEvent.keyboard('{ArrowLeft}');
  await has('rail:/live');
});

test('a page that was covered gives the focus back to the element that had it', async () => {
  await has('/home 1');
  await userEvent.keyboard('{ArrowDown}{ArrowDown}');
  void router.push('/details');
  await has('/details 1');
  // Moving on in the covering page makes sure that card 3 is remembered for /home by itself.
  await userEvent.keyboard('{ArrowDown}');
  router.pop();
  await has('/home 3');
});

test.each(['/live', '/waiting'])(
  'whoever leaves %s for the rail as soon as it has the focus stays there',
  async (path) => {
    await has('/home 1');
    const leave = () => {
      // Waits for the first card of the new page; the focus may pass through other elements
      // before.
      if (focused() !== `${path} 1`) return;
      host.removeEventListener('focusin', leave);
      const key = new KeyboardEvent('keydown', { key: 'ArrowLeft', bubbles: true });
      // A microtask runs after the script that set the focus has finished but before the next
      // frame, so the arrow comes while the shell may still be restoring.
      queueMicrotask(() => {
        // React has to swap the content at once, so that on /waiting the element that was just
        // left is gone before the shell's next look.
        document.activeElement?.dispatchEvent(key);
        // What had the focus makes way for the page itself.
        flushSync(showLatePage);
      });
    };
    host.addEventListener('focusin', leave);
    router.go(path);
    // Which destination gets the focus does not matter here, but it must still be the same one
    // after the pause.
    await expect.poll(focused).toMatch(/^rail:/);
    const place = focused();
    await pause();
    expect(focused()).toBe(place);
  },
);

test('a focus that got lost is found again', async () => {
  await has('/home 1');
  // Pressing takes the focused card away: after 2 goes the focus is expected on 3, after 3 on 1,
  // and after the last one in the rail.
  await userEvent.keyboard('{ArrowDown}{Enter}');
  await has('/home 3');
  await userEvent.keyboard('{Enter}');
  await has('/home 1');
  await userEvent.keyboard('{Enter}');
  await has('rail:/home');
  router.go('/live');
  await has('/live 1');
  // Here the element stays and merely loses the focus, so the shell has to notice the loss and
  // bring it back.
  (document.activeElement as HTMLElement).blur();
  await has('/live 1');
});

test('a page that comes late takes the focus, unless the remote has moved on in the rail', async () => {
  const goLate = async () => {
    await userEvent.keyboard('{ArrowLeft}');
    await has('rail:/home');
    router.go('/late');
    // Half a second with an empty page shows that the shell goes on waiting for content instead of
    // giving up early.
    await pause();
  };
  await has('/home 1');
  await goLate();
  showLatePage();
  await has('/late 1');

  router.go('/home');
  await has('/home 1');
  await goLate();
  // Moving within the rail while the page is still empty ends the wait, so content that comes
  // later must not pull the focus away.
  await userEvent.keyboard('{ArrowDown}');
  await has('rail:/live');
  showLatePage();
  await pause();
  expect(focused()).toBe('rail:/live');
  await userEvent.keyboard('{ArrowRight}');
  await has('/late 1');
});
