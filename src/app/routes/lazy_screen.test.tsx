/*
 * Checks in a real browser that a lazy screen loads on first showing, and that idle loading makes
 * a later one appear without a gap.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { testRoot } from '../../platform/testing/test_root.ts';
import { lazyScreen, loadScreensWhenIdle } from './lazy_screen.tsx';

const { render } = testRoot();

test('a screen loads when it is shown, and is there at once when it was loaded before', async () => {
  const loaded: string[] = [];
  const screenOf = (name: string) =>
    lazyScreen(name, async () => {
      loaded.push(name);
      return () => <h1>{name}</h1>;
    });
  const First = screenOf('First');
  const Second = screenOf('Second');
  render(<First />);
  await expect.element(page.getByRole('heading')).toHaveTextContent('First');
  // Making the second screen has not loaded it.
  expect(loaded).toEqual(['First']);

  loadScreensWhenIdle();
  // The idle round passes the first screen too, yet 'First' isn't added again, as its component is
  // kept.
  await expect.poll(() => loaded).toEqual(['First', 'Second']);
  render(<Second />);
  // Read at once, without polling, so a first render that is empty would fail here.
  expect(document.querySelector('h1')?.textContent).toBe('Second');
});
