import { provider } from '../../platform/providers/providers.ts';

/** The device's language as it was at the start. Outdated tags are replaced: "iw" is read as "he". */
export const platformLocaleProvider = provider(() => new Intl.Locale(deviceLanguage()));

/** The window is told the device's language; what `Intl` answers there is that of the browser's own texts. */
function deviceLanguage(): string {
  return globalThis.navigator?.language ?? Intl.DateTimeFormat().resolvedOptions().locale;
}
