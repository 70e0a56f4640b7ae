import { isSeenIn } from './release_year.ts';
import { stripBracketTags } from './title_tags.ts';
import { isPlausibleReleaseYear } from './title_words.ts';

const EXTRAS = /\b(?:trailer|teaser|sample|recap)\b/g;
const YEARS = /(?<![\p{L}\p{N}])(?:19|20)\d{2}(?![\p{L}\p{N}])/gu;

/**
 * What normalised titles lack although it tells works apart: "Trailer", and years that belong to the name
 * ("Blade Runner 2049").
 */
export function titleDistinctions(title: string, releaseYear: number | undefined): string {
  const isReleaseYear = (year: number): boolean =>
    releaseYear === undefined ? isPlausibleReleaseYear(year) : isSeenIn(year, releaseYear);
  const extras = title.toLowerCase().match(EXTRAS) ?? [];
  const years = stripBracketTags(title).match(YEARS) ?? [];
  return [...extras, ...years.filter((year) => !isReleaseYear(Number(year)))].join(' ');
}
