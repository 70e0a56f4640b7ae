/*
 * Drives the logo slot through a whole change from idle to busy in a real browser. The same root
 * is drawn again with other task labels, so the slot is updated rather than mounted anew, and what
 * it shows is read from the test ids of its content.
 */
import { expect, it } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { testRoot } from '../../platform/testing/test_root.ts';
import { ShellSettingsScope } from '../shells/shell_settings_scope.tsx';
import { BrandLogoSlot } from './brand_logo_slot.tsx';

const { host, render } = testRoot();

it('gives way to a loader while the app works, and says at what', async () => {
  // An empty list means idle here, so `isBusy` can't contradict the labels.
  const show = (taskLabels: readonly string[]) =>
    render(
      <ShellSettingsScope isBusy={taskLabels.length > 0} taskLabels={taskLabels}>
        <BrandLogoSlot mode="wordmark" tone="color" size={18} />
      </ShellSettingsScope>,
    );
  const contents = () =>
    Array.from(host.querySelectorAll<HTMLElement>('[data-testid]'), (one) => one.dataset['testid']);

  show([]);
  expect(contents()).toEqual(['brand-logo-slot:logo']);
  show(['Indexing A', 'Indexing B']);
  // Polled, because the logo stays in the document beside the loader until its exit animation is
  // over.
  await expect.poll(contents).toEqual(['brand-logo-slot:loader']);
  // A slot of 18 asks for the 'sm' loader, which is 16 high.
  expect(page.getByLabelText('Loading').element().clientHeight).toBe(16);

  await userEvent.hover(page.getByLabelText('Loading'));
  const tooltip = () => document.querySelector('[role=tooltip]')?.textContent;
  await expect.poll(tooltip).toBe('• Indexing A\n• Indexing B');
  show(['Indexing B']);
  // The tooltip is still open and must follow the list; a single task gets no bullet.
  await expect.poll(tooltip).toBe('Indexing B');
});
