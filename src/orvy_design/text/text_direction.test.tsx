import { expect, test } from 'vitest';
import { testRoot } from '../../platform/testing/test_root.ts';
import { ThemeScope } from '../theme/theme_scope.tsx';
import { LabelledName } from './labelled_name.tsx';

const { host, render } = testRoot();
const TITLE = 'رحلة البحث عن الكنز المفقود!';

/** Where a word is drawn. */
function placeOf(word: string): DOMRect {
  const texts = document.createTreeWalker(host, NodeFilter.SHOW_TEXT);
  for (let text = texts.nextNode(); text; text = texts.nextNode()) {
    const start = text.textContent!.indexOf(word);
    if (start < 0) continue;
    const range = document.createRange();
    range.setStart(text, start);
    range.setEnd(text, start + word.length);
    return range.getBoundingClientRect();
  }
  throw new Error(`There is no "${word}".`);
}

test('an Arabic text stands on the left, and its sign at its end', () => {
  render(<ThemeScope isTvLayout={false}>{TITLE}</ThemeScope>);
  expect(placeOf(TITLE).left).toBeCloseTo(host.getBoundingClientRect().left);
  expect(placeOf('!').left).toBeLessThan(placeOf('المفقود').left);
});

test('a long Arabic name behind a time keeps its beginning, and the time its order', () => {
  host.style.width = '160px';
  render(
    <ThemeScope isTvLayout={false}>
      <LabelledName label="20:00–21:00 · " name={TITLE} />
    </ThemeScope>,
  );
  expect(placeOf('20:00').right).toBeLessThan(placeOf('21:00').left);
  expect(placeOf('رحلة').left).toBeGreaterThan(placeOf('21:00').right);
  expect(placeOf('رحلة').right).toBeLessThanOrEqual(host.getBoundingClientRect().right + 1);
});
