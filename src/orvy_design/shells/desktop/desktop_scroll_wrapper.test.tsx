/*
 * Checks that the wrapper reports the scroll of the page itself to the shell's shared offset, and
 * ignores a list that scrolls within that page.
 */
import { motionValue } from 'motion';
import { expect, it } from 'vitest';
import { testRoot } from '../../../platform/testing/test_root.ts';
import { DesktopShellScope } from '../desktop_shell_scope.ts';
import { DesktopScrollWrapper } from './desktop_scroll_wrapper.tsx';

const { host, render } = testRoot();

it('tells the header how far the page is scrolled, but not the lists within it', async () => {
  // Starts away from 0, so that the first poll proves that the wrapper resets it on mounting.
  const scrollOffset = motionValue(70);
  const scroller = { height: 100, overflow: 'auto' };
  render(
    <DesktopShellScope value={{ headerHeight: 68, scrollOffset }}>
      <DesktopScrollWrapper>
        <div id="page" style={scroller}>
          <div id="list" style={scroller}>
            <div style={{ height: 900 }} />
          </div>
          <div style={{ height: 900 }} />
        </div>
      </DesktopScrollWrapper>
    </DesktopShellScope>,
  );
  await expect.poll(() => scrollOffset.get()).toBe(0);
  host.querySelector('#page')!.scrollTop = 90;
  await expect.poll(() => scrollOffset.get()).toBe(90);
  host.querySelector('#list')!.scrollTop = 40;
  // The event comes after the assignment, and the check below would pass trivially before it.
  // Scroll events of elements don't bubble, hence the capture.
  await new Promise((resolve) =>
    host.addEventListener('scroll', resolve, { capture: true, once: true }),
  );
  expect(scrollOffset.get()).toBe(90);
});
