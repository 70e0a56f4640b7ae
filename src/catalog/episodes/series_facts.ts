/*
 * Answers questions about a series and its seasons from one of two places: what a source itself
 * tells, when the id is an own title or an IMDb id, or else the film database. Own details are
 * looked up first, and the database is asked where they lack what is wanted. If its answer fails
 * or takes too long, a value that the matching page's provider already holds stands in.
 */
import { limitWait } from '../../core/environment/limit_wait.ts';
import { type AsyncProvider, provider } from '../../platform/providers/providers.ts';
import type { OwnSeries } from '../own_titles/own_series.ts';
import { ownSeriesProvider } from '../own_titles/own_title_details.ts';
import { isOwnTitle } from '../own_titles/own_title_id.ts';
import { isImdbId } from '../tmdb/media_key.ts';
import { tmdbPatienceProvider } from '../tmdb/tmdb_patience.ts';
import {
  seasonEpisodesProvider,
  seriesDetailsProvider,
  tmdbRepositoryProvider,
} from '../tmdb/tmdb_providers.ts';
import type { TmdbRepository } from '../tmdb/tmdb_repository.ts';
import type { TmdbEpisode } from '../tmdb/tmdb_titles.ts';

const PATIENCE_MS = 3000;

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
  /** While the film database refuses or is silent, what a page has shown is still known. */
  const orShown = <Answer>(
    asked: Promise<Answer>,
    page: AsyncProvider<Answer>,
  ): Promise<Answer> => {
    // A page that nobody has opened yet is not read, so asking here does not set off its request.
    const shown = ref.exists(page) ? ref.read(page).value : undefined;
    if (shown === undefined) return asked;
    const startTimer = ref.read(tmdbPatienceProvider).timerFor('title');
    // Both a failure and the end of the 3 seconds land in the catch. Without a shown value there
    // is no limit, and the caller gets the failure itself.
    return limitWait(startTimer, PATIENCE_MS, asked).catch(() => shown);
  };
  return {
    async seriesDetails(series, locale) {
      const own = await findOwn(series.id);
      if (own) return own.details;
      return orShown(tmdb.seriesDetails(series, locale), seriesDetailsProvider(series));
    },
    async seasonEpisodes(season, locale) {
      const own = await findOwn(season.id);
      // An own series without any episodes counts as untold, so the database is asked. One that
      // has episodes, but none of this season, gives an empty season.
      if (!own?.episodes.length) {
        return orShown(tmdb.seasonEpisodes(season, locale), seasonEpisodesProvider(season));
      }
      const { seasonNumber } = season;
      const isOfSeason = (episode: TmdbEpisode): boolean => episode.seasonNumber === seasonNumber;
      return { seasonNumber, episodes: own.episodes.filter(isOfSeason) };
    },
  };
});
