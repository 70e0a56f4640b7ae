/*
 * Checks which language somebody hears films in and which they read, from the device's locale and
 * two settings. Each case gets its own container with both replaced, waits for the settings and
 * then reads the two providers.
 */
import { expect, test } from 'vitest';
import { platformLocaleProvider } from '../../core/environment/platform_locale.ts';
import type { AppSettings } from '../../core/settings/app_settings.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import {
  asyncProvider,
  override,
  overrideValue,
  ProviderContainer,
} from '../../platform/providers/providers.ts';
import { ownLanguageProvider, viewerLanguageProvider } from './viewer_language.ts';

type LanguageSettings = Partial<Pick<AppSettings, 'localeOverride' | 'preferredAudioLanguageCode'>>;

async function viewerOn(device: string, settings: LanguageSettings = {}) {
  const container = new ProviderContainer({
    overrides: [
      overrideValue(platformLocaleProvider, new Intl.Locale(device)),
      override(
        appSettingsProvider,
        asyncProvider(async () => settings as AppSettings),
      ),
    ],
  });
  // Until the settings have loaded, the providers see no choice at all, and a chosen language
  // would be missed.
  await container.read(appSettingsProvider.future);
  return {
    hears: container.read(viewerLanguageProvider),
    reads: container.read(ownLanguageProvider),
  };
}

// Without a chosen sound, both answers agree. Catalan goes by its region, Spain or France; "eu"
// names none, so its likely region, Spain, decides.
test.each([
  ['en-GB', 'en'],
  ['fr-CA', 'fr'],
  ['es-MX', 'es'],
  ['pt-BR', 'pt'],
  ['zh-TW', 'zh'],
  ['nb-NO', 'no'],
  ['iw-IL', 'he'],
  ['fil-PH', 'tl'],
  ['ca-ES', 'es'],
  ['ca-FR', 'fr'],
  ['eu', 'es'],
  ['gl', 'es'],
  ['cy-GB', 'en'],
])('a device in %s without settings: films in %s', async (device, language) => {
  expect(await viewerOn(device)).toEqual({ hears: language, reads: language });
});

// English chosen on a German device leaves German, but French chosen there counts. A language
// chosen for sound changes only what is heard.
test.each<[string, LanguageSettings, string, string]>([
  ['de', { localeOverride: 'en' }, 'de', 'de'],
  ['de', { localeOverride: 'fr' }, 'fr', 'fr'],
  ['fr', { localeOverride: 'en' }, 'en', 'en'],
  ['en', { localeOverride: 'fr' }, 'fr', 'fr'],
  ['es', { preferredAudioLanguageCode: 'en' }, 'en', 'es'],
  ['fr', { preferredAudioLanguageCode: 'nb', localeOverride: 'en' }, 'no', 'en'],
])(
  'a device in %s with %j: films in %s, subtitles in %s',
  async (device, settings, hears, reads) => {
    expect(await viewerOn(device, settings)).toEqual({ hears, reads });
  },
);
