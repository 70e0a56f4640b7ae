import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';
import {
  type IndexedEpisodeMatch,
  leaveOpen,
  matchEpisodesByTitle,
  matchMoviesByTitle,
  tellApartByYear,
} from '../search_index/match_by_title.ts';
import {
  IMDB_ID_CLAUSE,
  type SearchIndexRepository,
  SERIES_ID_CLAUSE,
  TMDB_ID_CLAUSE,
  type WantedNumber,
} from '../search_index/search_index_repository.ts';
import { findSourceHabits, type HabitOf } from '../search_index/source_habits.ts';
import { cutVariants, titleVariants } from '../search_index/title_match.ts';
import { doubtNamesakes } from './doubt_namesakes.ts';
import { joinNumbered } from './join_numbered.ts';
import type { KnownTitle } from './known_title.ts';

const MAX_ROWS_BY_TITLE = 128;
/** The numbers in a source may be wrong. */
const ID_CONFIDENCE = 0.99;

export interface KnownFilm extends KnownTitle {
  /** The very entry that is meant, when only a source has the film. */
  readonly own?: SearchIndexEntry;
}

export interface KnownEpisode extends KnownTitle {
  readonly number: WantedNumber;
  readonly episodeTitle: string;
}

/** What the sources have of a film: what carries one of its ids and what is surely called so, else what is called like it. */
export async function findMovieMatches(
  index: SearchIndexRepository,
  sourceIds: readonly string[],
  film: KnownFilm,
): Promise<IndexedEpisodeMatch[]> {
  const { title, otherTitles, tmdbId, imdbId, own, releaseYear = own?.releaseYear } = film;
  const byId = (clause: string, id: string) => index.titlesById('movie', clause, id, sourceIds);
  let entries = tmdbId ? await byId(TMDB_ID_CLAUSE, tmdbId) : [];
  if (entries.length === 0 && imdbId) entries = await byId(IMDB_ID_CLAUSE, imdbId);
  const variants = titleVariants(title, otherTitles);
  const alike = await index.searchTitles('movie', variants, sourceIds, {
    names: cutVariants([title, ...otherTitles], releaseYear),
    limit: MAX_ROWS_BY_TITLE,
  });
  const wanted = { title, alternativeTitles: otherTitles, releaseYear };
  const match = (habitOf: HabitOf) => matchMoviesByTitle(alike, wanted, habitOf);
  const found = match(await findSourceHabits(index, match));
  const matches = await judge(entries, found, { ...film, releaseYear }, async () => found);
  if (!own) return matches;
  return [
    { ...exactMatch(own, title), isItself: true },
    ...matches.filter(({ entry }) => entry.id !== own.id),
  ];
}

/** The same for an episode, by its number and the ids and titles of its series. */
export async function findEpisodeMatches(
  index: SearchIndexRepository,
  sourceIds: readonly string[],
  known: KnownEpisode,
): Promise<IndexedEpisodeMatch[]> {
  const { title, otherTitles, tmdbId, imdbId, releaseYear, number, episodeTitle } = known;
  let entries = tmdbId ? await index.episodesByTmdb(tmdbId, sourceIds, number) : [];
  if (entries.length === 0 && imdbId) {
    entries = await index.episodesByImdb(imdbId, sourceIds, number);
  }
  const variants = titleVariants(title, otherTitles);
  const names = cutVariants([title, ...otherTitles]);
  const limit = MAX_ROWS_BY_TITLE;
  const alike = await index.searchEpisodeTitles(variants, sourceIds, number, names);
  const wanted = { title, alternativeTitles: otherTitles, releaseYear, episodeTitle };
  const match = (habitOf: HabitOf) => matchEpisodesByTitle(alike, wanted, habitOf);
  const found = match(await findSourceHabits(index, match));
  return judge(entries, found, known, async () => {
    const series = await index.searchTitles('series', variants, sourceIds, { names, limit });
    return matchEpisodesByTitle(series, wanted);
  });
}

/** Without the number itself, what is listed under that name tells whether it may be another title's. */
async function judge(
  numbered: readonly SearchIndexEntry[],
  called: readonly IndexedEpisodeMatch[],
  known: KnownTitle,
  findListed: () => Promise<readonly IndexedEpisodeMatch[]>,
): Promise<IndexedEpisodeMatch[]> {
  if (numbered.length > 0) {
    const exact = numbered.map((entry) => exactMatch(entry, known.title));
    return joinNumbered(exact, called, known);
  }
  return doubtNamesakes(await judgeByYear(called, known), findListed, known);
}

/** Countries see a title up to a year apart, unless that is another one of its name. */
async function judgeByYear(
  found: readonly IndexedEpisodeMatch[],
  { title, releaseYear, namesakes }: KnownTitle,
): Promise<IndexedEpisodeMatch[]> {
  const matches = tellApartByYear(found, releaseYear);
  const sure = matches.filter(({ confidence }) => confidence === 1);
  const hasOtherYear = ({ year = releaseYear }: IndexedEpisodeMatch): boolean =>
    releaseYear !== undefined && year !== releaseYear;
  if (sure.length === 0 || !sure.every(hasOtherYear)) return matches;
  const others = await namesakes?.(title);
  return leaveOpen(matches, ({ year = 0 }) => !others || others.years.has(year));
}

/** The episode of the very series that an entry is. */
export async function findEpisodesOfSeries(
  index: SearchIndexRepository,
  series: SearchIndexEntry | undefined,
  { season, episode }: WantedNumber,
): Promise<IndexedEpisodeMatch[]> {
  if (series?.seriesId === undefined) return [];
  const entries = await index.entriesForSources([series.sourceId], {
    clauses: ['media_kind = ?', SERIES_ID_CLAUSE, 'season_number = ?', 'episode_number = ?'],
    values: ['episode', series.seriesId, series.seasonNumber ?? season, episode],
    limit: MAX_ROWS_BY_TITLE,
  });
  return entries.map((entry) => exactMatch(entry, series.title));
}

function exactMatch(entry: SearchIndexEntry, matchedTitle: string): IndexedEpisodeMatch {
  return { entry, matchKind: 'tmdbExact', confidence: ID_CONFIDENCE, matchedTitle };
}
