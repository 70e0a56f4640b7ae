/*
 * Checks which rows the picker offers before anything is typed, for two device languages, with no
 * audio language chosen.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { platformLocaleProvider } from '../../../core/environment/platform_locale.ts';
import type { AppSettings } from '../../../core/settings/app_settings.ts';
import { appSettingsProvider } from '../../../core/settings/app_settings_notifier.ts';
import { onPage } from '../../../orvy_design/testing/on_page.tsx';
import {
  AsyncValue,
  override,
  overrideValue,
  provider,
} from '../../../platform/providers/providers.ts';
import { testRoot } from '../../../platform/testing/test_root.ts';
import { AudioLanguagePicker } from './audio_language_picker.tsx';

const { render } = testRoot();

// Spanish is not among the usual languages, so it gets a row of its own and is named in the first
// one. English is there already and is also the language of the app, so no row is added and the
// first one says "Same as Orvy".
test.each([
  ['es-MX', ['Language of the device Spanish', 'French Français', 'English', 'Spanish Español']],
  ['en-GB', ['Same as Orvy', 'French Français', 'English']],
])('on a device in %s people choose from %j', async (device, expected) => {
  const overrides = [
    overrideValue(platformLocaleProvider, new Intl.Locale(device)),
    override(
      appSettingsProvider,
      provider(() => AsyncValue.data({} as AppSettings)),
    ),
  ];
  const picker = <AudioLanguagePicker selected={undefined} onChanged={() => undefined} />;
  render(onPage(picker, { surface: 'desktop', overrides }));
  const choices = page.getByRole('radio');
  // Waits for the rows, which elements() below does not do, and checks that no choice selects the
  // first.
  await expect.element(choices.first()).toBeChecked();
  const texts = choices.elements().map((one) => (one as HTMLElement).innerText);
  // Name and native name may stand on separate lines, so every run of white space becomes one
  // space.
  expect(texts.map((text) => text.split(/\s+/).join(' ').trim())).toEqual(expected);
});
