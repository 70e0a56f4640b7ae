import { stripBracketTags, stripLeadingNumbering, stripLeadingTags } from './title_tags.ts';
import {
  isPlausibleReleaseYear,
  isReleaseToken,
  isYearToken,
  releaseTokenKey,
  splitDottedTitle,
  splitWords,
  stripFileEnding,
  stripReleaseGroup,
} from './title_words.ts';

const SEPARATOR = /^[-–—|:•·~/_]+$/;

/** The title to show for a catalogue entry: without tags, qualities and the year of a release name. */
export function cleanCatalogTitle(title: string, stripTags = stripLeadingTags): string {
  const written = title.trim();
  const name = stripBracketTags(stripLeadingNumbering(stripTags(stripFileEnding(written))));
  const spaced = splitDottedTitle(name);
  const words = splitWords(spaced);
  const isFileName = spaced !== name;
  if (isFileName && isReleaseToken(releaseTokenKey(stripReleaseGroup(words.at(-1)!)))) words.pop();
  const isReleaseName =
    spaced !== written || words.some((word) => isReleaseToken(releaseTokenKey(word)));
  while (words.length > 1 && isReleaseEnding(words.at(-1)!, isReleaseName)) words.pop();
  while (words.length > 1 && SEPARATOR.test(words[0]!)) words.shift();
  return words.join(' ') || written;
}

function isReleaseEnding(word: string, isReleaseName: boolean): boolean {
  if (SEPARATOR.test(word)) return true;
  const key = releaseTokenKey(word);
  if (isReleaseToken(key)) return true;
  // "Blade Runner 2049" ends in a year that belongs to it.
  return isReleaseName && isYearToken(key) && isPlausibleReleaseYear(Number(key));
}
