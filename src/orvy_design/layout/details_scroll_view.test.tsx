import { expect, it } from 'vitest';
import { testRoot } from '../../platform/testing/test_root.ts';
import { DetailsScrollView } from './details_scroll_view.tsx';

const { host, render } = testRoot();

it.each([
  [500, 340],
  [1000, 630],
  [1200, 700],
])('gives details of %i px a header of %i px', async (height, expected) => {
  host.style.height = `${height}px`;
  render(<DetailsScrollView renderHeader={(size) => <output>{size}</output>} sections={[]} />);
  await expect.poll(() => host.querySelector('output')?.textContent).toBe(`${expected}`);
});
