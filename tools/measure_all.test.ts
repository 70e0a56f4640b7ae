/*
 * Checks that one bad measurement spoils the overall result but doesn't keep the next from being
 * measured and printed. Each row maps names to figures, an error or silence, with the good one
 * last.
 */
import { expect, test, vi } from 'vitest';
import { measureAll } from './measure_all.mjs';
import type { Measurement } from './measurement.ts';

const start = { name: 'A start', value: 1, unit: 'times', atMost: 2 };

// NaN fails each comparison, so it counts as out of its limits even where only `atMost` is set.
test.each<[string, boolean, Record<string, readonly Measurement[] | Error | 'silence'>]>([
  ['all within their limits', true, { start: [start] }],
  ['one out of its limit', false, { slow: [{ ...start, value: 3 }], start: [start] }],
  ['one without a figure', false, { none: [{ ...start, value: NaN }], start: [start] }],
  ['one that fails', false, { broken: new Error('No film'), start: [start] }],
  ['one that never ends', false, { endless: 'silence', start: [start] }],
])('of measurements with %s, the last is told, too', async (_, isGood, results) => {
  const log = vi.spyOn(console, 'log').mockReturnValue();
  const measure = async (name: string) => {
    const result = results[name];
    if (result instanceof Error) throw result;
    if (result === 'silence') return new Promise<never>(() => undefined);
    return result ?? [];
  };
  // One second of patience replaces the usual twenty minutes, so the silent measurement fails
  // soon.
  expect(await measureAll(Object.keys(results), measure, 1000)).toBe(isGood);
  expect(log.mock.calls.flat()).toContainEqual(expect.stringMatching(/^✓ A start/));
  log.mockRestore();
});
