/*
 * Checks by the places of single words on the screen how Arabic text is laid out, alone and behind
 * a time in a narrow box.
 */
import { expect, test } from 'vitest';
import { placeOf } from '../../platform/testing/place_of.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import { ThemeScope } from '../theme/theme_scope.tsx';
import { LabelledName } from './labelled_name.tsx';

const { host, render } = testRoot();
const TITLE = 'رحلة البحث عن الكنز المفقود!';

const placeIn = (word: string) => placeOf(word, host);

test('an Arabic text stands on the left, and its sign at its end', () => {
  render(<ThemeScope isTvLayout={false}>{TITLE}</ThemeScope>);
  expect(placeIn(TITLE).left).toBeCloseTo(host.getBoundingClientRect().left);
  // Arabic runs from right to left, so a sign that ends the title belongs to the left of its last
  // word.
  expect(placeIn('!').left).toBeLessThan(placeIn('المفقود').left);
});

test('a long Arabic name behind a time keeps its beginning, and the time its order', () => {
  host.style.width = '160px';
  render(
    <ThemeScope isTvLayout={false}>
      <LabelledName label="20:00–21:00 · " name={TITLE} />
    </ThemeScope>,
  );
  // Digits have no strong direction of their own, so Arabic text around them could swap the two
  // times.
  expect(placeIn('20:00').right).toBeLessThan(placeIn('21:00').left);
  expect(placeIn('رحلة').left).toBeGreaterThan(placeIn('21:00').right);
  // The first word must lie within the box, with a pixel for rounding: what is cut is the name's
  // end.
  expect(placeIn('رحلة').right).toBeLessThanOrEqual(host.getBoundingClientRect().right + 1);
});
