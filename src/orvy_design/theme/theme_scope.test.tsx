/*
 * Checks in a real browser that an icon keeps the text colour around it while forced colours are
 * on.
 */
import playIcon from '@material-symbols/svg-400/rounded/play_arrow-fill.svg';
import { afterEach, expect, test } from 'vitest';
import { sendToBrowser } from '../../platform/testing/send_to_browser.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import { Icon } from '../icons/icon.tsx';
import { onPage } from '../testing/on_page.tsx';

const { host, render } = testRoot();
// The emulation belongs to the browser page, not to the rendered tree, so it would outlast this
// test.
afterEach(() => setContrastTheme('none'));

test("a system's contrast theme leaves icons their colour", async () => {
  const red = 'rgb(217, 4, 22)';
  const icon = <Icon image={playIcon} />;
  render(onPage(<p style={{ color: red }}>{icon}</p>, { surface: 'desktop' }));
  await setContrastTheme('active');
  // Without this, the colour check could pass merely because the emulation hadn't taken hold.
  expect(matchMedia('(forced-colors: active)').matches).toBe(true);
  const shown = host.querySelector('p [aria-hidden]')!;
  expect(getComputedStyle(shown).backgroundColor).toBe(red);
});

async function setContrastTheme(value: 'active' | 'none'): Promise<void> {
  const features = [{ name: 'forced-colors', value }];
  await sendToBrowser('Emulation.setEmulatedMedia', { features });
}
