import { provider } from '../../platform/providers/providers.ts';
import type { OwnSeries } from '../own_titles/own_series.ts';
import { ownSeriesProvider } from '../own_titles/own_title_details.ts';
import { isOwnTitle } from '../own_titles/own_title_id.ts';
import { isImdbId } from '../tmdb/media_key.ts';
import { tmdbRepositoryProvider } from '../tmdb/tmdb_providers.ts';
import type { TmdbRepository } from '../tmdb/tmdb_repository.ts';
import type { TmdbEpisode } from '../tmdb/tmdb_titles.ts';

/** Who tells of a series and its episodes. */
export type SeriesFacts = Pick<TmdbRepository, 'seriesDetails' | 'seasonEpisodes'>;

/** The film database knows nothing of a series that only a source has, nor its number if an addon does. */
export function isToldBySources(contentId: string): boolean {
  return isOwnTitle(contentId) || isImdbId(contentId);
}

export const seriesFactsProvider = provider<SeriesFacts>((ref) => {
  const tmdb = ref.watch(tmdbRepositoryProvider);
  const findOwn = async (id: string): Promise<OwnSeries | undefined> =>
    isToldBySources(id) ? ref.read(ownSeriesProvider(id).future) : undefined;
  return {
    async seriesDetails(series, locale) {
      return (await findOwn(series.id))?.details ?? tmdb.seriesDetails(series, locale);
    },
    async seasonEpisodes(season, locale) {
      const own = await findOwn(season.id);
      if (!own?.episodes.length) return tmdb.seasonEpisodes(season, locale);
      const { seasonNumber } = season;
      const isOfSeason = (episode: TmdbEpisode): boolean => episode.seasonNumber === seasonNumber;
      return { seasonNumber, episodes: own.episodes.filter(isOfSeason) };
    },
  };
});
