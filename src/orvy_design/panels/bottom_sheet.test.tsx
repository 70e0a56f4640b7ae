/*
 * Closes a bottom sheet on the mobile surface in two ways, by a finger's pull and by a tap
 * outside. Each test opens it through `Opener`, waits until it has come to rest, and then looks at
 * what `onClosed` was given when the sheet's promise ended.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { dragByFinger } from '../../platform/testing/drag_by_finger.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import { FilledButton } from '../controls/button.tsx';
import { onPage } from '../testing/on_page.tsx';
import { showBottomSheet } from './bottom_sheet.tsx';

const { render } = testRoot();

/**
 * Where the paragraph's top edge lies once the sheet has slid in, 300 being the paragraph's own
 * height: 484 in a window 800 high.
 */
const RESTING_TOP = innerHeight - 300 - 16;

function Opener({ onClosed }: { onClosed: (value: string | undefined) => void }) {
  const router = useRouter();
  const open = async () =>
    onClosed(
      await showBottomSheet<string>(router, () => (
        <p style={{ height: 300 }} data-testid="sheet">
          What a programme is about
        </p>
      )),
    );
  return <FilledButton onPressed={() => void open()}>Open</FilledButton>;
}

test('a sheet that is pulled a little comes back, and one that is pulled far closes', async () => {
  const onClosed = vi.fn<(value: string | undefined) => void>();
  render(onPage(<Opener onClosed={onClosed} />, { surface: 'mobile' }));
  await page.getByRole('button', { name: 'Open' }).click();
  const sheet = page.getByTestId('sheet');
  const top = () => sheet.element().getBoundingClientRect().top;
  await expect.poll(top).toBe(RESTING_TOP);

  await dragByFinger(sheet.element(), 60);
  await expect.poll(top).toBe(RESTING_TOP);
  expect(onClosed).not.toHaveBeenCalled();

  // 250 of the paragraph's 300 pixels are far enough to close, where 60 were not.
  await dragByFinger(sheet.element(), 250);
  await expect.poll(() => onClosed.mock.calls.length).toBe(1);
});

test('a tap beside a sheet closes it, and chooses nothing', async () => {
  const onClosed = vi.fn<(value: string | undefined) => void>();
  render(onPage(<Opener onClosed={onClosed} />, { surface: 'mobile' }));
  await page.getByRole('button', { name: 'Open' }).click();
  const top = () => page.getByTestId('sheet').element().getBoundingClientRect().top;
  await expect.poll(top).toBe(RESTING_TOP);
  // This point lies above the paragraph as long as the window is higher than 336 pixels.
  await userEvent.click(document.body, { position: { x: innerWidth / 2, y: 20 } });
  await expect.poll(() => onClosed.mock.calls).toEqual([[undefined]]);
});
