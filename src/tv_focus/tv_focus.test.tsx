/*
 * Tries the focus, the keys and the scrolling of the TV on real elements in a browser. `show`
 * renders content in a TV scope, `Item` puts a focusable of 50 by 50 pixels at a given place, and
 * `focused`, `has` and `element` find elements again by the `data-focus-id` that their label
 * becomes. Keys come from `userEvent`, or from `press` where a test needs single events with a
 * clock or frames in between. As the focus may arrive a little after rendering, tests first wait
 * for it or for the element, and only then press.
 */
import { StrictMode, useEffect, useState } from 'react';
import type { CSSProperties, ReactNode } from 'react';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { NavigatorView } from '../platform/navigator/navigator_view.tsx';
import { instantKind } from '../platform/navigator/page.ts';
import { Router } from '../platform/navigator/router.ts';
import { testRoot } from '../platform/testing/test_root.ts';
import { FOCUS_ROW } from './elements/element_focus_node.ts';
import { TvFocusScope } from './scope/tv_focus_scope.tsx';
import { TvShellRegionView } from './scope/tv_shell_region_view.tsx';
import { TvFocusable } from './tv_focusable.tsx';
import type { TvFocusableProps } from './tv_focusable.tsx';

const { render } = testRoot();

// Also runs after a test that failed, so that a fake clock never reaches the next one.
afterEach(() => void vi.useRealTimers());

/**
 * Strict mode runs each effect twice when it mounts, so whatever registers itself in an effect has
 * to stand being taken down and set up again.
 */
function show(content: ReactNode, onBack?: () => void): void {
  render(
    <StrictMode>
      <TvFocusScope isTv onBack={onBack}>
        <TvShellRegionView>{content}</TvShellRegionView>
      </TvFocusScope>
    </StrictMode>,
  );
}

/**
 * The region and radius stand before the spread and can be replaced by a test; the label stands
 * after it. Because of the absolute position `at` is the exact corner, counted from the nearest
 * positioned parent, such as a row.
 */
function Item({
  at = [0, 0],
  label,
  ...props
}: Partial<TvFocusableProps> & { at?: readonly [x: number, y: number]; label: string }) {
  const style: CSSProperties = { position: 'absolute', left: at[0], top: at[1] };
  return (
    <div style={style}>
      <TvFocusable region="tv-page" borderRadius={4} {...props} label={label}>
        <div style={{ width: 50, height: 50 }}>{label}</div>
      </TvFocusable>
    </div>
  );
}

/** Begins at "/home". */
function routerOf(pages: Readonly<Record<string, ReactNode>>): Router {
  // A page named "details" gets the path "/details". One of the names has to be "home", since the
  // router begins there.
  return new Router({
    routes: Object.entries(pages).map(([name, content]) => ({
      path: `/${name}`,
      page: () => ({ kind: instantKind, content }),
    })),
    initialLocation: '/home',
    errorPage: () => ({ kind: instantKind, content: null }),
  });
}

/**
 * Undefined when the focus is on the body or on a plain element without a label.
 */
const focused = () => (document.activeElement as HTMLElement).dataset['focusId'];
const has = (label: string) => expect.poll(focused).toBe(label);
/**
 * The `!` hides a null from the compiler only: a test waits for the element before it uses it.
 * Where a label occurs twice, this is the first in the document.
 */
const element = (label: string) =>
  document.querySelector<HTMLElement>(`[data-focus-id="${label}"]`)!;

describe('OK', () => {
  it('selects on key down, once, however long it is held', async () => {
    const onSelect = vi.fn<() => void>();
    show(<Item label="play" autofocus onSelect={onSelect} />);
    await has('play');
    // The key goes down five times here and stays down; only the next `keyboard` call lets it go.
    await userEvent.keyboard('{Enter>5}');
    expect(onSelect).toHaveBeenCalledOnce();
    await userEvent.keyboard('{/Enter}');
    expect(onSelect).toHaveBeenCalledOnce();
  });

  // The two times enclose the limit: 500 ms is still a short press, 600 ms no longer.
  it.each([
    ['held 500 ms selects on release', 500, ['select']],
    ['held 600 ms is a long press, and nothing on release', 600, ['long press']],
  ])('%s', async (_what, heldMs, expected) => {
    const seen: string[] = [];
    show(
      <Item
        label="card"
        autofocus
        onSelect={() => seen.push('select')}
        onLongPress={() => seen.push('long press')}
      />,
    );
    await has('card');
    // Has to come before the key goes down, or the timeout of the press would run on the real
    // clock, which `advanceTimersByTime` doesn't move.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    press('card', 'keydown');
    press('card', 'keydown', { repeat: true });
    vi.advanceTimersByTime(heldMs);
    // Before the release only a long press may have been told: nothing after 500 ms, one entry
    // after 600 ms.
    expect(seen).toEqual(expected.filter((what) => what === 'long press'));
    press('card', 'keyup');
    expect(seen).toEqual(expected);
  });

  it('pressed elsewhere and released here does nothing', async () => {
    const seen: string[] = [];
    show(
      <>
        <Item label="first" autofocus onSelect={() => element('second').focus()} />
        <Item
          label="second"
          at={[100, 0]}
          onSelect={() => seen.push('select')}
          onLongPress={() => seen.push('long press')}
        />
      </>,
    );
    await has('first');
    // "first" has no long press and so selects on key down, which moves the focus at once. The
    // release then arrives at "second", which never saw the key go down.
    await userEvent.keyboard('{Enter>}');
    expect(focused()).toBe('second');
    await userEvent.keyboard('{/Enter}');
    expect(seen).toEqual([]);
  });

  it('held on one page presses no button of the next', async () => {
    const onClick = vi.fn<() => void>();
    show(
      <>
        <Item label="open" autofocus onSelect={() => document.querySelector('button')?.focus()} />
        <button onClick={onClick}>Delete</button>
      </>,
    );
    await has('open');
    // Four times down, then up. The first one moves the focus to the button, and a browser clicks
    // a focused button on Enter, so the repeats would press "Delete" if nothing held them back.
    await userEvent.keyboard('{Enter>4/}');
    expect(document.activeElement?.textContent).toBe('Delete');
    expect(onClick).not.toHaveBeenCalled();
    // A fresh press does reach the button, which shows that it was only the held key that was
    // ignored.
    await userEvent.keyboard('{Enter}');
    expect(onClick).toHaveBeenCalledOnce();
  });
});

it('selects by a tap without taking the focus', async () => {
  const onSelect = vi.fn<() => void>();
  show(
    <>
      <Item label="here" autofocus />
      <Item label="tapped" at={[100, 0]} onSelect={onSelect} onLongPress={() => {}} />
    </>,
  );
  // Without a focus that is already somewhere, the last line couldn't show that the tap left it
  // alone.
  await has('here');
  await userEvent.click(element('tapped'));
  expect(onSelect).toHaveBeenCalledOnce();
  expect(focused()).toBe('here');
});

it('takes no long press from a mouse that was let go elsewhere', async () => {
  const onLongPress = vi.fn<() => void>();
  show(<Item label="card" onLongPress={onLongPress} />);
  await expect.poll(() => element('card')).not.toBeNull();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const mouse = { bubbles: true, isPrimary: true, pointerType: 'mouse' };
  element('card').dispatchEvent(new PointerEvent('pointerdown', mouse));
  // React makes its `onPointerLeave` out of `pointerout` events, by comparing `relatedTarget`. The
  // body lies outside of the card, so this counts as leaving it.
  element('card').dispatchEvent(
    new PointerEvent('pointerout', { ...mouse, relatedTarget: document.body }),
  );
  // Well beyond the 600 ms after which a held key is a long press.
  vi.advanceTimersByTime(1000);
  expect(onLongPress).not.toHaveBeenCalled();
});

describe('the element with the focus', () => {
  function Grid({ labels }: { labels: readonly string[] }) {
    return labels.map((label) => {
      // A label is column and row: "1 2" lies at 60, 120.
      const [x = 0, y = 0] = label.split(' ').map(Number);
      return <Item key={label} label={label} at={[x * 60, y * 60]} />;
    });
  }

  it('hands over to the nearest that stays when it goes, the lower of two', async () => {
    // The labels are the keys as well, so an item that stays in the list keeps its identity from
    // one call to the next.
    const keep = (...labels: string[]) => show(<Grid labels={labels} />);
    keep('0 0', '1 0', '2 0', '1 1', '0 2', '1 2', '2 2');
    await expect.poll(() => element('1 1')).not.toBeNull();
    element('1 1').focus();
    // Only "1 1" is left out. "1 0" above it and "1 2" below are both 60 pixels away, and the
    // lower one gets the focus.
    keep('0 0', '1 0', '2 0', '0 2', '1 2', '2 2');
    await has('1 2');
    // Its neighbour goes in the same moment.
    keep('0 0', '1 0', '2 0', '0 2');
    // "1 2" and "2 2" went together, so "2 2" can't take over although it was just as near as "0
    // 2".
    await has('0 2');
  });

  it('comes back with its page, also when it is pressed anew', async () => {
    const page = (label: string) => (
      <>
        <Item label={`${label} first`} autofocus />
        <Item label={`${label} second`} at={[0, 60]} />
      </>
    );
    const router = routerOf({ home: page('home'), details: page('details') });
    show(<NavigatorView router={router} />);
    await has('home first');
    await userEvent.keyboard('{ArrowDown}');
    void router.push('/details');
    await has('details first');
    await userEvent.keyboard('{ArrowDown}');
    expect(focused()).toBe('details second');
    router.pop();
    // The "home first" item has `autofocus`, yet the place that was left counts for more when the
    // page comes back.
    await has('home second');
    await userEvent.keyboard('{ArrowUp}');
    expect(focused()).toBe('home first');
  });

  describe.each([
    ['under another page', true],
    ['before all eyes', false],
  ])('in a row that changes %s', (_where, isCovered) => {
    // "b" has the focus at index 1 of a, b, c, d. With a, c, d left, index 1 is now "c"; with "a"
    // alone there is no index 1, so the last one takes over; in d, c, b it is found by its label,
    // although it now stands at index 2. Without titles the row itself goes, and the focus moves
    // to the other row.
    it.each([
      ['gives way to its neighbour', ['a', 'c', 'd'], 'Favorites: c'],
      ['gives way to what is the last one now', ['a'], 'Favorites: a'],
      ['is found again where it was built anew', ['d', 'c', 'b'], 'Favorites: b'],
      ['leaves the row only when that is gone', [], 'Movies: b'],
    ])('%s', async (_what, later, expected) => {
      // Lets the test change the titles from outside, once the effect in `Home` has run.
      let change: ((titles: readonly string[]) => void) | undefined;
      const Home = () => {
        const [titles, setTitles] = useState<readonly string[]>(['a', 'b', 'c', 'd']);
        useEffect(() => {
          change = setTitles;
        }, []);
        // The number of titles is the key of the "Favorites" row. None of the later lists has
        // four, so React builds the row anew each time and no old element survives in it.
        return (
          <>
            <Row name="Movies" titles={['x', 'b']} />
            {titles.length > 0 && <Row key={titles.length} name="Favorites" titles={titles} />}
          </>
        );
      };
      const router = routerOf({ home: <Home />, details: <Item label="remove" autofocus /> });
      show(<NavigatorView router={router} />);
      await expect.poll(() => element('d')).not.toBeNull();
      // There are two elements labelled "b", and this finds the one in "Movies", which comes
      // first. The arrow then leads to the "b" straight below it.
      element('b').focus();
      await userEvent.keyboard('{ArrowDown}');
      expect(place()).toBe('Favorites: b');
      // In the covered case the titles change while "remove" on the other page has the focus;
      // otherwise they change under the focused element itself.
      if (isCovered) {
        void router.push('/details');
        await has('remove');
      }
      change?.(later);
      if (isCovered) {
        // The arrow only brings the focus back and doesn't move it further: from "c" it would
        // otherwise have gone on to "a".
        router.pop();
        // Without a shell the focus comes back with the next key.
        await userEvent.keyboard('{ArrowLeft}');
      }
      await expect.poll(place).toBe(expected);
    });

    // Stands below the tests that use it, which works because they run only after the whole
    // `describe` body has.
    const Row = ({ name, titles }: { name: string; titles: readonly string[] }) => (
      <div {...{ [FOCUS_ROW]: name }} style={{ position: 'relative', height: 60 }}>
        {titles.map((title, index) => (
          <Item key={title} label={title} at={[index * 60, 0]} />
        ))}
      </div>
    );
    // Tells the row along with the label, since "b" alone would fit both rows.
    const place = () => {
      const row = document.activeElement?.closest(`[${FOCUS_ROW}]`);
      return `${row?.getAttribute(FOCUS_ROW)}: ${focused()}`;
    };
  });

  it('is found again by an arrow after it got lost', async () => {
    show(
      <>
        <Item label="first" />
        <Item label="last" at={[0, 60]} />
      </>,
    );
    await expect.poll(() => element('last')).not.toBeNull();
    // Nothing has the focus yet, so this arrow gives it to the first item instead of passing over
    // it.
    await userEvent.keyboard('{ArrowDown}');
    await has('first');
    await userEvent.keyboard('{ArrowDown}');
    element('last').blur();
    await userEvent.keyboard('{ArrowUp}');
    // The arrow up returns to where the focus was lost. It doesn't count as a step, which would
    // have led to "first".
    await has('last');
  });
});

it('goes back once for each press of Escape', async () => {
  const onBack = vi.fn<() => void>();
  const others = vi.fn<(wasTaken: boolean) => void>();
  show(<Item label="here" autofocus />, onBack);
  await has('here');
  // Notes for each event whether somebody had already claimed it with `preventDefault` by the time
  // it got to the window.
  const listen = (event: Event) => others(event.defaultPrevented);
  window.addEventListener('keydown', listen);
  window.addEventListener('keyup', listen);
  await userEvent.keyboard('{Escape>3/}');
  window.removeEventListener('keydown', listen);
  window.removeEventListener('keyup', listen);
  expect(onBack).toHaveBeenCalledOnce();
  // Three times down and once up make four events. All of them are claimed, even though only one
  // leads back.
  expect(others.mock.calls.flat()).toEqual([true, true, true, true]);
});

it('scrolls a row and its page so that the focus is comfortable to see', async () => {
  show(
    <div data-testid="page" style={{ height: 400, overflowY: 'auto' }}>
      <div style={{ height: 600 }} />
      <div data-testid="row" style={{ position: 'relative', height: 60, overflowX: 'auto' }}>
        <Item label="near" />
        <Item label="far" at={[3000, 0]} />
        <div style={{ width: 5000 }} />
      </div>
      <div style={{ height: 1000 }} />
    </div>,
  );
  await expect.poll(() => element('far')).not.toBeNull();
  // Keeps the browser from scrolling by itself: the row begins at 600 in a page 400 high, so the
  // focus starts out of sight.
  element('near').focus({ preventScroll: true });
  await userEvent.keyboard('{ArrowRight}');
  const [page, row] = ['page', 'row'].map((id) => document.querySelector(`[data-testid=${id}]`)!);
  // The right edge of "far" is at 3000 + 50, and it comes to rest 48 pixels before the edge of the
  // row.
  await expect.poll(() => row!.scrollLeft).toBe(3050 - row!.clientWidth + 48);
  // The middle of the item, at 600 + 25, comes to 45 % of the page's height: 625 - 180 = 445.
  await expect.poll(() => page!.scrollTop).toBe(600 + 25 - 0.45 * 400);
});

it('keeps the focus whole in sight while an arrow is held', async () => {
  show(
    <div data-testid="page" style={{ position: 'relative', height: 120, overflowY: 'auto' }}>
      {Array.from({ length: 20 }, (_, index) => (
        <Item key={index} label={`${index}`} at={[0, index * 80]} autofocus={index === 0} />
      ))}
    </div>,
  );
  await has('0');
  const page = document.querySelector('[data-testid=page]')!.getBoundingClientRect();
  const frame = () => new Promise(requestAnimationFrame);
  // A fresh press leads from "0" to "1", so the repeats in the loop begin with "2" and end with
  // "19".
  press('0', 'keydown', { key: 'ArrowDown' });
  for (let index = 2; index < 20; index++) {
    press(focused()!, 'keydown', { key: 'ArrowDown', repeat: true });
    // Looks right after the key event and again after each of two frames, so that scrolling which
    // lags behind the focus would be noticed. The items are 80 apart in a page 120 high, so nearly
    // every step has to scroll.
    for (const wait of [() => undefined, frame, frame]) {
      await wait();
      const { top, bottom } = element(`${index}`).getBoundingClientRect();
      expect([focused(), top >= page.top, bottom <= page.bottom]).toEqual([`${index}`, true, true]);
    }
  }
});

it('a held arrow does nothing where something else has led the focus', async () => {
  show(
    <>
      {['0', '1', '2', '3'].map((label, index) => (
        <Item key={label} label={label} at={[index * 60, 0]} />
      ))}
      <div onKeyDown={(event) => event.stopPropagation()}>
        <Item label="seek bar" at={[0, 60]} autofocus />
      </div>
    </>,
  );
  await has('seek bar');
  // Sends one arrow to whatever has the focus and tells where the focus is right afterwards;
  // `false` stands for a fresh press.
  const hold = (repeat = true) => {
    press(focused()!, 'keydown', { key: 'ArrowRight', repeat });
    return focused();
  };
  element('0').focus();
  expect([hold(false), hold()]).toEqual(['1', '2']);
  element('1').focus();
  // Code has moved the focus from "2" to "1", so the repeat stays there. A fresh press moves on to
  // "2", and from then on repeats count again.
  expect([hold(), hold(false), hold()]).toEqual(['1', '2', '3']);

  // What keeps its keys to itself may give the focus back to where the last arrow led.
  element('seek bar').focus();
  // The `div` around the seek bar stops this key in React. Then code moves the focus to "2", and
  // the repeat has to leave it there.
  hold(false);
  element('2').focus();
  expect(hold()).toBe('2');
});

it('redraws only the cards that lose and gain the focus', async () => {
  let drawn: string[] = [];
  function Card({ label, at }: { label: string; at: readonly [number, number] }) {
    const [hasFocus, setHasFocus] = useState(false);
    // Without a list of dependencies this runs after each drawing of the card, so `drawn` is a
    // record of all of them.
    useEffect(() => {
      drawn.push(`${label} ${hasFocus}`);
    });
    return <Item label={label} at={at} autofocus={label === '0'} onFocusChange={setHasFocus} />;
  }
  show(
    Array.from({ length: 300 }, (_, index) => (
      <Card key={index} label={`${index}`} at={[(index % 15) * 60, Math.floor(index / 15) * 60]} />
    )),
  );
  await has('0');
  // Everything from the start has to be drawn before the list is emptied, or late entries would
  // get into the comparison.
  await expect.poll(() => drawn.at(-1)).toBe('0 true');
  drawn = [];
  await userEvent.keyboard('{ArrowRight}{ArrowDown}');
  expect(focused()).toBe('16');
  // The cards stand in rows of 15: right leads from 0 to 1, down from there to 16. Each step draws
  // two of the 300 cards.
  await expect.poll(() => drawn).toEqual(['0 false', '1 true', '1 false', '16 true']);
});

/**
 * The event is dispatched at once, so a test can read the focus on the next line. It has to be
 * cancelable, or `preventDefault` would have no effect. As scripts made it, the browser adds
 * nothing of its own, such as a click.
 */
function press(label: string, type: 'keydown' | 'keyup', options: KeyboardEventInit = {}): void {
  const init = { key: 'Enter', bubbles: true, cancelable: true, ...options };
  element(label).dispatchEvent(new KeyboardEvent(type, init));
}
