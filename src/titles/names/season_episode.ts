import { lowerCase } from '../../core/letters/lower_case.ts';

export interface SeasonEpisode {
  readonly season: number;
  readonly episode: number;
}

/** All that the patterns below can match has this in it, and most titles of films have not. */
const MAYBE_NUMBERED = /[sx]\d|\d-\d|on\s+\d|[ep]\.?\s*\d/i;
const SEASON_AND_EPISODE = [
  /(?<![a-z0-9])s(\d{1,3})[^a-z0-9]*e(\d{1,3})(?![0-9])/,
  /(?<![a-z0-9])(\d{1,2})x(\d{1,3})(?![0-9])/,
  /season\s+(\d{1,3})\s+ep(?:isode)?\s*\.?\s*(\d{1,3})/,
  /saison\s+(\d{1,3})\s+ep(?:isode)?\s*\.?\s*(\d{1,3})/,
  /(?:^|[^a-z0-9])(\d{1,2})-(\d{2})(?:[^a-z0-9]|$)/,
];
const EPISODE_ALONE = /(?:^|[\s\-_.])ep?\.?\s*(\d{1,3})(?:[\s\-_.]|$)/;

const EPISODE_CODE = /\bS\d{1,2}E\d{1,2}\b/gi;
const CROSS_CODE = /\b\d{1,2}x\d{1,2}\b/gi;
const UP_TO_NUMBER = /^.*?\b(?:S\d{1,3}\W*E\d{1,3}|\d{1,2}x\d{1,3}|E\d{1,3})\b[\s\-–—:.|]*/i;
const WHITE_SPACE = /\s+/g;

export function parseSeasonEpisode(title: string): SeasonEpisode | undefined {
  if (!MAYBE_NUMBERED.test(title)) return undefined;
  const text = lowerCase(title);
  for (const pattern of SEASON_AND_EPISODE) {
    const match = pattern.exec(text);
    if (match) return { season: Number(match[1]), episode: Number(match[2]) };
  }
  const episode = EPISODE_ALONE.exec(text);
  return episode ? { season: 1, episode: Number(episode[1]) } : undefined;
}

/** The title of an episode without its number, or the title itself where nothing else remains. */
export function seriesTitleOfEpisode(title: string, normalizedTitle: string): string | undefined {
  const seriesTitle = title
    .replace(EPISODE_CODE, ' ')
    .replace(CROSS_CODE, ' ')
    .replace(WHITE_SPACE, ' ')
    .trim();
  return seriesTitle || (normalizedTitle ? title : undefined);
}

/** What follows the number in the title of an episode: its own name, if it has one. */
export function episodeNameIn(title: string, seriesTitle: string): string {
  const name = title.replace(UP_TO_NUMBER, '').trim();
  return name === seriesTitle.trim() ? '' : name;
}
