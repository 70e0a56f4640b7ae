import type { OrvyLocale } from './orvy_locale.ts';

/** A count as people write it: "12,034" or "12 034". */
export function decimal(value: number, locale: OrvyLocale): string {
  return value.toLocaleString(locale);
}
