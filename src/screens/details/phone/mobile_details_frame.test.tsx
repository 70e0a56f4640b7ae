/*
 * Scrolls the phone's frame in a real browser and checks that its header shrinks while the title
 * in the bar fades in.
 */
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { onPage } from '../../../orvy_design/testing/on_page.tsx';
import { testRoot } from '../../../platform/testing/test_root.ts';
import { MobileDetailsFrame } from './mobile_details_frame.tsx';

const { host, render } = testRoot();

test('on a phone the picture of a title shrinks to a bar with its name', async () => {
  await page.viewport(390, 640);
  // The viewport outlives a test, so the size is put back even if an expectation fails.
  onTestFinished(() => page.viewport(960, 540));
  const frame = (
    <MobileDetailsFrame
      hint={undefined}
      details={undefined}
      headline={{ title: 'Salt Road', metaLine: '2024' }}
      hasFailed={false}
    >
      <div style={{ height: 2000 }} />
    </MobileDetailsFrame>
  );
  render(onPage(frame, { surface: 'mobile' }));
  const heading = page.getByRole('heading', { name: 'Salt Road' });
  await expect.element(heading).toBeVisible();
  const header = host.querySelector('header')!;
  // That is 52 % of the viewport's height of 640.
  expect(header.offsetHeight).toBeCloseTo(332.8, 0);
  const opacityOf = (element: Element) => Number(getComputedStyle(element).opacity);
  // The bar comes after the scroller in the document, so the last match is its title.
  const barTitle = page.getByText('Salt Road').elements().at(-1)!;
  expect(opacityOf(barTitle)).toBe(0);
  // Further than the roughly 277 pixels the header can shrink, so the collapse ends at exactly 1.
  header.parentElement!.scrollTop = 1000;
  await expect.poll(() => header.getBoundingClientRect().bottom).toBeCloseTo(56, 0);
  await expect.poll(() => opacityOf(barTitle)).toBe(1);
});
