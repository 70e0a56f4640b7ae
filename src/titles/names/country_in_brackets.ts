import { languageForTag } from '../language/language_tags.ts';
import { REGION_TAGS } from '../words/tags.ts';

const IN_BRACKETS = /([([])\s*([A-Z]{2,3})\s*[)\]]/g;
/** Others name a language as well; of these nobody would know which. */
const COUNTRIES = new Map([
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

/**
 * The country that tells a title from its namesakes: "Ghosts (US)". In square brackets most sources write a
 * language.
 */
export function countryIn(title: string): string | undefined {
  for (const [, bracket, tag = ''] of title.matchAll(IN_BRACKETS)) {
    const country = COUNTRIES.get(tag);
    if (country) return country;
    const code = tag.toLowerCase();
    const isKnown =
      tag.length === 2 && (languageForTag(code) !== undefined || REGION_TAGS.has(code));
    if (bracket === '(' && isKnown) return code;
  }
  return undefined;
}
