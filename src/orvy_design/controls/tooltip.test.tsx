/*
 * Checks through the back button that its tooltip appears on hover and goes when the mouse leaves.
 */
import { expect, it } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { testRoot } from '../../platform/testing/test_root.ts';
import { PageBackButton } from './page_back_button.tsx';

const { render } = testRoot();

it('explains a button on which the mouse rests', async () => {
  // Searches the whole document, as the popup is rendered through a portal; undefined means that
  // none is shown.
  const tooltip = () => document.querySelector('[role=tooltip]')?.textContent;
  render(<PageBackButton label="Back" onPressed={() => {}} />);
  await userEvent.hover(page.getByRole('button'));
  await expect.poll(tooltip).toBe('Back');
  await userEvent.unhover(page.getByRole('button'));
  await expect.poll(tooltip).toBeUndefined();
});
