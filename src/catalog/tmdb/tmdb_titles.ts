/** Everything is a film or a series there. */
export type TmdbMediaType = 'movie' | 'tv';

/** One title of a list. Also the user's own titles, and those of addons, are shown as such items. */
export interface TmdbListItem {
  /** "movie:" or "tv:" and the number; "local:" and an index entry's id; or an addon's own id. */
  readonly key: string;
  readonly title: string;
  /** In its own language, where the film database tells it. */
  readonly originalTitle?: string;
  readonly overview: string;
  /** Who tells of it: "tmdb", "local" or "stremio_catalog"; favourites keep what they came with. */
  readonly provider: string;
  readonly mediaType: TmdbMediaType;
  readonly posterUrl?: string;
  readonly backdropUrl?: string;
  readonly rating?: number;
  readonly year?: string;
  readonly genreIds: readonly number[];
}

export interface TmdbCastMember {
  readonly name: string;
  readonly character?: string;
  readonly profileUrl?: string;
}

export interface TmdbTitleDetails {
  /** In its own language. */
  readonly originalTitle?: string;
  readonly overview: string;
  readonly genres: readonly string[];
  readonly genreIds: readonly number[];
  readonly cast: readonly TmdbCastMember[];
  readonly backdropUrl?: string;
  readonly posterUrl?: string;
  readonly rating?: number;
  readonly imdbId?: string;
  /** Whether other ids could be asked for: without that, a missing IMDb id means nothing. */
  readonly hasExternalIds: boolean;
}

/** The details of a film, and of a series where nothing more is asked of it. */
export interface TmdbMovieDetails extends TmdbTitleDetails {
  readonly title: string;
  readonly runtimeMinutes?: number;
  /** Year, month and day, joined by "-". */
  readonly releaseDate?: string;
}

export interface TmdbSeriesDetails extends TmdbTitleDetails {
  readonly name: string;
  /** In order, specials last. */
  readonly seasons: readonly TmdbSeason[];
  readonly firstAirDate?: string;
  readonly seasonCount?: number;
}

export const TmdbTitleDetails = {
  castNames: ({ cast }: TmdbTitleDetails): string[] => cast.map(({ name }) => name),
};

/** In milliseconds. The film database has 0 where it doesn't know it. */
export function runningTimeOf({
  runtimeMinutes = 0,
}: Pick<TmdbMovieDetails, 'runtimeMinutes'>): number | undefined {
  return runtimeMinutes > 0 ? runtimeMinutes * 60_000 : undefined;
}

export interface TmdbSeason {
  readonly seasonNumber: number;
  readonly name: string;
  readonly episodeCount: number;
  /** That of its first episode. */
  readonly airDate?: string;
}

export interface TmdbEpisode {
  readonly seasonNumber: number;
  readonly episodeNumber: number;
  readonly name: string;
  readonly overview: string;
  readonly runtimeMinutes?: number;
  readonly stillUrl?: string;
  /** Year, month and day, joined by "-". */
  readonly airDate?: string;
}

export interface TmdbSeasonEpisodes {
  readonly seasonNumber: number;
  readonly episodes: readonly TmdbEpisode[];
}

export interface HomeRow {
  readonly id: string;
  readonly title: string;
  readonly items: readonly TmdbListItem[];
}

export interface HomeCatalog {
  readonly heroItem?: TmdbListItem;
  readonly rows: readonly HomeRow[];
}
