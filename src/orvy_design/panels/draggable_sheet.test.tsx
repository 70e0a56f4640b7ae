import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import { FilledButton } from '../controls/button.tsx';
import { onPage } from '../testing/on_page.tsx';
import { SheetHeader, showDraggableSheet } from './draggable_sheet.tsx';

const { render } = testRoot();

const heights = { initial: 0.5, min: 0.3, max: 0.9 };

function Opener({ onClosed }: { onClosed: (value: string | undefined) => void }) {
  const router = useRouter();
  const open = async () =>
    onClosed(
      await showDraggableSheet<string>(router, heights, (close) => (
        <>
          <SheetHeader title="Sources" onClose={close} />
          <div style={{ height: 3000 }} />
        </>
      )),
    );
  return <FilledButton onPressed={() => void open()}>Open</FilledButton>;
}

/** Opens a sheet; the answer pulls it up by so many pixels, or down. */
async function openSheet(onClosed: (value: string | undefined) => void) {
  render(onPage(<Opener onClosed={onClosed} />, { surface: 'mobile' }));
  await page.getByRole('button', { name: 'Open' }).click();
  await expect.poll(() => document.querySelector('[role=dialog]')).not.toBeNull();
  const sheet = document.querySelector('[role=dialog]')!;
  const scroller = sheet.parentElement!;
  return {
    top: () => Math.round(sheet.getBoundingClientRect().top - innerHeight * 0.1),
    pull: async (distance: number) => {
      const hasStopped = new Promise((resolve) => {
        scroller.addEventListener('scrollend', resolve, { once: true });
      });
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
  await pull(-innerHeight * 0.4);
  await expect.poll(() => onClosed.mock.calls).toEqual([[undefined]]);
});

test('a scrolled list stops at its top, and closes nothing', async () => {
  const onClosed = vi.fn<(value: string | undefined) => void>();
  const { top, pull } = await openSheet(onClosed);
  await pull(innerHeight);
  await expect.poll(top).toBeLessThan(0);
  await pull(-2 * innerHeight);
  await expect.poll(top).toBe(0);
  await pull(-50);
  expect(top()).toBe(50);
  expect(onClosed).not.toHaveBeenCalled();
});

test('a tap beside a sheet closes it, and chooses nothing', async () => {
  const onClosed = vi.fn<(value: string | undefined) => void>();
  const { top } = await openSheet(onClosed);
  await expect.poll(top).toBe(innerHeight * 0.4);
  await userEvent.click(document.body, { position: { x: innerWidth / 2, y: innerHeight * 0.3 } });
  await expect.poll(() => onClosed.mock.calls).toEqual([[undefined]]);
});
