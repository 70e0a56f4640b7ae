import type { OrvyL10n } from '../../../core/texts/orvy_l10n.ts';
import type { OrvyLocale } from '../../../core/texts/orvy_locale.ts';

/** Each language calls itself by its own name, so that people find back. */
const OWN_NAMES: Readonly<Record<OrvyLocale, string>> = { fr: 'Français', en: 'English' };

export function localeName({ settings }: OrvyL10n, locale: OrvyLocale | undefined): string {
  return locale ? OWN_NAMES[locale] : settings.deviceLanguage;
}
