/*
 * Tests the fitted texts in the browser's real layout, with letters of ten pixels so that widths
 * can be counted in letters. A view is rendered into a host of a given number of letters, and once
 * it has been fitted, the tests compare what can be read, what is in the page and how wide the
 * boxes are.
 */
import type { ReactNode } from 'react';
import { beforeEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { nextFrame } from '../../platform/testing/next_frame.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import { ThemeScope } from '../theme/theme_scope.tsx';
import { ClampedText } from './clamped_text.tsx';
import { OrphanFreeText } from './orphan_free_text.tsx';
import { SmartTitleText } from './smart_title_text.tsx';
import { TruncatedFitText } from './truncated_fit_text.tsx';

const { host, render } = testRoot();

beforeEach(() => {
  // Ten pixels a letter.
  host.style.font = '10px/20px monospace';
  // The width of a monospace letter depends on the machine's font; the spacing makes up the
  // difference, so a letter of 6 pixels gets 4 more.
  host.style.letterSpacing = `${10 - letterWidth()}px`;
});

function letterWidth(): number {
  // A canvas knows nothing of the host's letter spacing, so this is the bare width of the letter.
  const context = document.createElement('canvas').getContext('2d')!;
  context.font = '10px monospace';
  return context.measureText('a').width;
}

async function show(view: ReactNode, letters: number): Promise<void> {
  // The extra pixel keeps rounding from pushing out the last letter: 8 letters get 81 pixels.
  host.style.width = `${letters * 10 + 1}px`;
  render(<ThemeScope isTvLayout={false}>{view}</ThemeScope>);
  // Texts are fitted in the frame in which they appear, once no font is on its way.
  await document.fonts.ready;
  // A ResizeObserver reports after the animation callbacks of its frame, so waiting for one frame
  // might end before the fit.
  await nextFrame();
  await nextFrame();
}

/** What can be read on the screen. */
function readable(): string {
  // A shortened copy comes after the whole text in the page, so the last span with a height is the
  // one that is seen.
  const lines = [...host.querySelectorAll('span')].filter(({ offsetHeight }) => offsetHeight > 0);
  return lines.at(-1)!.textContent;
}

// In 8 letters the second line holds "three…". "three -…" and "three:…" would fit as well, but the
// separator and the colon are dropped.
test.each([
  ['a title that fits', 'One two three', 10, 'One two three'],
  ['after a word, without a lone separator', 'One two three - four five', 8, 'One two three…'],
  ['without the colon of the last word', 'One two three: four five', 8, 'One two three…'],
  ['not at all when a word is too wide', 'One Donaudampfschiff two', 8, 'One Donaudampfschiff two'],
])('a title is cut: %s', async (_where, text, letters, expected) => {
  await show(<SmartTitleText text={text} />, letters);
  expect(readable()).toBe(expected);
  // Readers aloud get all of it.
  expect(host.textContent).toContain(text);
});

// Two lines of 8 letters hold 16 letters of the long word. The 40 spaces collapse to one on the
// screen but still count in the string, so the painted part is much longer than 16 characters.
test.each([
  ['as far as it fits', 'One two three', 'One two three'],
  ['up to a word', 'One two three Élan vital', 'One two three '],
  ['up to a letter', 'Donaudampfschifffahrt', 'Donaudampfschiff'],
  [
    'past what takes no room',
    `One${' '.repeat(40)}two three Élan`,
    `One${' '.repeat(40)}two three `,
  ],
])('of a title on two lines only these are painted: %s', async (_what, text, expected) => {
  await show(<ClampedText text={text} maxLines={2} />, 8);
  expect(host.textContent).toBe(text);
  const [painted, ...rest] = host.querySelector('span > span:last-child')!.childNodes;
  expect(painted!.textContent).toBe(expected);
  // What follows the painted part stays in the page and is merely transparent.
  for (const node of rest) expect(getComputedStyle(node as Element).color).toBe('rgba(0, 0, 0, 0)');
});

test('the mouse finds the whole of a title that was cut', async () => {
  const text = 'One two three four five';
  await show(<SmartTitleText text={text} hasTooltip />, 8);
  await userEvent.hover(host.querySelector('div')!.firstElementChild!);
  await expect.poll(() => document.querySelector('[role=tooltip]')?.textContent).toBe(text);
});

// The cut to 14 letters is 7 from the start, the sign, and 6 from the end.
test.each([
  ['short text', 20, 'short text'],
  ['abcdefghijklmnopqrstuvwxyz', 14, 'abcdefg…uvwxyz'],
  // Too little would be left at the end.
  ['abcdefghijklmnopqrstuvwxyz', 13, 'abcdefghijklmnopqrstuvwxyz'],
])('the middle of "%s" is left out in %i letters', async (text, letters, expected) => {
  await show(<TruncatedFitText text={text} />, letters);
  expect(readable()).toBe(expected);
});

test('the middle is never cut within an emoji', async () => {
  // One visible sign, but 11 UTF-16 units: four emoji of two units and three joiners. A cut at any
  // index could split it.
  const family = '👨‍👩‍👧‍👦';
  await show(<TruncatedFitText text={family.repeat(60)} />, 40);
  const kept = readable().split('…');
  expect(kept).toHaveLength(2);
  // Nothing remains without the whole families, so neither part holds a piece of one.
  expect(kept.map((part) => part.replaceAll(family, ''))).toEqual(['', '']);
});

test('a paragraph gets narrower until its last word has company, but no longer', async () => {
  const width = () => host.querySelector<HTMLElement>('span:last-child')!.offsetWidth;
  // In 16 letters the first three words take 14 and "dddd" would stand alone. Two lines of 20
  // pixels make the height of 40.
  await show(<OrphanFreeText text="aaaa bbbb cccc dddd" />, 16);
  // "cccc" moves down once 14 letters no longer fit.
  expect([width(), host.offsetHeight]).toEqual([137, 40]);

  // With two words that don't fit on one line, no narrower box gives the last one company, so the
  // full 161 pixels stay.
  await show(<OrphanFreeText text="aaaaaaaaaaaaaa dddd" />, 16);
  expect(width()).toBe(161);
});

test('a text is fitted again when its box or its words change', async () => {
  await show(<SmartTitleText text="One two three four five" />, 8);
  expect(readable()).toBe('One two three…');
  // Here only the width changes, in the next call the words as well.
  await show(<SmartTitleText text="One two three four five" />, 30);
  expect(readable()).toBe('One two three four five');
  // The second line is "eight nine…" with 11 letters; "ten" would no longer fit in 12.
  await show(<SmartTitleText text="Six seven eight nine ten eleven" />, 12);
  expect(readable()).toBe('Six seven eight nine…');
});

test('a box that takes the width of its text does not shrink with the cut', async () => {
  const text = 'One two three four five';
  // The whole text needs 230 pixels, so the box takes its maximum of 100. If it shrank to the cut
  // text, its new width would call for another fit.
  await show(
    <div style={{ display: 'inline-block', maxWidth: 100 }}>
      <SmartTitleText text={text} />
    </div>,
    30,
  );
  expect(readable()).toBe('One two three…');
  expect(host.querySelector('div')!.offsetWidth).toBe(100);
});
