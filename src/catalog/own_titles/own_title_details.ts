/*
 * Tells of films and series from what the user's sources hold. An IMDb id goes to the addon
 * lookups. Any other id is turned into index entries, which as one group give title, year and
 * poster; without entries the answer is undefined. For a series the episodes are brought up to
 * date, read from the index and folded into seasons. A title that only a source has is then
 * checked for newer episodes in the background, and a find makes the provider run again.
 */
import { asyncProvider, family } from '../../platform/providers/providers.ts';
import { sourceRequestOptionsProvider } from '../../sources/adapters/source_request_options_provider.ts';
import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';
import { episodeNameIn } from '../../titles/names/season_episode.ts';
import { LocalCatalogGroup } from '../search/local_catalog_group.ts';
import { findShownHabits } from '../search/shown_name.ts';
import {
  ensureEpisodesOfSeries,
  type EpisodeIndexContext,
} from '../search_index/maintenance/ensure_episode_index.ts';
import { SERIES_ID_CLAUSE } from '../search_index/search_index_repository.ts';
import { isImdbId } from '../tmdb/media_key.ts';
import type { TmdbEpisode, TmdbMovieDetails } from '../tmdb/tmdb_titles.ts';
import { watchAddonFilm, watchAddonSeries } from './addon_title_details.ts';
import { type OwnEntries, watchOwnEntries } from './own_entries.ts';
import { type OwnSeries, ownSeriesOf } from './own_series.ts';
import { isOwnTitle } from './own_title_id.ts';

/**
 * Holds for each entry's reading of the index, not for the series as a whole.
 */
const MAX_EPISODES = 5000;

/** What the user's sources tell of a film, by its content id; none when none has it. */
export const ownMovieDetailsProvider = family((contentId: string) =>
  asyncProvider<TmdbMovieDetails | undefined>(
    async (ref) => {
      if (isImdbId(contentId)) return watchAddonFilm(ref, contentId);
      const known = await factsOf(await watchOwnEntries(ref, 'movie', contentId));
      return known && { ...known.facts, title: known.title, releaseDate: known.year };
    },
    { auto: true },
  ),
);

/** The same for a series. Panels are asked for its episodes now. */
export const ownSeriesProvider = family((contentId: string) =>
  asyncProvider<OwnSeries | undefined>(
    async (ref) => {
      if (isImdbId(contentId)) return watchAddonSeries(ref, contentId);
      const own = await watchOwnEntries(ref, 'series', contentId);
      const known = await factsOf(own);
      if (!known) return undefined;
      const { facts, title, year } = known;
      const options = await ref.watch(sourceRequestOptionsProvider.future);
      // The set is new for each run, and the check for new episodes shares it, as it copies only
      // the outer object.
      const search = { ...own.context, options, unanswered: new Set<string>() };
      const episodes = await readEpisodes(search, own);
      // Nobody else tells of a new one, and people needn't wait for it.
      if (isOwnTitle(contentId)) {
        // The promise can be left alone because failures end as false inside it. The next run
        // starts from the longer list, so it doesn't repeat without end.
        void hasNewEpisode(search, own, episodes).then((isNew) => isNew && ref.invalidateSelf());
      }
      return ownSeriesOf({ ...facts, name: title, firstAirDate: year }, episodes);
    },
    { auto: true },
  ),
);

async function factsOf({ entries, context }: OwnEntries) {
  if (entries.length === 0) return undefined;
  const group = new LocalCatalogGroup(entries);
  const picked = group.pickEntry();
  const habitOf = await findShownHabits(context.index, [picked]);
  const { title, year, posterUrl } = group.toListItem(picked, habitOf);
  const facts = {
    overview: '',
    genres: [],
    genreIds: [],
    cast: [],
    posterUrl,
    hasExternalIds: false,
  };
  return { facts, title, year };
}

/** Whether its panel has more episodes by now than those that are known. */
async function hasNewEpisode(
  search: EpisodeIndexContext,
  own: OwnEntries,
  known: readonly TmdbEpisode[],
): Promise<boolean> {
  const [entry] = own.entries;
  const last = known.at(-1);
  const source = own.sources.find(({ id }) => id === entry?.sourceId);
  if (!last || !source || !entry) return false;
  // After season 1 episode 1 this asks for season 1 episode 2. A new season is noticed too, since
  // the whole list is counted below.
  const next = { season: last.seasonNumber, episode: last.episodeNumber + 1 };
  const quietly = { ...search, reportSourceFailure: () => undefined };
  try {
    if (!(await ensureEpisodesOfSeries(quietly, source, entry, next))) return false;
    // Both lists come from the same reading, so episodes without a number are left out of both
    // counts.
    return (await readEpisodes(quietly, own)).length > known.length;
  } catch {
    // What is known is shown already.
    return false;
  }
}

async function readEpisodes(
  search: EpisodeIndexContext,
  { sources, entries }: OwnEntries,
): Promise<readonly TmdbEpisode[]> {
  const lists = entries.map(async (series) => {
    const { seriesId, seasonNumber } = series;
    const source = sources.find(({ id }) => id === series.sourceId);
    if (!source || seriesId === undefined) return [];
    // Has to end before the index is read, or episodes it adds would be missing below.
    await ensureEpisodesOfSeries(search, source, series);
    const found = await search.index.entriesForSources([source.id], {
      clauses: ['media_kind = ?', SERIES_ID_CLAUSE],
      values: ['episode', seriesId],
      order: 'season_number, episode_number',
      limit: MAX_EPISODES,
    });
    // An entry with a season stands for that season alone: "Lupin Saison 2" keeps only episodes of
    // season 2.
    return found.filter((one) => seasonNumber === undefined || one.seasonNumber === seasonNumber);
  });
  // The order of the entries is kept, and of two episodes with one number the later entry's wins
  // in ownSeriesOf.
  return (await Promise.all(lists)).flat().flatMap(episodeOf);
}

function episodeOf(entry: SearchIndexEntry): TmdbEpisode[] {
  const { seasonNumber, episodeNumber, title, seriesTitle = '' } = entry;
  // Only a missing number drops an entry; season 0 stays, for specials.
  if (seasonNumber === undefined || episodeNumber === undefined) return [];
  return [{ seasonNumber, episodeNumber, name: episodeNameIn(title, seriesTitle), overview: '' }];
}
