import { stripLeadingTags } from './title_tags.ts';

const IN_BRACKETS = /[([]\s*([A-Z]{2,3})\s*[)\]]/g;
/** Others stand for the language of a film as well: "(DE)", "(IT)". */
export const COUNTRIES: ReadonlyMap<string, string> = new Map([
  ['US', 'us'],
  ['USA', 'us'],
  ['UK', 'uk'],
  ['GB', 'uk'],
  ['AU', 'au'],
  ['AUS', 'au'],
  ['NZ', 'nz'],
  ['IE', 'ie'],
  ['CA', 'ca'],
]);

/** The country that tells a title from its namesakes: "Ghosts (US)". */
export function countryIn(title: string): string | undefined {
  for (const [, tag = ''] of title.matchAll(IN_BRACKETS)) {
    const country = COUNTRIES.get(tag);
    if (country) return country;
  }
  return undefined;
}

/** The same of a series: "[UK] Ghosts (US)" begins with a language. */
export function countryOfSeries(title = ''): string | undefined {
  return title.includes('(') || title.includes('[')
    ? countryIn(stripLeadingTags(title))
    : undefined;
}
