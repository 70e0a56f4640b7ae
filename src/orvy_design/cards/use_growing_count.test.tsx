/*
 * Checks that the hook stops drawing once its total is reached and starts again when the total
 * rises.
 */
import { expect, it } from 'vitest';
import { testRoot } from '../../platform/testing/test_root.ts';
import { useGrowingCount } from './use_growing_count.ts';

const { host, render } = testRoot();

it('rests once everything is built, and goes on when there is more', async () => {
  // Raised with each drawing, so an endless loop shows even though the text stays the same.
  let drawn = 0;
  function Column({ total }: { readonly total: number }) {
    const { count, end } = useGrowingCount(total, 'vertical');
    drawn++;
    return (
      <>
        <p>{count}</p>
        <div ref={end} />
      </>
    );
  }
  render(<Column total={30} />);
  // The steps are 12, 24 and 36, and the last is cut to 30.
  await expect.poll(() => host.textContent).toBe('30');
  const before = drawn;
  // Ten frames give an observer left behind the time to call back.
  for (let frame = 0; frame < 10; frame++) await new Promise(requestAnimationFrame);
  expect(drawn).toBe(before);
  // The same component with its old count: 36 is below 40, so the end is watched again.
  render(<Column total={40} />);
  await expect.poll(() => host.textContent).toBe('40');
});
