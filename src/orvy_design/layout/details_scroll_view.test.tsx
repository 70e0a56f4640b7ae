/*
 * Renders the page at three heights and compares the header, found as the parent of the only
 * output element, with the height its styles give it.
 */
import { expect, it } from 'vitest';
import { testRoot } from '../../platform/testing/test_root.ts';
import { DetailsScrollView } from './details_scroll_view.tsx';

const { host, render } = testRoot();

it.each([
  [500, 340],
  [1000, 630],
  [1200, 700],
])('gives details of %i px a header of %i px', (height, expected) => {
  host.style.height = `${height}px`;
  render(<DetailsScrollView header={<output>Play</output>} sections={[]} />);
  expect(host.querySelector('output')?.parentElement?.offsetHeight).toBe(expected);
});
