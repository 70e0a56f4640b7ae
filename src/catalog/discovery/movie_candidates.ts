import { family, type Ref } from '../../platform/providers/providers.ts';
import { findOwnEntry } from '../own_titles/own_entries.ts';
import { isImdbId, tmdbIdFromContentId } from '../tmdb/media_key.ts';
import { titleDetailsProvider } from '../tmdb/tmdb_providers.ts';
import type { TmdbTitleDetails } from '../tmdb/tmdb_titles.ts';
import { candidatesProvider } from './candidates_provider.ts';
import { findMovieMatches } from './index_matches.ts';
import { watchNamesakes } from './namesakes.ts';
import type { StreamSearch } from './stream_search.ts';
import { watchDetails, watchOtherTitles, withOriginalTitle } from './title_facts.ts';
import type { WantedTitle } from './title_search.ts';

export interface MovieStreamsQuery {
  /** Mostly "movie:" and a number; also the id of a series, or of a title that only a source or an addon has. */
  readonly contentId: string;
  readonly title: string;
  /** When it came out, which tells it from its remakes. */
  readonly year?: string;
}

type KnownDetails = Pick<TmdbTitleDetails, 'imdbId' | 'originalTitle'>;

/** The ways to play a film, as they are found. */
export const movieCandidatesProvider = family((query: MovieStreamsQuery) =>
  candidatesProvider({ mediaType: 'movie', contentId: query.contentId }, (ref, search) =>
    wantedFilm(ref, search, query),
  ),
);

function wantedFilm(
  ref: Ref,
  search: StreamSearch,
  { contentId, title, year }: MovieStreamsQuery,
): WantedTitle {
  const { index, indexed } = search;
  const isSeries = contentId.startsWith('tv:');
  const tmdbId = tmdbIdFromContentId(contentId);
  const sourceIds = indexed.map(({ id }) => id);
  const own = findOwnEntry(ref, contentId);
  const source = titleDetailsProvider({ id: contentId, idProvider: 'tmdb' });
  const details: Promise<KnownDetails | undefined> = isImdbId(contentId)
    ? Promise.resolve({ imdbId: contentId })
    : watchDetails(ref, search, contentId, source, ({ imdbId, originalTitle }) => ({
        imdbId,
        originalTitle,
      }));
  const listedTitles = watchOtherTitles(ref, search, contentId, isSeries ? 'tv' : 'movie');
  return {
    title,
    mediaKind: 'movie',
    tmdbId,
    tmdbKind: isSeries ? 'series' : 'movie',
    otherTitles: withOriginalTitle(title, listedTitles, details),
    imdbId: details.then((known) => known?.imdbId),
    namesakes: (name) => watchNamesakes(ref, { mediaType: 'movie', contentId, title, name }),
    findMatches: async (facts) =>
      findMovieMatches(index, sourceIds, {
        title,
        releaseYear: Number(year) || undefined,
        own: await own,
        // Only these are numbers of films; the same number of another kind is another title.
        tmdbId: contentId.startsWith('movie:') ? tmdbId : undefined,
        ...facts,
      }),
    addonId: async (imdbId) => imdbId,
  };
}
