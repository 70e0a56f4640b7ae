/*
 * Checks in a browser which background a `TapArea` has under the mouse and with the keyboard
 * focus, next to one without `onTap`, which is therefore a disabled button.
 */
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { onPage } from '../orvy_design/testing/on_page.tsx';
import { testRoot } from '../platform/testing/test_root.ts';
import { TapArea } from './tap_area.tsx';

const { render } = testRoot();

test('it lights up under the mouse, and shows the focus there as well', async () => {
  const tap = () => {};
  render(
    onPage(
      <>
        <TapArea borderRadius={8} onTap={tap}>
          News
        </TapArea>
        <TapArea borderRadius={8}>Nothing to press</TapArea>
      </>,
      { surface: 'desktop' },
    ),
  );
  // Gives back a function, so that polling reads the style anew each time.
  const colorOf = (name: string) => () =>
    getComputedStyle(page.getByRole('button', { name }).element()).backgroundColor;
  const color = colorOf('News');
  await userEvent.hover(page.getByText('News'));
  await expect.poll(color).toBe('rgba(255, 255, 255, 0.08)');
  await userEvent.keyboard('{Tab}');
  await expect.poll(color).toBe('rgba(217, 4, 22, 0.28)');
  await userEvent.hover(page.getByText('Nothing to press'));
  // The mouse has left "News" by now, so this colour comes from the focus alone.
  await expect.poll(color).toBe('rgba(217, 4, 22, 0.28)');
  expect(colorOf('Nothing to press')()).toBe('rgba(0, 0, 0, 0)');
});
