/*
 * Checks components around the focus in a real browser: the height of a header, the focus entering
 * and leaving a wrapper, a long rail that grows ahead of the focus, and an overlay that closes by
 * a timer. What is drawn goes through show into one shared host, inside a focus scope for TV. The
 * DOM is polled where rendering settles later, while the overlay's delay runs on a faked clock
 * that the tests advance by hand.
 */
import type { ReactNode } from 'react';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { NavigatorView } from '../../platform/navigator/navigator_view.tsx';
import { instantKind } from '../../platform/navigator/page.ts';
import { Router } from '../../platform/navigator/router.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import { TvFocusScope } from '../scope/tv_focus_scope.tsx';
import { AutoDismissOverlay } from '../../orvy_design/panels/auto_dismiss_overlay.tsx';
import { DetailsScrollView } from '../../orvy_design/layout/details_scroll_view.tsx';
import { FocusWithinBuilder } from '../../orvy_design/focus/focus_within_builder.tsx';
import { SearchResultCard } from '../../orvy_design/cards/search_result_card.tsx';
import { TitledCardRail } from '../../orvy_design/cards/titled_card_rail.tsx';

const { host, render } = testRoot();

// The helper open leaves fake timers on; without this they would carry over into the next test,
// even after a failed one.
afterEach(() => void vi.useRealTimers());

const show = (content: ReactNode) => render(<TvFocusScope isTv>{content}</TvFocusScope>);

// The header's share shrinks as the height grows: 68 % of 500, 63 % of 1000, about 58 % of 1200.
it.each([
  [500, 340],
  [1000, 630],
  [1200, 700],
])('gives details of %i px a header of %i px', async (height, expected) => {
  host.style.height = `${height}px`;
  show(<DetailsScrollView header={(size) => <output>{size}</output>} sections={[]} />);
  await expect.poll(() => host.querySelector('output')?.textContent).toBe(`${expected}`);
});

it('notices that the focus left, also when its element was removed', async () => {
  const onFocusChange = vi.fn<(hasFocus: boolean) => void>();
  const draw = (inside: readonly string[]) =>
    show(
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
  draw(['first']);
  // The focused button has to be gone before the focus moves on, or this would be an ordinary move
  // from one present element to another.
  await expect.poll(() => host.querySelector('#second')).toBeNull();
  focus('outside');
  await expect.poll(state).toBe('false');
  // Going from the first button to the second stays inside, so it must add no call between these
  // two.
  expect(onFocusChange.mock.calls).toEqual([[true], [false]]);
});

it('builds a long row as far as the focus may soon come', async () => {
  const cards = Array.from({ length: 200 }, (_, index) => (
    <div key={index} style={{ width: 170 }}>
      <SearchResultCard
        title={`${index}`}
        label={`${index}`}
        autofocus={index === 0}
        placeholder={<i />}
      />
    </div>
  ));
  show(<TitledCardRail title="Films" rowHeight={300} cards={cards} />);
  const focused = () => (document.activeElement as HTMLElement).dataset['focusId'];
  await expect.poll(focused).toBe('0');
  const built = () => host.querySelectorAll('[data-focus-id]').length;
  expect(built()).toBeLessThan(60);
  for (const place of [12, 24, 36, 48]) {
    // Card 12 exists only once 13 are built, so this waits until the target of the next twelve key
    // repeats is there.
    await expect.poll(built).toBeGreaterThan(place);
    await userEvent.keyboard('{ArrowRight>12/}');
    expect(focused()).toBe(`${place}`);
  }
});

describe('a layer that closes itself', () => {
  async function open() {
    const router = new Router({
      routes: [{ path: '/', page: () => ({ kind: instantKind, content: 'page' }) }],
      errorPage: () => ({ kind: instantKind, content: null }),
    });
    show(<NavigatorView router={router} />);
    // Comes before the layer is shown, so that its delay of 8000 ms starts on the fake clock.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    void router.showLayer(() => <AutoDismissOverlay delayMs={8000}>panel</AutoDismissOverlay>);
    await vi.waitFor(() => expect(host.textContent).toContain('panel'));
    return router;
  }

  it('does so after a while without any interaction', async () => {
    const router = await open();
    vi.advanceTimersByTime(7000);
    // Only one page lies below, so being able to pop means that the layer is still open.
    expect(router.canPop()).toBe(true);
    vi.advanceTimersByTime(1000);
    expect(router.canPop()).toBe(false);
  });

  // The key event doesn't bubble: listeners above the body get it only in the capture phase.
  it.each<[string, (router: Router) => void]>([
    ['a key was pressed', () => document.body.dispatchEvent(new KeyboardEvent('keydown'))],
    ['another layer lies over it', (router) => void router.showLayer(() => 'over it')],
  ])('stays when %s', async (_why, act) => {
    const router = await open();
    act(router);
    vi.advanceTimersByTime(20_000);
    expect(router.canPop()).toBe(true);
  });
});
