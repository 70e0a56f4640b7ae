import { provider } from '../../platform/providers/providers.ts';
import type { OrvyLocale } from '../texts/orvy_locale.ts';

/** The device's language as it was at the start. Outdated tags are replaced: "iw" is read as "he". */
export const platformLocaleProvider = provider(() => new Intl.Locale(deviceLanguage()));

/** The app's language for that device: English for English ones, French for all others. */
export const platformLanguageProvider = provider<OrvyLocale>((ref) =>
  ref.watch(platformLocaleProvider).language === 'en' ? 'en' : 'fr',
);

/** The window is told the device's language; what `Intl` answers there is that of the browser's own texts. */
function deviceLanguage(): string {
  return globalThis.navigator?.language ?? Intl.DateTimeFormat().resolvedOptions().locale;
}
