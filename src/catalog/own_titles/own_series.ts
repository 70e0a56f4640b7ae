import type { TmdbEpisode, TmdbSeason, TmdbSeriesDetails } from '../tmdb/tmdb_titles.ts';

/** A series as the user's sources have it. */
export interface OwnSeries {
  readonly details: TmdbSeriesDetails;
  /** Of all seasons, in order. */
  readonly episodes: readonly TmdbEpisode[];
}

/** Each episode counts once, although several sources may have it. */
export function ownSeriesOf(
  facts: Omit<TmdbSeriesDetails, 'seasons'>,
  found: readonly TmdbEpisode[],
): OwnSeries {
  const unique = new Map(
    found.map((episode) => [`${episode.seasonNumber}:${episode.episodeNumber}`, episode]),
  );
  const episodes = [...unique.values()].toSorted(
    (a, b) => a.seasonNumber - b.seasonNumber || a.episodeNumber - b.episodeNumber,
  );
  return { details: { ...facts, seasons: seasonsOf(episodes) }, episodes };
}

/** Specials last. */
function seasonsOf(episodes: readonly TmdbEpisode[]): readonly TmdbSeason[] {
  const counts = new Map<number, number>();
  for (const { seasonNumber } of episodes) {
    counts.set(seasonNumber, (counts.get(seasonNumber) ?? 0) + 1);
  }
  return [...counts]
    .map(([seasonNumber, episodeCount]) => ({ seasonNumber, name: '', episodeCount }))
    .toSorted((a, b) => (a.seasonNumber || Infinity) - (b.seasonNumber || Infinity));
}
