import { stripLeadingTags } from './title_tags.ts';
import {
  isPlausibleReleaseYear,
  isReleaseToken,
  releaseTokenKey,
  splitDottedTitle,
  splitWords,
} from './title_words.ts';

const YEAR = /(?:19|20)\d{2}/;
const LAST_BRACKETED_YEAR = /^.*[([]\s*((?:19|20)\d{2})\s*[)\]]/s;
const TRAILING_YEAR = /(?:^|[\s._-])((?:19|20)\d{2})\s*$/;

/** The year in brackets, or the one that ends the title before its release words. */
export function parseReleaseYear(title: string): number | undefined {
  if (!YEAR.test(title)) return undefined;
  const bracketed = bracketedYearIn(title);
  if (bracketed !== undefined) return bracketed;
  const words = splitWords(splitDottedTitle(stripLeadingTags(title)));
  while (words.length > 1 && isReleaseToken(releaseTokenKey(words.at(-1)!))) words.pop();
  // A title made of a year alone names no release year.
  if (words.length < 2) return undefined;
  const year = Number(TRAILING_YEAR.exec(words.join(' '))?.[1]);
  return isPlausibleReleaseYear(year) ? year : undefined;
}

/** Only films and series are called like "Heat (1995)". */
export function bracketedYearIn(title: string): number | undefined {
  const [, year] = LAST_BRACKETED_YEAR.exec(title) ?? [];
  return year === undefined ? undefined : Number(year);
}

/** Countries see a film up to a year apart; a remake is further away. */
export function isSeenIn(year: number, releaseYear: number): boolean {
  return Math.abs(year - releaseYear) <= 1;
}
