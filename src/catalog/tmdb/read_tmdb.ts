/*
 * Reads the loosely shaped JSON of the film database into typed list items, details and episodes.
 * Lists go through parseTmdbListItems, which skips entries it cannot use; details of films and of
 * series share readTitleDetails and add their own members to it. Small helpers choose between the
 * names a member may have, since films and series name the same thing differently and some members
 * may come in camel case. Missing members get a plain default or stay undefined, but one of the
 * wrong kind can throw, as a text for vote_average does.
 */
import { tmdbImageUrl } from '../../orvy_design/artwork/tmdb_image_url.ts';
import {
  isJsonObject,
  type JsonObject,
  listMember,
  objectsIn,
  optionalNumber,
  optionalText,
  optionalWholeNumber,
} from '../../platform/json/json_object.ts';
import type {
  TmdbCastMember,
  TmdbEpisode,
  TmdbListItem,
  TmdbMediaType,
  TmdbMovieDetails,
  TmdbSeason,
  TmdbSeriesDetails,
  TmdbTitleDetails,
} from './tmdb_titles.ts';

const MAX_CAST = 12;
const UNTITLED = 'Untitled';
/** Of films and of series. */
const ORIGINAL_TITLE = ['original_title', 'original_name'] as const;

/** The three answers that a title's details are made of. */
export interface DetailsAnswers {
  readonly details: JsonObject;
  readonly credits: JsonObject;
  /** None when that request was lost. */
  readonly externalIds: JsonObject | undefined;
}

/** The films and series of a list, up to the limit; persons and what has no number are left out. */
export function parseTmdbListItems(
  results: readonly unknown[],
  defaultType: TmdbMediaType,
  limit: number,
): TmdbListItem[] {
  const items: TmdbListItem[] = [];
  for (const result of results) {
    // The limit counts items kept, not entries read. It is checked first, so entries after the
    // last one needed are not read and cannot throw.
    if (items.length === limit) break;
    const item = isJsonObject(result) ? readListItem(result, defaultType) : undefined;
    if (item) items.push(item);
  }
  return items;
}

function readListItem(json: JsonObject, defaultType: TmdbMediaType): TmdbListItem | undefined {
  // The entry's own type wins over the default, so a "person" in a mixed list is turned away below
  // instead of passing for a film.
  const mediaType = optionalText(json, 'media_type') ?? defaultType;
  // A missing id, or one given as text, becomes 0, which counts as no id.
  const id = typeof json['id'] === 'number' ? Math.trunc(json['id']) : 0;
  if (!isTmdbMediaType(mediaType) || id === 0) return undefined;
  // The year is what precedes the first hyphen: "1999-03-31" gives "1999", an empty date gives an
  // empty year, and no date gives undefined.
  return {
    key: `${mediaType}:${id}`,
    title: firstText(json, 'title', 'name') ?? UNTITLED,
    originalTitle: firstText(json, ...ORIGINAL_TITLE),
    overview: optionalText(json, 'overview') ?? '',
    provider: 'tmdb',
    mediaType,
    posterUrl: tmdbImageUrl('w342', optionalText(json, 'poster_path')),
    backdropUrl: tmdbImageUrl('w1280', optionalText(json, 'backdrop_path')),
    rating: optionalNumber(json, 'vote_average'),
    year: firstText(json, 'release_date', 'first_air_date')?.split('-', 1)[0],
    genreIds: wholeNumbers(listMember(json, 'genre_ids')),
  };
}

/**
 * parseMediaKey accepts the prefix of a key by this too, so a further type here would also let
 * such keys be asked for.
 */
export function isTmdbMediaType(text: string | undefined): text is TmdbMediaType {
  return text === 'movie' || text === 'tv';
}

export function readMovieDetails(answers: DetailsAnswers): TmdbMovieDetails {
  const { details } = answers;
  return {
    ...readTitleDetails(answers),
    title: firstText(details, 'title', 'name') ?? UNTITLED,
    runtimeMinutes: optionalWholeNumber(details, 'runtime'),
    releaseDate: firstText(details, 'release_date', 'releaseDate'),
  };
}

export function readSeriesDetails(answers: DetailsAnswers): TmdbSeriesDetails {
  const { details } = answers;
  return {
    ...readTitleDetails(answers),
    name: optionalText(details, 'name') ?? UNTITLED,
    seasons: inOrder(objectsIn(details, 'seasons').map(readSeason)),
    firstAirDate: firstText(details, 'first_air_date', 'firstAirDate'),
    seasonCount: firstWholeNumber(details, 'number_of_seasons', 'numberOfSeasons'),
  };
}

/**
 * The imdbId is undefined both when the title has none and when the answer was lost;
 * hasExternalIds tells the two apart.
 */
function readTitleDetails({ details, credits, externalIds }: DetailsAnswers): TmdbTitleDetails {
  const genres = objectsIn(details, 'genres');
  return {
    originalTitle: firstText(details, ...ORIGINAL_TITLE),
    overview: optionalText(details, 'overview') ?? '',
    genres: genres.map((genre) => optionalText(genre, 'name') ?? '').filter(Boolean),
    genreIds: wholeNumbers(genres.map(({ id }) => id)),
    cast: readCast(credits),
    backdropUrl: tmdbImageUrl('w1280', optionalText(details, 'backdrop_path')),
    posterUrl: tmdbImageUrl('w500', optionalText(details, 'poster_path')),
    rating: optionalNumber(details, 'vote_average'),
    imdbId: externalIds && optionalText(externalIds, 'imdb_id'),
    hasExternalIds: externalIds !== undefined,
  };
}

function readCast(credits: JsonObject): TmdbCastMember[] {
  const cast: TmdbCastMember[] = [];
  for (const member of objectsIn(credits, 'cast')) {
    // Counts the names kept, so a blank name takes no place among the twelve.
    if (cast.length === MAX_CAST) break;
    const name = optionalText(member, 'name')?.trim();
    if (!name) continue;
    cast.push({
      name,
      character: optionalText(member, 'character')?.trim() || undefined,
      profileUrl: tmdbImageUrl('w185', optionalText(member, 'profile_path')),
    });
  }
  return cast;
}

/**
 * A season without a number passes for season 1, so two seasons of a series may carry the same
 * number.
 */
function readSeason(json: JsonObject): TmdbSeason {
  return {
    seasonNumber: seasonNumberIn(json) ?? 1,
    name: optionalText(json, 'name') ?? '',
    episodeCount: firstWholeNumber(json, 'episode_count', 'episodeCount') ?? 0,
    airDate: firstText(json, 'air_date', 'airDate'),
  };
}

/** Specials are season 0 and come last. */
function inOrder(seasons: readonly TmdbSeason[]): TmdbSeason[] {
  // A negative number fits neither filter, so that season is dropped. Numbers 0, 3, 1, 2 come out
  // as 1, 2, 3, 0.
  const regular = seasons.filter(({ seasonNumber }) => seasonNumber > 0);
  const specials = seasons.filter(({ seasonNumber }) => seasonNumber === 0);
  return [...regular.toSorted((a, b) => a.seasonNumber - b.seasonNumber), ...specials];
}

/**
 * Without any numbers it becomes episode 0 of season 1.
 */
export function readEpisode(json: JsonObject): TmdbEpisode {
  return {
    seasonNumber: seasonNumberIn(json) ?? 1,
    episodeNumber: firstWholeNumber(json, 'episode_number', 'episodeNumber') ?? 0,
    name: optionalText(json, 'name') ?? '',
    overview: optionalText(json, 'overview') ?? '',
    runtimeMinutes: optionalWholeNumber(json, 'runtime'),
    stillUrl: tmdbImageUrl('w780', firstText(json, 'still_path', 'still')),
    airDate: firstText(json, 'air_date', 'airDate'),
  };
}

/**
 * Undefined when neither name holds a number, which leaves the default to the caller.
 */
export function seasonNumberIn(json: JsonObject): number | undefined {
  return firstWholeNumber(json, 'season_number', 'seasonNumber');
}

/** The first of these members that is there, be it an empty text. */
export function firstText(json: JsonObject, ...names: readonly string[]): string | undefined {
  // Null counts as not there and leads on to the next name. The name is chosen before its value is
  // read, so a release_date of "" hides a filled first_air_date.
  const name = names.find((candidate) => (json[candidate] ?? undefined) !== undefined);
  return name === undefined ? undefined : optionalText(json, name);
}

/**
 * Unlike firstText this falls back by the value read; a 0 under the first name stands.
 */
function firstWholeNumber(json: JsonObject, name: string, otherwise: string): number | undefined {
  return optionalWholeNumber(json, name) ?? optionalWholeNumber(json, otherwise);
}

/**
 * Texts are left out rather than converted, and fractions are cut: [18.5, "35", 12] gives [18,
 * 12].
 */
function wholeNumbers(values: readonly unknown[]): number[] {
  return values.filter((value) => typeof value === 'number').map(Math.trunc);
}
