import { composeLetters } from '../../core/letters/lower_case.ts';
import { languageForTag } from '../language/language_tags.ts';
import { cleanCatalogTitle } from './clean_catalog_title.ts';
import { hasOnlyFileWords } from './file_words.ts';
import { normalizeTitle } from './normalize_title.ts';
import { bracketedYearIn } from './release_year.ts';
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
const MAYBE_NUMBERED = /\dx\d|\d-\d|(?:[ep]|[il]o)[\s.]*\d/i;
const SEASON = '(?:[st]|(?:season|saison|stagione|staffel|temporada|seizoen|sezona?)\\s*)';
const EPISODE = '(?:ep?|[eé]pisode|epis[oó]dio|folge|cap[ií]tulo)';
const SEASON_AND_EPISODE = new RegExp(
  `(?<![a-z0-9])${SEASON}(\\d{1,3})[^a-z0-9]*${EPISODE}[\\s.]*(\\d{1,4})(?![0-9])`,
);
const PAIRS = [
  /(?<![a-z0-9])(\d{1,2})x(\d{1,3})(?![0-9])/,
  // "2024-01-15" is a date.
  /(?<![a-z0-9]|\d-)(\d{1,2})-(\d{2})(?![a-z0-9]|-\d)/,
];
/** "4x4", "10x10" and "3-10", but not "1x02". */
const PAIR_LIKE_A_NAME = /^(?:[1-9]x[1-9]|[1-9]\dx[1-9]\d|\d+-\d+)$/;
const EPISODE_ALONE = /(?:^|[\s\-_.])ep?\.?(\s*\d{1,3}|\d{4})(?:[\s\-_.]|$)/;
const EPISODE_IN_WORDS = new RegExp(`(?:^|[\\s\\-_.])${EPISODE}\\.?\\s*(\\d{1,4})(?:[\\s\\-_.]|$)`);

const EPISODE_CODE = /\bS\d{1,2}E\d{1,2}\b/gi;
const CROSS_CODE = /\b\d{1,2}x\d{1,2}\b/gi;
const WHITE_SPACE = /\s+/g;
const DOTS_AND_UNDERSCORES = /[._]+/g;
const LAST_SEPARATORS = /[\s\-–—:|•([]+$/;
const FIRST_SEPARATORS = /^[\s\-–—:.|•)\]]+/;

/**
 * The number of an episode. Films are called "4x4 (2019)" and "Star Wars: Episode 3": that is a number only
 * if something else says that the title is of a series.
 */
export function parseSeasonEpisode(title: string, isOfSeries = false): SeasonEpisode | undefined {
  const { season, episode } = findNumber(title, isOfSeries) ?? {};
  return season === undefined || episode === undefined ? undefined : { season, episode };
}

/** What stands before the number of an episode; where nothing does, the title without the number. */
export function seriesTitleOfEpisode(
  title: string,
  normalizedTitle: string,
  isOfSeries = false,
): string | undefined {
  const before = findNumber(title, isOfSeries)?.before ?? '';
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
  const after = spaced(findNumber(title, true)?.after ?? title, title).replace(
    FIRST_SEPARATORS,
    '',
  );
  const isNameless =
    hasOnlyFileWords(after) || normalizeTitle(after) === normalizeTitle(seriesTitle);
  return isNameless ? '' : cleanCatalogTitle(after);
}

function findNumber(written: string, isOfSeries: boolean): NumberedTitle | undefined {
  if (!MAYBE_NUMBERED.test(written)) return undefined;
  const title = composeLetters(written);
  const text = title.toLowerCase();
  const match = SEASON_AND_EPISODE.exec(text) ?? findPair(text, isOfSeries);
  if (match) return numberedTitle(title, match, Number(match[1]), Number(match[2]));
  const alone = (isOfSeries ? EPISODE_IN_WORDS : EPISODE_ALONE).exec(text);
  return alone ? numberedTitle(title, alone, 1, Number(alone[1])) : undefined;
}

function findPair(text: string, isOfSeries: boolean): RegExpExecArray | undefined {
  const matches = PAIRS.map((pattern) => pattern.exec(text)).filter((match) => match !== null);
  return matches.find(({ 0: pair, index }) => {
    const mayBeName = PAIR_LIKE_A_NAME.test(pair) && bracketedYearIn(text.slice(index));
    return isOfSeries || !mayBeName;
  });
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
  return name === name.toUpperCase() && languageForTag(normalizeTitle(name)) !== undefined;
}

/** A part of a title; that of a file's name with spaces for its dots. */
function spaced(part: string, title: string): string {
  return title.includes(' ') ? part : part.replace(DOTS_AND_UNDERSCORES, ' ').trim();
}
