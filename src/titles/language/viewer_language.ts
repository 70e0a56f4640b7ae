import { platformLocaleProvider } from '../../core/environment/platform_locale.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { appLocaleProvider } from '../../core/texts/app_locale.ts';
import { OrvyLocale } from '../../core/texts/orvy_locale.ts';
import { provider } from '../../platform/providers/providers.ts';
import { LANGUAGE_TAGS } from '../words/tags.ts';
import { preferredLanguageOf } from './preferred_language.ts';

const LANGUAGES_OF_TITLES = new Set([...LANGUAGE_TAGS.values()].flatMap((all) => [...all]));

/** In which somebody wants to hear films and channels, as titles have it: the language chosen for sound, else their own. */
export const viewerLanguageProvider = provider<string>((ref) => {
  const chosen = ref.watch(appSettingsProvider, ({ value }) => value?.preferredAudioLanguageCode);
  return preferredLanguageOf(chosen) ?? ref.watch(ownLanguageProvider);
});

/** What somebody speaks, and reads in subtitles: the device's language where Orvy doesn't speak it, else that of Orvy. */
export const ownLanguageProvider = provider<string>((ref) => {
  const device = ref.watch(platformLocaleProvider);
  const chosen = ref.watch(appSettingsProvider, ({ value }) => value?.localeOverride);
  const isSpoken = OrvyLocale.values.some((locale) => locale === device.language);
  // Other devices have Orvy in French anyway: who chooses it there speaks it, but many choose English who don't.
  return isSpoken || chosen === 'fr' ? ref.watch(appLocaleProvider) : languageOfTitles(device);
});

/** Titles don't tell languages such as Catalan: who speaks one hears that of the region. */
function languageOfTitles(device: Intl.Locale): string {
  const language = preferredLanguageOf(device.language) ?? device.language;
  if (LANGUAGES_OF_TITLES.has(language)) return language;
  const { region } = device.maximize();
  const ofRegion = new Intl.Locale('und', { region }).maximize().language;
  return preferredLanguageOf(ofRegion) ?? language;
}
