/*
 * Checks in a real browser that an open menu stays wholly visible when a portrait window becomes a
 * landscape one.
 */
import infoIcon from '@material-symbols/svg-400/rounded/info.svg';
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { resizeWindow } from '../../platform/testing/resize_window.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import { onPage } from '../testing/on_page.tsx';
import { showPopupMenu } from './popup_menu.tsx';

const { render } = testRoot();

const entries = ['Mark watched', 'Where to watch'].map((text) => ({
  value: text,
  icon: infoIcon,
  text,
}));

function Episode() {
  const router = useRouter();
  return <button onClick={() => void showPopupMenu(router, { x: 370, y: 600 }, entries)}>…</button>;
}

test('a menu stays in sight when the phone is turned', async () => {
  // Registered before the first resize, so the size is put back even when an expectation fails.
  onTestFinished(() => page.viewport(960, 540));
  await resizeWindow(390, 844);
  render(onPage(<Episode />, { surface: 'mobile' }));
  await page.getByRole('button').click();
  const menu = page.getByRole('menu');
  await expect.element(menu).toBeInViewport({ ratio: 1 });
  await resizeWindow(844, 390);
  // The menu was asked for at y 600, which is now 210 pixels below the window's end, so it has to
  // have moved.
  await expect.element(menu).toBeInViewport({ ratio: 1 });
});
