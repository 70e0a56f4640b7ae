/*
 * Measures how the dash of the current title fills, with fake timers in place of a real turn. The
 * widths are read from the drawn page, so the stylesheet counts too.
 */
import { flushSync } from 'react-dom';
import { expect, onTestFinished, test, vi } from 'vitest';
import { testRoot } from '../../platform/testing/test_root.ts';
import { PageDashes } from './page_dashes.tsx';
import { TURN_MS } from './use_rotation.ts';

const { host, render } = testRoot();

test('a dash fills while its turn runs, and is whole without one; a TV draws nothing in between', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const show = (turn: number, isRunning: boolean) =>
    render(<PageDashes count={3} index={1} {...{ turn, isRunning }} />);
  /** How much of each dash is filled. */
  const shares = () =>
    [...host.firstElementChild!.children].map((dash) => {
      const fill = dash.firstElementChild?.getBoundingClientRect().width ?? 0;
      return fill / dash.getBoundingClientRect().width;
    });
  show(1, true);
  expect(shares()).toEqual([0, 0, 0]);
  // The ticks set state outside any React event, so flushSync draws them before measuring. Half of
  // 9000 ms holds six ticks of 750 ms: 6 of 12 steps, or 0.5.
  flushSync(() => vi.advanceTimersByTime(TURN_MS / 2));
  expect(shares()).toEqual([0, 0.5, 0]);
  expect(document.getAnimations()).toEqual([]);
  show(2, true);
  expect(shares()).toEqual([0, 0, 0]);
  show(3, false);
  expect(shares()).toEqual([0, 1, 0]);
});
