/*
 * Renders NavigatorView with a live Router in a browser and checks what people meet there: focus,
 * scroll position, typed text, transitions and layers. Each test calls show, which builds the
 * router and renders it, then navigates and polls until the views have followed. The test pages
 * report from their effects into module-level collections, and the tests read animations and
 * coverings from there by page name. These are emptied before each test, except for the set of
 * known pages.
 */
import type { CDPSession } from '@vitest/browser-playwright';
import { motion } from 'motion/react';
import { StrictMode, useEffect, useRef } from 'react';
import type { ReactNode } from 'react';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { cdp, page, userEvent } from 'vitest/browser';
import type { ReadableAnimation } from '../animation/animation.ts';
import { testRoot } from '../testing/test_root.ts';
import type { MountedPage } from './mounted_page.ts';
import { NavigatorView } from './navigator_view.tsx';
import { isOutOfReach } from './out_of_reach.ts';
import { instantKind } from './page.ts';
import type { PageKind, TransitionProps } from './page.ts';
import { Router } from './router.ts';
import { useIsPageInTransition, useIsTopPage, usePage, useRouterState } from './use_page.ts';

/**
 * Tests that catch a page midway must see it by polling within this time.
 */
const DURATION_MS = 200;

const fadeKind: PageKind = { name: 'fade', durationMs: DURATION_MS, transition: Fade };

/**
 * The outer element follows the page's own way in, the inner one that of the page above. A
 * covering value of 1 thus ends up as one pixel of shift on the direct parent of the page's
 * section.
 */
function Fade({ animation, covering, children }: TransitionProps) {
  return (
    <motion.div style={{ opacity: animation.value, height: '100%' }}>
      <motion.div style={{ x: covering.value, height: '100%' }}>{children}</motion.div>
    </motion.div>
  );
}

/** Shows its name and query, whether it is on top, a field, and something to scroll. */
function TestPage({ name }: { name: string }) {
  const state = useRouterState();
  const isTop = useIsTopPage();
  const isMoving = useIsPageInTransition();
  // Without a dependency list this runs after every render, so the same line can come several
  // times in a row. Tests may rely on the order and the last entry, not on how many there are.
  useEffect(() => void transitions.push(`${name} ${isMoving ? 'moves' : 'rests'}`));
  const around = usePage();
  const mounts = useRef(0);
  useEffect(() => {
    mounts.current++;
    // The entry stays when the page unmounts, so a test can still read the status of a page that
    // has left. A later page of the same name takes its place.
    if (around) animations.set(name, around.animation);
    if (around) knownPages.add(around);
    if (around) coverings.set(name, around.covering);
  }, [around, name]);
  return (
    <section data-testid={name} data-top={isTop} style={{ height: '100%', overflow: 'auto' }}>
      <input aria-label={name} />
      <output>{state.query['q']}</output>
      <div style={{ height: 3000 }} />
    </section>
  );
}

const animations = new Map<string, ReadableAnimation>();
const coverings = new Map<string, ReadableAnimation>();
/**
 * Holds the pages strongly across all tests, so an element that a closed page still refers to
 * could not be collected.
 */
const knownPages = new Set<MountedPage>();
const transitions: string[] = [];
const { host, render } = testRoot();

/**
 * Every page gets the same kind, also the error page. Home, search and details share the shell's
 * inner stack; profiles has its route outside and so covers the shell as a whole.
 */
function show(kind: PageKind = fadeKind): Router {
  const route = (name: string) => ({
    path: `/${name}`,
    page: () => ({ kind, content: <TestPage name={name} /> }),
  });
  const router = new Router({
    initialLocation: '/home',
    errorPage: () => ({ kind, content: 'Nothing here' }),
    routes: [
      {
        shell: (state, child) => (
          <>
            <nav>{state.path}</nav>
            <div style={{ height: 400 }}>{child}</div>
          </>
        ),
        routes: [route('home'), route('search'), route('details')],
      },
      route('profiles'),
    ],
  });
  host.style.height = '500px';
  render(
    <StrictMode>
      <NavigatorView router={router} />
    </StrictMode>,
  );
  return router;
}

const view = (name: string) => document.querySelector<HTMLElement>(`[data-testid="${name}"]`);
const field = (name: string) => page.getByLabelText(name, { exact: true });
/**
 * A closed page stays in the DOM until its way out has ended, hence the polling.
 */
const isGone = (name: string) => expect.poll(() => view(name)).toBeNull();
/**
 * A page that has not mounted yet has no animation here; that gives undefined, and the polling
 * goes on.
 */
const settles = (name: string) => expect.poll(() => animations.get(name)?.status).toBe('completed');

/**
 * Small on purpose of the tap test: centred in the window, it leaves the corner at 5, 5 free.
 */
const dialog = (choose: (value: string) => void): ReactNode => (
  <div style={{ width: 100, height: 50 }}>
    <button onClick={() => choose('yes')}>Yes</button>
  </div>
);

// Otherwise settles could find the completed animation of a page from the test before and return
// at once.
beforeEach(() => {
  animations.clear();
  coverings.clear();
  transitions.length = 0;
});

describe('a covered page', () => {
  it.each([
    ['is inert', fadeKind],
    ['is only marked', { ...fadeKind, onlyMarksBelow: true }],
  ])(
    'that %s keeps text, scroll and focus, and nobody reaches or paints it',
    async (_how, kind) => {
      const router = show(kind);
      await userEvent.fill(field('home'), 'half a word');
      // The node itself is kept, to prove later that the same element comes back and not a new one
      // with the same content.
      const home = view('home')!;
      home.scrollTop = 120;
      const result = router.push('/details');
      await settles('details');
      // True for both kinds: one page is inert, the other carries the mark.
      expect(isOutOfReach(home)).toBe(true);
      expect(home.checkVisibility()).toBe(false);
      expect(home.dataset['top']).toBe('false');
      // Must have no effect. The focus stays on the frame of the details page, which took it
      // because no element inside had been remembered.
      (field('home').element() as HTMLElement).focus();
      expect(document.activeElement).toBe(view('details')!.closest('[tabindex]'));
      await userEvent.keyboard('{Tab}');
      expect(document.activeElement).toBe(field('details').element());

      router.pop('done');
      expect(await result).toBe('done');
      await isGone('details');
      expect(view('home')).toBe(home);
      expect(home.scrollTop).toBe(120);
      expect(home.dataset['top']).toBe('true');
      expect(document.activeElement).toBe(field('home').element());
      await expect.element(field('home')).toHaveValue('half a word');
    },
  );

  // Profiles lands in the outer stack, so what it covers is the shell with home still inside it.
  it('gets the focus back from a page over the whole shell', async () => {
    const router = show(instantKind);
    await userEvent.click(field('home'));
    void router.push('/profiles');
    await userEvent.click(field('profiles'));
    router.pop();
    await expect.poll(() => document.activeElement).toBe(field('home').element());
  });
});

it('keeps no element of closed pages, however long somebody knows them', async () => {
  const router = show(instantKind);
  const fields: WeakRef<Element>[] = [];
  for (let opened = 0; opened < 5; opened++) {
    void router.push('/details');
    await expect.poll(() => view('details') !== null).toBe(true);
    view('details')!.querySelector('input')!.focus();
    // A weak reference, so that the test does not itself keep the element alive.
    fields.push(new WeakRef(document.activeElement!));
    router.pop();
    await isGone('details');
  }
  // Home and five details pages make at least six against five fields. This proves that the closed
  // pages are still held, without which the count below would say nothing.
  expect(knownPages.size).toBeGreaterThan(fields.length);
  const browser: CDPSession = cdp();
  // Without a forced collection, elements that nobody holds could still be there and count as
  // kept.
  await browser.send('HeapProfiler.collectGarbage');
  // React itself still holds the last ones.
  expect(fields.filter((reference) => reference.deref()).length).toBeLessThan(3);
});

it('hands a new query to the same page', async () => {
  const router = show();
  router.go('/search?q=a');
  await settles('search');
  await userEvent.fill(field('search'), 'kept');
  // Both locations have the page key /search. The page therefore stays mounted and only its state
  // changes, which the text typed before shows.
  router.go('/search?q=b');
  await expect.poll(() => view('search')?.querySelector('output')?.textContent).toBe('b');
  await expect.element(field('search')).toHaveValue('kept');
});

it('keeps the old page under the new one until that is in, and nobody can use it any more', async () => {
  const router = show();
  await settles('home');
  router.go('/search');
  // Once home's covering runs forward, both pages are mounted and the new one is still on its way
  // in.
  await expect.poll(() => coverings.get('home')?.status).toBe('forward');
  (field('home').element() as HTMLElement).focus();
  expect(document.activeElement).toBe(view('search')!.closest('[tabindex]'));
  await settles('search');
  await isGone('home');
  expect(document.querySelector('nav')?.textContent).toBe('/search');
});

it('turns round midway without a jump, and tells those who follow', async () => {
  const router = show();
  await settles('home');
  const seen: string[] = [];
  coverings.get('home')!.listenToStatus((status) => seen.push(status));
  void router.push('/details');
  // Lets the page get some way in, so that there is something to turn back from.
  await expect.poll(() => animations.get('details')?.value.get()).toBeGreaterThan(0.2);
  router.pop();
  // Read right after the pop, before another frame can move it: this is the height from which the
  // way back starts.
  const turn = animations.get('details')!.value.get();
  const values: number[] = [];
  coverings.get('home')!.value.on('change', (value) => values.push(value));
  await isGone('details');
  // Proves that the page had not arrived. With a turn at 1 the next check would hold for any
  // values.
  expect(turn).toBeLessThan(1);
  // If the turn came at 0.3, the covering may only sink from 0.3 to 0. A jump to the end before
  // going back would show up as 1.
  expect(Math.max(...values)).toBeLessThanOrEqual(turn);
  expect(values.at(-1)).toBe(0);
  // No completed in between, since the page never got in fully.
  expect(seen).toEqual(['forward', 'reverse', 'dismissed']);
});

it('tells a page while it comes and goes', async () => {
  const router = show();
  await settles('home');
  void router.push('/details');
  await settles('details');
  await expect.poll(() => transitions.at(-1)).toBe('details rests');
  expect(transitions).toContain('details moves');
  router.pop();
  await isGone('details');
  // On its way out the page moves until it unmounts, so no rests may follow the last moves.
  expect(transitions.lastIndexOf('details moves')).toBeGreaterThan(
    transitions.lastIndexOf('details rests'),
  );
});

it.each([
  ['moves under the page that covers it', true],
  ['stays still under a kind that it does not move under', false],
])('%s', async (_how, moves) => {
  const router = show({ ...fadeKind, movesUnder: () => moves });
  await settles('home');
  void router.push('/details');
  await settles('details');
  // When the kind says no, the covering never leaves its start, although the page above has come
  // in fully.
  expect(coverings.get('home')?.status).toBe(moves ? 'completed' : 'dismissed');
  // The section's parent is the inner element of Fade, the one that the covering shifts.
  const frame = view('home')!.parentElement!;
  await expect.poll(() => frame.style.transform).toBe(moves ? 'translateX(1px)' : 'none');
});

it('waits for no frame while the window is hidden', async () => {
  const router = show();
  await settles('home');
  void router.push('/details');
  await expect.poll(() => animations.get('details')?.status).toBe('forward');
  const hidden = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden');
  document.dispatchEvent(new Event('visibilitychange'));
  // Checked without polling: the event itself must bring the animation to its end, as a hidden
  // window may give no frames to wait for.
  expect(animations.get('details')?.status).toBe('completed');
  router.pop();
  // While hidden, a new way out also ends within the call to pop.
  expect(animations.get('details')?.status).toBe('dismissed');
  hidden.mockRestore();
  await isGone('details');
});

describe('a layer', () => {
  // Only the button hands over a value. Escape and the tap close the layer without one, so the
  // promise gives undefined.
  it.each<[string, string | undefined, () => Promise<void>]>([
    ['a choice', 'yes', () => userEvent.click(page.getByRole('button'))],
    ['Escape', undefined, () => userEvent.keyboard('{Escape}')],
    [
      'a tap beside it',
      undefined,
      async () => (document.elementFromPoint(5, 5) as HTMLElement).click(),
    ],
  ])('ends with %s and gives the focus back', async (_how, answer, act) => {
    const router = show();
    await userEvent.click(field('home'));
    const result = router.showLayer<string>(dialog, { kind: fadeKind });
    await expect.element(page.getByRole('button')).toBeVisible();
    expect(view('home')?.dataset['top']).toBe('false');
    await act();
    expect(await result).toBe(answer);
    // The promise may resolve before React has rendered the page as top again.
    await expect.poll(() => view('home')?.dataset['top']).toBe('true');
    expect(document.activeElement).toBe(field('home').element());
  });

  it('gives the focus back as it looked, also to a key', async () => {
    const router = show();
    const home = view('home')!;
    // Makes the section itself focusable, so that a click on its empty part and the Tab key can
    // both reach it.
    home.tabIndex = 0;
    // The click focuses the section without a visible ring. Tab goes on to the field and Shift
    // with Tab comes back, which makes the ring visible.
    for (const [isSeen, reach] of [
      [false, () => userEvent.click(home, { position: { x: 200, y: 200 } })],
      [true, () => userEvent.keyboard('{Tab}{Shift>}{Tab}{/Shift}')],
    ] as const) {
      await reach();
      const result = router.showLayer(dialog);
      await expect.element(page.getByRole('button')).toBeVisible();
      // Escape is a key in both rounds. Left to itself, the browser could then show a ring even
      // where the mouse had set the focus, so the remembered look has to be handed on.
      await userEvent.keyboard('{Escape}');
      await result;
      await expect.poll(() => document.activeElement).toBe(home);
      expect(home.matches(':focus-visible')).toBe(isSeen);
    }
  });

  it('closes alone while Escape is held', async () => {
    const router = show();
    // Each layer holds nothing but its word, so the text of the focused element tells which layer
    // has the focus.
    const hasFocus = (text: string) =>
      expect.poll(() => document.activeElement?.textContent).toBe(text);
    void router.showLayer(() => 'lower');
    await hasFocus('lower');
    void router.showLayer(() => 'upper');
    await hasFocus('upper');
    // Sends five keydown events before the release. Only the first may close a layer; the repeats
    // reach the lower one once it has the focus.
    await userEvent.keyboard('{Escape>5/}');
    await hasFocus('lower');
    // Something to pop means that the lower layer is still open, as home alone could not be
    // popped.
    expect(router.canPop()).toBe(true);
  });

  it('stays when it must be answered, but not for Back', async () => {
    const router = show();
    const result = router.showLayer(dialog, { isDismissible: false });
    await expect.element(page.getByRole('button')).toBeVisible();
    await userEvent.keyboard('{Escape}');
    (document.elementFromPoint(5, 5) as HTMLElement).click();
    // A layer is not opaque unless its kind says so, so home stays painted below it.
    expect(view('home')?.checkVisibility()).toBe(true);
    expect(router.canPop()).toBe(true);
    router.pop();
    expect(await result).toBeUndefined();
  });
});
