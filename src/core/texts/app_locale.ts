import { provider } from '../../platform/providers/providers.ts';
import { platformLanguageProvider } from '../environment/platform_locale.ts';
import { appSettingsProvider } from '../settings/app_settings_notifier.ts';
import type { OrvyLocale } from './orvy_locale.ts';

/** What the user chose, else what suits the device. */
export const appLocaleProvider = provider<OrvyLocale>((ref) => {
  const chosen = ref.watch(appSettingsProvider, ({ value }) => value?.localeOverride);
  return chosen ?? ref.watch(platformLanguageProvider);
});

/** The tag for texts, formats and the page itself; our languages are named by their own tags. */
export const uiLocaleProvider = appLocaleProvider;
