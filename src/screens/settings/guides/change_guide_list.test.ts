/*
 * Checks how the stored guides merge with the shown ones, writing each list as a string with one
 * letter per guide so that the order can be read at a glance.
 */
import { expect, test } from 'vitest';
import { EpgGuide } from '../../../core/settings/epg_guide.ts';
import { withShownGuides } from './change_guide_list.ts';

const guides = (ids: string) => Array.from(ids, (id) => EpgGuide.sourceOwn(id));

// In the second case the places of "a" and "c" take "c" and "a" in turn while "b" keeps its own.
// In the last, "x" stays, "b" takes the place of "a", and "a" and "c" follow at the end.
test.each([
  ['abc', 'abc', 'abc'],
  // "b" belongs to a source that is off.
  ['abc', 'ca', 'cba'],
  ['', 'ab', 'ab'],
  ['xa', 'bac', 'xbac'],
])('of %s, shown as %s, %s is stored', (stored, shown, expected) => {
  const next = withShownGuides(guides(stored), guides(shown));
  expect(next.map(({ id }) => id).join('')).toBe(expected);
});
