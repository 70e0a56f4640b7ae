import type { OrvyLocale } from './orvy_locale.ts';

/** "7.5" or "7,5": for ratings. */
export function formatOneDecimal(value: number, locale: OrvyLocale = 'en'): string {
  return value.toLocaleString(locale, {
    minimumFractionDigits: 1,
    maximumFractionDigits: 1,
    useGrouping: false,
  });
}
