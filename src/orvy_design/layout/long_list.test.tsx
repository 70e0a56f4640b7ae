/*
 * Drives a list of 2000 rows in a real page, once by remote keys and once by scrolling. Both tests
 * render through one helper, whose repeated calls update the same mounted list until null is
 * rendered. The offsets that the list remembers live in a map of the module, so they are cleared
 * after each test.
 */
import { afterEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { testRoot } from '../../platform/testing/test_root.ts';
import { TvFocusable } from '../../tv_focus/tv_focusable.tsx';
import { OnSurface } from '../../workbench/on_surface.tsx';
import { LongList } from './long_list.tsx';
import { savedScrollOffsets } from './saved_scroll_offsets.ts';

const { host, render } = testRoot();
afterEach(() => savedScrollOffsets.clear());

const items = Array.from({ length: 2000 }, (_, index) => index);
const scroller = () => host.querySelector<HTMLElement>('[class*=scroller]')!;
const focused = () => (document.activeElement as HTMLElement).dataset['focusId'];

interface ListOptions {
  readonly height?: number;
  readonly firstIndex?: number;
  readonly memoryKey?: string;
}

/**
 * Each call passes a new heightOf, so the offsets are worked out again.
 */
function show({ height = 50, ...options }: ListOptions = {}) {
  host.style.cssText = 'position: fixed; inset: 0; height: 500px; width: 400px';
  render(
    <OnSurface surface="tv">
      <div style={{ display: 'flex', height: '100%' }}>
        <TvFocusable region="tv-overlay" label="group" borderRadius={0}>
          <div style={{ height: 480 }}>Group</div>
        </TvFocusable>
        <div style={{ flex: 1 }}>
          <LongList items={items} keyOf={String} heightOf={() => height} {...options}>
            {(item) => (
              <TvFocusable region="tv-overlay" label={`${item}`} borderRadius={0}>
                Row {item}
              </TvFocusable>
            )}
          </LongList>
        </div>
      </div>
    </OnSurface>,
  );
}

test('a held key leads through rows that were not there, and stays in the list at its end', async () => {
  show({ firstIndex: 1900 });
  host.querySelector<HTMLElement>('[data-focus-id="1900"]')!.focus();
  // From row 1900, 99 presses reach row 1999, and the other six must not leave the list. Nothing
  // is awaited in between, so missing rows must be drawn at once.
  for (let press = 0; press < 105; press++) {
    window.dispatchEvent(
      new KeyboardEvent('keydown', { key: 'ArrowDown', repeat: press > 0, cancelable: true }),
    );
  }
  expect(focused()).toBe('1999');
  expect(host.querySelectorAll('[data-row]').length).toBeLessThan(60);
  await userEvent.keyboard('{ArrowLeft}');
  expect(focused()).toBe('group');
});

test('a list opens at its place, and stays there while rows get higher, until people scroll', async () => {
  show({ firstIndex: 100, memoryKey: 'news' });
  expect(scroller().scrollTop).toBe(5000);
  // Row 100 now begins at 100 * 60 = 6000, and the list follows, since nobody has scrolled yet.
  show({ firstIndex: 100, memoryKey: 'news', height: 60 });
  expect(scroller().scrollTop).toBe(6000);

  scroller().scrollTo({ top: 1234 });
  await expect.poll(() => savedScrollOffsets.get('news')).toBe(1234);
  show({ firstIndex: 100, memoryKey: 'news', height: 70 });
  expect(scroller().scrollTop).toBe(1234);
  // Unmounting drops the list's state, so the next one can only take 1234 from the map.
  render(null);
  show({ firstIndex: 100, memoryKey: 'news' });
  expect(scroller().scrollTop).toBe(1234);
});
