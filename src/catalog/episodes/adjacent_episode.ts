/*
 * Finds the episode before or after another, trusting the list of a season more than the episode
 * counts of the series, and marks as a guess what neither can show. Going forward, the series
 * details come first, then the list of the current season, then those of later ones. Going back,
 * the details are asked for only when the current season offers nothing earlier. A failed request
 * leads to a weaker answer or none, not to an error.
 */
import { parseIsoTime } from '../../platform/time/iso_time.ts';
import type { TmdbEpisode, TmdbSeriesDetails } from '../tmdb/tmdb_titles.ts';
import {
  type EpisodeQuery,
  fetchSeasonEpisodes,
  loadSeriesDetailsCached,
} from './episode_lookup.ts';
import type { TimedRequestCache } from './timed_request_cache.ts';

const DATE_LENGTH = 'yyyy-mm-dd'.length;

/** The episode before or after another one. */
export interface AdjacentEpisode {
  readonly seasonNumber: number;
  readonly episodeNumber: number;
  /** Known to exist; otherwise it is a guess. */
  readonly confirmed: boolean;
  /** Whether at least its series is known, only not how many episodes that has. */
  readonly isLikely?: boolean;
  /**
   * Only there when a season's list held it; an episode told by counts can be confirmed without
   * it.
   */
  readonly episode?: TmdbEpisode;
}

/** None when there is none, or none yet. */
export async function resolveNextEpisode(
  cache: TimedRequestCache,
  query: EpisodeQuery,
): Promise<AdjacentEpisode | undefined> {
  const { seasonNumber, episodeNumber } = query;
  let details: TmdbSeriesDetails;
  try {
    details = await loadSeriesDetailsCached(cache, query);
  } catch {
    // Without the series there is no count to stop at, so this guess is given even behind a last
    // episode.
    return { seasonNumber, episodeNumber: episodeNumber + 1, confirmed: false };
  }
  const listed = await fetchSeasonEpisodes(cache, query, seasonNumber);
  if (listed) {
    // The list is sorted, so the first higher number is the nearest one, even across a gap.
    const next = listed.find((episode) => episode.episodeNumber > episodeNumber);
    // One that isn't out yet ends the search here: later seasons are not tried.
    if (next) return airedOnly(cache, next);
  } else {
    const next = nextEpisodeAfter(details, query);
    const isKnown = details.seasons.some((season) => season.seasonNumber === seasonNumber);
    if (!next) return undefined;
    // A step into another season isn't returned as it is, since that season's own list may begin
    // later: after 1x3, a second season listing 2 and 3 gives 2x2, not 2x1.
    if (next.seasonNumber === seasonNumber) {
      return { ...next, confirmed: isKnown, isLikely: !isKnown };
    }
  }
  return seasonNumber === 0 ? undefined : firstOfLaterSeasons(cache, query, details);
}

export async function resolvePreviousEpisode(
  cache: TimedRequestCache,
  query: EpisodeQuery,
): Promise<AdjacentEpisode | undefined> {
  const { seasonNumber, episodeNumber } = query;
  const listed = await fetchSeasonEpisodes(cache, query, seasonNumber);
  // Episode 1 has no lower number to guess, so it goes on to the earlier seasons.
  if (!listed && episodeNumber > 1) {
    return { seasonNumber, episodeNumber: episodeNumber - 1, confirmed: false };
  }
  const previous = listed?.findLast((episode) => episode.episodeNumber < episodeNumber);
  if (previous) return confirmed(previous);
  return seasonNumber > 1 ? lastOfEarlierSeasons(cache, query) : undefined;
}

export interface EpisodePosition {
  readonly seasonNumber: number;
  readonly episodeNumber: number;
}

/** What follows by the number of episodes that each season has. */
export function nextEpisodeAfter(
  { seasons }: TmdbSeriesDetails,
  { seasonNumber, episodeNumber }: EpisodePosition,
): EpisodePosition | undefined {
  const season = seasons.find((known) => known.seasonNumber === seasonNumber);
  // A season the series doesn't name has no known end, so counting goes on. With a count of 3,
  // episode 2 leads to 3, and episode 3 to the first of the next season, if there is one.
  if (!season || episodeNumber < season.episodeCount) {
    return { seasonNumber, episodeNumber: episodeNumber + 1 };
  }
  const next = seasons.find((known) => known.seasonNumber === seasonNumber + 1);
  return next && { seasonNumber: next.seasonNumber, episodeNumber: 1 };
}

/** By the calendar of the viewer: episodes come out on a day, not at an hour. */
export function hasEpisodeAired(
  { airDate = '' }: Pick<TmdbEpisode, 'airDate'>,
  now: Date,
): boolean {
  const day = airDate.slice(0, DATE_LENGTH);
  // Both sides are written as yyyy-mm-dd, so comparing them as text compares the days. A missing
  // or unreadable date counts as aired.
  return !parseIsoTime(day) || day <= localDay(now);
}

function localDay(time: Date): string {
  // Without the leading zeros the comparison as text would go wrong: "2026-3-04" sorts behind
  // "2026-10-01".
  const part = (number: number): string => String(number).padStart(2, '0');
  return `${time.getFullYear()}-${part(time.getMonth() + 1)}-${part(time.getDate())}`;
}

async function firstOfLaterSeasons(
  cache: TimedRequestCache,
  query: EpisodeQuery,
  { seasons }: TmdbSeriesDetails,
): Promise<AdjacentEpisode | undefined> {
  // The order of the details decides which later season is tried first. One with an empty list is
  // passed over; one without a list ends the search.
  for (const season of seasons) {
    const { seasonNumber, episodeCount } = season;
    if (seasonNumber <= query.seasonNumber) continue;
    const episodes = await fetchSeasonEpisodes(cache, query, seasonNumber);
    if (!episodes) {
      // It may only be announced.
      const isOut = episodeCount > 0 && hasEpisodeAired(season, cache.clock());
      return { seasonNumber, episodeNumber: 1, confirmed: isOut };
    }
    const [first] = episodes;
    if (first) return airedOnly(cache, first);
  }
  return undefined;
}

async function lastOfEarlierSeasons(
  cache: TimedRequestCache,
  query: EpisodeQuery,
): Promise<AdjacentEpisode | undefined> {
  const details = await loadSeriesDetailsCached(cache, query).catch(() => undefined);
  // Specials are left out, so nothing before season 1 is offered.
  const earlier = (details?.seasons ?? []).filter(
    ({ seasonNumber }) => seasonNumber > 0 && seasonNumber < query.seasonNumber,
  );
  for (const { seasonNumber, episodeCount } of earlier.toReversed()) {
    const episodes = await fetchSeasonEpisodes(cache, query, seasonNumber);
    const last = episodes?.at(-1);
    if (last) return confirmed(last);
    // Without a list the count stands for the last number: a count of 3 gives episode 3. An empty
    // list or a count of 0 leads on to the season before.
    if (!episodes && episodeCount > 0) {
      return { seasonNumber, episodeNumber: episodeCount, confirmed: true };
    }
  }
  return undefined;
}

/** Nothing plays by itself that isn't out yet. */
function airedOnly(cache: TimedRequestCache, episode: TmdbEpisode): AdjacentEpisode | undefined {
  return hasEpisodeAired(episode, cache.clock()) ? confirmed(episode) : undefined;
}

function confirmed(episode: TmdbEpisode): AdjacentEpisode {
  const { seasonNumber, episodeNumber } = episode;
  return { seasonNumber, episodeNumber, confirmed: true, episode };
}
