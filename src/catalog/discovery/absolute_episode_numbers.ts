/*
 * Gives a season's episodes numbers that run on across seasons, by adding each one's place in the
 * sorted season to the sum of the earlier seasons' episode counts.
 */
import type { StremioEpisodeFact } from '../../sources/stremio/episodes/map_stremio_episode.ts';
import type { TmdbSeason, TmdbSeasonEpisodes } from '../tmdb/tmdb_titles.ts';

/** The episodes of a season, counted across all seasons; none when an earlier season isn't known. */
export function absoluteEpisodeNumbers(
  { seasonNumber, episodes }: TmdbSeasonEpisodes,
  seasons: readonly TmdbSeason[],
): StremioEpisodeFact[] {
  if (seasonNumber <= 0) return [];
  const counts = new Map(seasons.map((season) => [season.seasonNumber, season.episodeCount]));
  let before = 0;
  for (let earlier = 1; earlier < seasonNumber; earlier++) {
    const count = counts.get(earlier);
    if (count === undefined) return [];
    before += count;
  }
  // The place in the list counts, not episodeNumber: with 12 episodes before, the first gets 13
  // even if it is numbered 5.
  return episodes
    .toSorted((a, b) => a.episodeNumber - b.episodeNumber)
    .map(({ episodeNumber, airDate }, position) => ({
      episodeNumber,
      absoluteNumber: before + position + 1,
      airDate,
    }));
}
