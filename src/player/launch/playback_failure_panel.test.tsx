/*
 * Draws the failure panel for a playback conflict and checks that the device is part of the
 * dialog's name and the profile part of its alert.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { PlaybackConflictException } from '../../core/errors/value_validation_errors.ts';
import { onPage } from '../../orvy_design/testing/on_page.tsx';
import { testRoot } from '../../platform/testing/test_root.ts';
import { PlaybackFailurePanel } from './playback_failure_panel.tsx';

const { render } = testRoot();

test('screen readers tell why a film can not start', async () => {
  // With both names given, neither of the general texts for a nameless device or profile is used.
  const error = new PlaybackConflictException('Busy', { device: 'Salon', profile: 'Ben' });
  render(onPage(<PlaybackFailurePanel error={error} onClose={() => {}} />, { surface: 'mobile' }));
  await expect.element(page.getByRole('dialog', { name: /Salon/ })).toBeVisible();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Ben');
});
