import type { OrvyLocale } from './orvy_locale.ts';

const formats: Readonly<Record<OrvyLocale, Intl.NumberFormat>> = {
  fr: formatIn('fr'),
  en: formatIn('en'),
};

/** "7.5" or "7,5": for ratings. */
export function formatOneDecimal(value: number, locale: OrvyLocale = 'en'): string {
  return formats[locale].format(value);
}

function formatIn(locale: OrvyLocale): Intl.NumberFormat {
  return new Intl.NumberFormat(locale, {
    minimumFractionDigits: 1,
    maximumFractionDigits: 1,
    useGrouping: false,
  });
}
