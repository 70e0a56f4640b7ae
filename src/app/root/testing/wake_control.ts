import type { Locator, Page } from 'playwright-core';

/** Moves the mouse until the player shows this control: it hides them all while nobody does. */
export async function wakeControl(page: Page, name: string): Promise<Locator> {
  const control = page.getByRole('button', { name });
  for (let x = 300; !(await control.isVisible()); x = 900 - x) await page.mouse.move(x, 300);
  return control;
}
