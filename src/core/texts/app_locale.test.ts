/*
 * Checks which language the app shows, how a rating is written and how a time of day follows the
 * time zone. Its helper textsOn builds a fresh container per case with a fake device locale and
 * fake settings, then reads the language twice: once before the settings have loaded and once
 * after. The first reading shows the device's language, the second lets a setting win.
 */
import { expect, test, vi } from 'vitest';
import {
  asyncProvider,
  override,
  overrideValue,
  ProviderContainer,
} from '../../platform/providers/providers.ts';
import { platformLocaleProvider } from '../environment/platform_locale.ts';
import type { AppSettings } from '../settings/app_settings.ts';
import { appSettingsProvider } from '../settings/app_settings_notifier.ts';
import { uiLocaleProvider } from './app_locale.ts';
import { formatOneDecimal } from './format_one_decimal.ts';
import { lookupOrvyL10n } from './orvy_l10n.ts';
import type { OrvyLocale } from './orvy_locale.ts';
import { timeOfDay } from './time_of_day.ts';

async function textsOn(device: string, localeOverride?: OrvyLocale) {
  // The settings arrive through a promise, so there is a moment without a value. The cast lets the
  // object carry only localeOverride, the one field that the locale provider selects.
  const settings = asyncProvider(async () => ({ localeOverride }) as AppSettings);
  const container = new ProviderContainer({
    overrides: [
      overrideValue(platformLocaleProvider, new Intl.Locale(device)),
      override(appSettingsProvider, settings),
    ],
  });
  // This has to be read before the await: there is no settings value yet, so the device alone
  // decides.
  const whileLoading = container.read(uiLocaleProvider);
  await container.read(appSettingsProvider.future);
  return [whileLoading, lookupOrvyL10n(container.read(uiLocaleProvider)).common.add];
}

// With fr-FR and the setting en, the first reading is still fr, while the text after loading is
// "Add". German has no table, and the expected fallback is French.
test.each([
  ['en-US', undefined, ['en', 'Add']],
  ['fr-CA', undefined, ['fr', 'Ajouter']],
  ['de-DE', undefined, ['fr', 'Ajouter']],
  ['fr-FR', 'en', ['fr', 'Add']],
] as const)('a device in %s with the setting %s', async (device, setting, expected) => {
  expect(await textsOn(device, setting)).toEqual(expected);
});

test('a rating has one decimal, with the mark of the language', () => {
  // The last call leaves out the locale and so uses en; 6.68 is rounded to 6.7.
  expect([formatOneDecimal(7.5, 'fr'), formatOneDecimal(7, 'en'), formatOneDecimal(6.68)]).toEqual([
    '7,5',
    '7.0',
    '6.7',
  ]);
});

test('times follow a device that travels', () => {
  const time = new Date('2026-07-01T18:00Z');
  const times = ['Europe/Paris', 'Africa/Lagos', 'Asia/Kathmandu'].map((zone) => {
    // The zone changes between calls in one process, so a result tied to the first zone would
    // fail. In July, 18:00 UTC is 20:00 in Paris (+2), 19:00 in Lagos (+1) and 23:45 in Kathmandu
    // (+5:45).
    vi.stubEnv('TZ', zone);
    return timeOfDay(time, 'fr');
  });
  // Restored before the assertion, so that a failed comparison does not leave the last zone set
  // for later tests.
  vi.unstubAllEnvs();
  expect(times).toEqual(['20:00', '19:00', '23:45']);
});
