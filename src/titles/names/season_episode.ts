import { composeLetters } from '../../core/letters/lower_case.ts';
import { languageForTag } from '../language/language_tags.ts';
import { cleanCatalogTitle } from './clean_catalog_title.ts';
import { hasOnlyFileWords } from './file_words.ts';
import { normalizeTitle } from './normalize_title.ts';
import { stripFileEnding } from './title_words.ts';

export interface SeasonEpisode {
  readonly season: number;
  readonly episode: number;
}

/** Where a title has its number. */
interface NumberedTitle extends SeasonEpisode {
  readonly before: string;
  readonly after: string;
}

/** All that the patterns below can match has this in it, and most titles of films have not. */
const MAYBE_NUMBERED = /[sx]\d|\d-\d|on\s+\d|[ep]\.?\s*\d/i;
const SEASON_AND_EPISODE = [
  /(?<![a-z0-9])s(\d{1,3})[^a-z0-9]*e(?:p(?:isode)?)?[\s.]*(\d{1,3})(?![0-9])/,
  /(?<![a-z0-9])(\d{1,2})x(\d{1,3})(?![0-9])/,
  /season\s+(\d{1,3})\s+ep(?:isode)?\s*\.?\s*(\d{1,3})/,
  /saison\s+(\d{1,3})\s+ep(?:isode)?\s*\.?\s*(\d{1,3})/,
  /(?:^|[^a-z0-9])(\d{1,2})-(\d{2})(?:[^a-z0-9]|$)/,
];
const EPISODE_ALONE = /(?:^|[\s\-_.])ep?\.?\s*(\d{1,3})(?:[\s\-_.]|$)/;

const EPISODE_CODE = /\bS\d{1,2}E\d{1,2}\b/gi;
const CROSS_CODE = /\b\d{1,2}x\d{1,2}\b/gi;
const WHITE_SPACE = /\s+/g;
const DOTS_AND_UNDERSCORES = /[._]+/g;
const LAST_SEPARATORS = /[\s\-–—:|•([]+$/;
const FIRST_SEPARATORS = /^[\s\-–—:.|•)\]]+/;

export function parseSeasonEpisode(title: string): SeasonEpisode | undefined {
  const { season, episode } = findNumber(title) ?? {};
  return season === undefined || episode === undefined ? undefined : { season, episode };
}

/** What stands before the number of an episode; where nothing does, the title without the number. */
export function seriesTitleOfEpisode(title: string, normalizedTitle: string): string | undefined {
  const before = findNumber(title)?.before ?? '';
  const name = spaced(before, title).replace(LAST_SEPARATORS, '').trim();
  if (normalizeTitle(name) !== '' && !isLanguageTag(name)) return name;
  const rest = title
    .replace(EPISODE_CODE, ' ')
    .replace(CROSS_CODE, ' ')
    .replace(WHITE_SPACE, ' ')
    .trim();
  return rest || (normalizedTitle ? title : undefined);
}

/** What follows the number in the title of an episode: its own name, if it has one. */
export function episodeNameIn(written: string, seriesTitle: string): string {
  const title = stripFileEnding(written);
  const after = spaced(findNumber(title)?.after ?? title, title).replace(FIRST_SEPARATORS, '');
  const isNameless =
    hasOnlyFileWords(after) || normalizeTitle(after) === normalizeTitle(seriesTitle);
  return isNameless ? '' : cleanCatalogTitle(after);
}

function findNumber(written: string): NumberedTitle | undefined {
  if (!MAYBE_NUMBERED.test(written)) return undefined;
  const title = composeLetters(written);
  const text = title.toLowerCase();
  for (const pattern of SEASON_AND_EPISODE) {
    const match = pattern.exec(text);
    if (match) return numberedTitle(title, match, Number(match[1]), Number(match[2]));
  }
  const match = EPISODE_ALONE.exec(text);
  return match ? numberedTitle(title, match, 1, Number(match[1])) : undefined;
}

function numberedTitle(
  title: string,
  match: RegExpExecArray,
  season: number,
  episode: number,
): NumberedTitle {
  return {
    season,
    episode,
    before: title.slice(0, match.index),
    after: title.slice(match.index + match[0].length),
  };
}

function isLanguageTag(name: string): boolean {
  return name === name.toUpperCase() && languageForTag(name.toLowerCase()) !== undefined;
}

/** A part of a title; that of a file's name with spaces for its dots. */
function spaced(part: string, title: string): string {
  return title.includes(' ') ? part : part.replace(DOTS_AND_UNDERSCORES, ' ').trim();
}
