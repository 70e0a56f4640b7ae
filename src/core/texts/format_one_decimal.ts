/*
 * Writes a number with exactly one decimal in the reader's language, keeping one formatter per
 * language for later calls.
 */
import type { OrvyLocale } from './orvy_locale.ts';

const formats = new Map<OrvyLocale, Intl.NumberFormat>();

/** "7.5" or "7,5": for ratings. */
export function formatOneDecimal(value: number, locale: OrvyLocale = 'en'): string {
  const format = formats.get(locale) ?? formatIn(locale);
  formats.set(locale, format);
  return format.format(value);
}

function formatIn(locale: OrvyLocale): Intl.NumberFormat {
  // With both limits at 1, 7 becomes "7.0" and 6.68 becomes "6.7". Without grouping, 1234.5 stays
  // "1234.5".
  return new Intl.NumberFormat(locale, {
    minimumFractionDigits: 1,
    maximumFractionDigits: 1,
    useGrouping: false,
  });
}
