/*
 * Tries out the draggable sheet, where one scrollable first raises the sheet and then scrolls its
 * list. `openSheet` opens it through `Opener`, waits until it is in place and returns `top` and
 * `pull`, with which the tests read and move it. They wait for a scroll to end because the sheet
 * may then correct its own scroll offset.
 */
import { useState } from 'react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { resizeWindow } from '../../platform/testing/resize_window.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import { FilledButton } from '../controls/button.tsx';
import { onPage } from '../testing/on_page.tsx';
import { SheetHeader, showDraggableSheet } from './draggable_sheet.tsx';

const { render } = testRoot();

const heights = { initial: 0.5, min: 0.3, max: 0.9 };

/** Less than two sheets high, until another season is chosen. */
function List() {
  const [height, setHeight] = useState('80vh');
  return (
    <>
      <button onClick={() => setHeight('50px')}>Season 2</button>
      <div style={{ height }} />
      <p>The last one</p>
    </>
  );
}

function Opener({ onClosed }: { onClosed: (value: string | undefined) => void }) {
  const router = useRouter();
  const open = async () =>
    onClosed(
      await showDraggableSheet<string>(router, heights, (close) => (
        <>
          <SheetHeader title="Sources" onClose={close} />
          <List />
        </>
      )),
    );
  return <FilledButton onPressed={() => void open()}>Open</FilledButton>;
}

/** By then the sheet has also fixed its height. */
function endOfScroll(target: EventTarget): Promise<unknown> {
  return new Promise((resolve) => {
    const goOn = () => requestAnimationFrame(resolve);
    // Capturing, since an element's `scrollend` doesn't bubble and would otherwise miss a listener
    // on the document.
    target.addEventListener('scrollend', goOn, { once: true, capture: true });
  });
}

/** Opens a sheet; the answer pulls it up by so many pixels, or down. */
async function openSheet(onClosed: (value: string | undefined) => void) {
  render(onPage(<Opener onClosed={onClosed} />, { surface: 'mobile' }));
  // Listens before the click, as placing the sheet scrolls by itself and could be over before a
  // later listener was there.
  const isOpen = endOfScroll(document);
  await page.getByRole('button', { name: 'Open' }).click();
  await isOpen;
  const sheet = page.getByRole('dialog', { name: 'Sources' }).element();
  const scroller = sheet.parentElement!;
  // Until it has slid in, a tap beside it may still hit what lies below.
  const rest = innerHeight * (1 - heights.max * scroller.currentCSSZoom);
  await expect
    .poll(() => Math.abs(scroller.getBoundingClientRect().top - rest))
    .toBeLessThanOrEqual(1);
  return {
    top: () => {
      // Counted from the sheet's highest position: above 0 it has room left to grow, below 0 its
      // list is scrolled.
      const way = sheet.getBoundingClientRect().top - scroller.getBoundingClientRect().top;
      // Never -0.
      return Math.round(way / scroller.currentCSSZoom) + 0;
    },
    pull: async (distance: number) => {
      const hasStopped = endOfScroll(scroller);
      scroller.scrollBy({ top: distance });
      await hasStopped;
    },
  };
}

test('a sheet grows as it is pulled up, and closes when it is pulled down', async () => {
  const onClosed = vi.fn<(value: string | undefined) => void>();
  const { top, pull } = await openSheet(onClosed);
  await expect.poll(top).toBe(innerHeight * 0.4);
  await pull(100);
  expect(top()).toBe(innerHeight * 0.4 - 100);
  // On a screen 800 high this goes from 500 pixels of sheet to 180, below the 240 at which it
  // closes.
  await pull(-innerHeight * 0.4);
  await expect.poll(() => onClosed.mock.calls).toEqual([[undefined]]);
});

test.each([1, 1.1])(
  'a list scrolled at a zoom of %d stops at its top, and closes nothing',
  async (zoom) => {
    onTestFinished(() => document.documentElement.removeAttribute('style'));
    document.documentElement.style.zoom = `${zoom}`;
    const onClosed = vi.fn<(value: string | undefined) => void>();
    const { top, pull } = await openSheet(onClosed);
    await pull(innerHeight);
    await expect.poll(top).toBeLessThan(0);
    // With the list scrolled the room above the sheet is hidden, so even this long pull ends at
    // the list's top; only the next one lowers the sheet.
    await pull(-2 * innerHeight);
    await expect.poll(top).toBe(0);
    await pull(-50);
    expect(top()).toBe(50);
    expect(onClosed).not.toHaveBeenCalled();
  },
);

test('a list can be scrolled to its end, and the sheet pulled down once it is short', async () => {
  const { top, pull } = await openSheet(vi.fn<() => void>());
  await pull(2 * innerHeight);
  const end = page.getByText('The last one').element();
  await expect.poll(() => Math.round(end.getBoundingClientRect().bottom)).toBe(innerHeight);
  const isPlaced = endOfScroll(document);
  // The header's close button is no direct child of the dialog, so this matches the season button.
  // The shortened list fits into the sheet, which brings back the room for the next pull.
  document.querySelector<HTMLElement>('[role=dialog] > button')?.click();
  await isPlaced;
  await pull(-50);
  expect(top()).toBe(50);
});

test('a tap beside a sheet closes it, and chooses nothing', async () => {
  const onClosed = vi.fn<(value: string | undefined) => void>();
  const { top } = await openSheet(onClosed);
  await expect.poll(top).toBe(innerHeight * 0.4);
  // On a screen 800 high the tap lands at 240, in the room between the scroller's top at 80 and
  // the sheet's at 400.
  await userEvent.click(document.body, { position: { x: innerWidth / 2, y: innerHeight * 0.3 } });
  await expect.poll(() => onClosed.mock.calls).toEqual([[undefined]]);
});

test('on a phone that is turned a sheet shows its list from the beginning', async () => {
  onTestFinished(() => page.viewport(960, 540));
  await resizeWindow(390, 844);
  const { top } = await openSheet(vi.fn<() => void>());
  await expect.poll(top).toBeGreaterThan(0);
  await resizeWindow(844, 390);
  // The upright screen's offset of about 422 is cut to the turned one's 351, or the list would
  // start some 71 pixels down.
  expect(top()).toBe(0);
});
