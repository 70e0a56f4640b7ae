/*
 * Checks on a mobile page that the manager opens a source that has groups, and that search and
 * move buttons go by the names shown.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { groupOf } from '../../../live/catalog/testing/channels.ts';
import { onPage } from '../../../orvy_design/testing/on_page.tsx';
import { testRoot } from '../../../platform/testing/test_root.ts';
import { LiveGroupsManager } from './live_groups_manager.tsx';

const { render } = testRoot();

/**
 * One label serves as id and as name. The empty visibility map leaves all groups visible.
 */
const entry = (label: string, groupNames: readonly string[]) => ({
  sourceId: label,
  label,
  groups: groupNames.map((name) => groupOf(name)),
  visibility: new Map<string, boolean>(),
});

test('the groups of the first source that has any are found, and moved, by the names people see', async () => {
  const entries = [entry('Films', []), entry('Home', ['FR| GÉNÉRALISTES ᴴᴰ', 'FR| CANAL+'])];
  render(onPage(<LiveGroupsManager entries={entries} isEmbedded />, { surface: 'mobile' }));
  // Films has no groups, so this button can only come from Home. Its name lacks the 'FR| ' in
  // front.
  await expect.element(page.getByRole('button', { name: 'Move CANAL+' })).toBeVisible();
  // The raised letters ᴴᴰ match a plain 'hd', as 'generalistes' below matches the accented name.
  await page.getByRole('textbox').fill('hd');
  await expect.element(page.getByRole('switch')).toHaveTextContent('GÉNÉRALISTES HD');
  await page.getByRole('textbox').fill('generalistes');
  await expect.element(page.getByRole('switch')).toHaveTextContent('GÉNÉRALISTES HD');
  await page.getByRole('textbox').fill('hdx');
  await expect.element(page.getByRole('paragraph').filter({ hasText: 'No results' })).toBeVisible();
});
