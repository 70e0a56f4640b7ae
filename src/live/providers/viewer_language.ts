import { platformLocaleProvider } from '../../core/environment/platform_locale.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { provider } from '../../platform/providers/providers.ts';
import { preferredLanguageOf } from '../../titles/language/preferred_language.ts';

/**
 * The language in which somebody watches television, as titles have it: the one chosen for sound, else the app's, else
 * the device's. Before the settings are read it's the latter.
 */
export const viewerLanguageProvider = provider<string>((ref) => {
  const chosen = ref.watch(
    appSettingsProvider,
    ({ value }) => value?.preferredAudioLanguageCode ?? value?.localeOverride,
  );
  const { language } = ref.watch(platformLocaleProvider);
  return preferredLanguageOf(chosen ?? language) ?? language;
});
