/*
 * Puts one very long word into five controls, with and without the TV layout, and checks that its
 * letters stay within a narrow host.
 */
import { expect, test } from 'vitest';
import { testRoot } from '../../platform/testing/test_root.ts';
import { ChoiceButton } from '../../screens/onboarding/choice_button.tsx';
import { TitledCardRail } from '../cards/titled_card_rail.tsx';
import { FilledButton } from '../controls/button.tsx';
import { PillButton } from '../pages/pill_button.tsx';
import { SettingsRow } from '../rows/settings_row.tsx';
import { ThemeScope } from '../theme/theme_scope.tsx';

const { host, render } = testRoot();
/**
 * 96 letters without a space, far too wide for the 300 pixels of the host on one line.
 */
const WORD = 'Donaudampfschifffahrtsgesellschaftskapitänsmütze'.repeat(2);
const nothing = (): void => undefined;

const views = {
  'a settings row': <SettingsRow title={WORD} subtitle={WORD} hasChevron onTap={nothing} />,
  'a rail': <TitledCardRail title={WORD} cards={[]} rowHeight={100} trailing="12" />,
  'a button': <FilledButton onPressed={nothing}>{WORD}</FilledButton>,
  'a choice': (
    <ChoiceButton icon="" title={WORD} detail={WORD} focusId="choice" onSelect={nothing} />
  ),
  'a pill': <PillButton text={WORD} focusId="pill" isMain onSelect={nothing} />,
};

// Five views in two layouts make ten cases.
test.each(
  Object.entries(views).flatMap(([name, view]) =>
    [false, true].map((isTv) => ({ name, view, isTv })),
  ),
)('one long word stays inside $name (TV: $isTv)', ({ view, isTv }) => {
  host.style.width = '300px';
  render(<ThemeScope isTvLayout={isTv}>{view}</ThemeScope>);
  // A range measures the letters themselves; an element's own box can stay inside the host while
  // its text runs out of it.
  const range = document.createRange();
  const texts = document.createTreeWalker(host, NodeFilter.SHOW_TEXT);
  for (let text = texts.nextNode(); text; text = texts.nextNode()) {
    range.selectNodeContents(text);
    const { left, right } = range.getBoundingClientRect();
    const box = host.getBoundingClientRect();
    // With an ellipsis the hidden letters are still laid out past the edge, so the right side says
    // nothing there. The left side has to hold either way.
    const isCut = getComputedStyle(text.parentElement!).textOverflow === 'ellipsis';
    expect(left).toBeGreaterThanOrEqual(box.left);
    if (!isCut) expect(right).toBeLessThanOrEqual(box.right);
  }
});
