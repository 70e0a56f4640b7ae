import { timerProvider } from '../../core/environment/timer.ts';
import {
  type AsyncProvider,
  AsyncValue,
  family,
  provider,
  type Ref,
  streamProvider,
} from '../../platform/providers/providers.ts';
import { tmdbPatienceProvider } from '../tmdb/tmdb_patience.ts';
import {
  seasonEpisodesProvider,
  seriesDetailsProvider,
  titleDetailsProvider,
} from '../tmdb/tmdb_providers.ts';
import type { SeasonRef, SeriesRef } from '../tmdb/tmdb_repository.ts';
import type { TmdbEpisode, TmdbMovieDetails, TmdbSeriesDetails } from '../tmdb/tmdb_titles.ts';
import type { OwnSeries } from './own_series.ts';
import { ownMovieDetailsProvider, ownSeriesProvider } from './own_title_details.ts';

const PATIENCE_MS = 3000;

/** What a page has of its title: all of it, the reason why not, or nothing yet. */
export type ShownTitle<Details> =
  | { readonly status: 'ready'; readonly details: Details }
  | { readonly status: 'error'; readonly error: unknown }
  | { readonly status: 'loading' };

export const shownMovieProvider = family((movie: SeriesRef) =>
  provider<ShownTitle<TmdbMovieDetails>>(
    (ref) =>
      chooseDetails(ref, {
        known: titleDetailsProvider(movie),
        own: ownMovieDetailsProvider(movie.id),
        detailsOf: (details) => details,
        isOverdue: isOverdueProvider(movie),
      }),
    { auto: true },
  ),
);

export const shownSeriesProvider = family((series: SeriesRef) =>
  provider<ShownTitle<TmdbSeriesDetails>>(
    (ref) =>
      chooseDetails(ref, {
        known: seriesDetailsProvider(series),
        own: ownSeriesProvider(series.id),
        detailsOf: ({ details }: OwnSeries) => details,
        isOverdue: isOverdueProvider(series),
      }),
    { auto: true },
  ),
);

/** From where the series itself comes; but what is shown of it stays until there is something better. */
export const shownEpisodesProvider = family((season: SeasonRef) =>
  provider<AsyncValue<readonly TmdbEpisode[]>>(
    (ref) => {
      const { seasonNumber, ...series } = season;
      const isKnown = ref.watch(seriesDetailsProvider(series), ({ hasValue }) => hasValue);
      const known = isKnown ? ref.watch(seasonEpisodesProvider(season)) : undefined;
      const ownSeries = ownSeriesProvider(series.id);
      // Nobody asks the sources for episodes that the film database has.
      if (!known || (!known.hasValue && ref.exists(ownSeries))) {
        const own = ref.watch(ownSeries, ({ value }) => value);
        const episodes = own?.episodes.filter((episode) => episode.seasonNumber === seasonNumber);
        if (episodes && (!known || episodes.length > 0)) return AsyncValue.data(episodes);
      }
      return (known ?? ref.watch(seasonEpisodesProvider(season))).map(({ episodes }) => episodes);
    },
    { auto: true },
  ),
);

interface DetailsSources<Details, Own> {
  readonly known: AsyncProvider<Details>;
  readonly own: AsyncProvider<Own | undefined>;
  readonly detailsOf: (own: Own) => Details;
  readonly isOverdue: AsyncProvider<boolean>;
}

/** The user's own sources stand in for the film database until it answers. */
function chooseDetails<Details, Own>(
  ref: Ref,
  { known, own, detailsOf, isOverdue }: DetailsSources<Details, Own>,
): ShownTitle<Details> {
  const answer = ref.watch(known);
  if (answer.hasValue) return { status: 'ready', details: answer.value as Details };
  if (!answer.hasError && !ref.watch(isOverdue).value) return { status: 'loading' };
  const found = ref.watch(own);
  if (found.value !== undefined) return { status: 'ready', details: detailsOf(found.value) };
  if (found.isLoading || answer.isLoading) return { status: 'loading' };
  return { status: 'error', error: answer.error };
}

/** Whether people have waited long enough for the film database. */
const isOverdueProvider = family((_title: SeriesRef) =>
  streamProvider<boolean>(
    (ref, emit) => {
      const giveUp = (): void => {
        // Who plays the title then need not wait as long again.
        ref.read(tmdbPatienceProvider).noteSilence('title');
        emit(true);
      };
      ref.onDispose(ref.read(timerProvider)(PATIENCE_MS, giveUp));
      emit(false);
    },
    { auto: true },
  ),
);
