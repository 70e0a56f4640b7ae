/*
 * Draws a switch and a group of options in both layouts, finds them by role, name and checked
 * state, and presses them. Both report to one mock, whose calls then show what got through and in
 * which order.
 */
import { expect, it, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { testRoot } from '../../platform/testing/test_root.ts';
import { ThemeScope } from '../theme/theme_scope.tsx';
import { ChoiceGroup } from './choice_group.tsx';
import { ToggleRow } from './toggle_row.tsx';

const { render } = testRoot();

it.each([
  ['a phone', false],
  ['a TV', true],
])('rows tell a screen reader on %s what is on', async (_where, isTv) => {
  const onChanged = vi.fn<(value: unknown) => void>();
  render(
    <ThemeScope isTvLayout={isTv}>
      <ToggleRow title="Subtitles" value onChanged={onChanged} />
      <ChoiceGroup
        options={[
          { value: 'auto', label: 'Automatic' },
          { value: 'high', label: 'High' },
        ]}
        selected="auto"
        onChanged={onChanged}
      />
    </ThemeScope>,
  );
  await userEvent.click(page.getByRole('switch', { name: 'Subtitles', checked: true }));
  await userEvent.click(page.getByRole('radio', { name: 'High', checked: false }));
  // `selected` is fixed here, so Automatic stays checked although High was pressed.
  await expect.element(page.getByRole('radio', { name: 'Automatic', checked: true })).toBeVisible();
  (page.getByRole('radio', { name: 'Automatic' }).element() as HTMLElement).click();
  // The switch was on and reports false. The press on Automatic adds no call, as an option already
  // chosen only calls `onKept`, which isn't given.
  expect(onChanged.mock.calls).toEqual([[false], ['high']]);
});
