import { asyncProvider, family, type Ref } from '../../platform/providers/providers.ts';
import { sourceRequestOptionsProvider } from '../../sources/adapters/source_request_options_provider.ts';
import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';
import { episodeNameIn } from '../../titles/names/season_episode.ts';
import { LocalCatalogGroup } from '../search/local_catalog_group.ts';
import { ensureEpisodesOfSeries } from '../search_index/maintenance/ensure_episode_index.ts';
import { SERIES_ID_CLAUSE } from '../search_index/search_index_repository.ts';
import type {
  TmdbEpisode,
  TmdbMovieDetails,
  TmdbSeason,
  TmdbSeriesDetails,
} from '../tmdb/tmdb_titles.ts';
import { type OwnEntries, watchOwnEntries } from './own_entries.ts';

const MAX_EPISODES = 5000;

/** A series as the user's sources have it. */
export interface OwnSeries {
  readonly details: TmdbSeriesDetails;
  /** Of all seasons, in order. */
  readonly episodes: readonly TmdbEpisode[];
}

/** What the user's sources tell of a film, by its content id; none when none has it. */
export const ownMovieDetailsProvider = family((contentId: string) =>
  asyncProvider<TmdbMovieDetails | undefined>(
    async (ref) => {
      const { entries } = await watchOwnEntries(ref, 'movie', contentId);
      const known = factsOf(entries);
      return known && { ...known.facts, title: known.title, releaseDate: known.year };
    },
    { auto: true },
  ),
);

/** The same for a series. Panels are asked for its episodes now. */
export const ownSeriesProvider = family((contentId: string) =>
  asyncProvider<OwnSeries | undefined>(
    async (ref) => {
      const own = await watchOwnEntries(ref, 'series', contentId);
      const known = factsOf(own.entries);
      if (!known) return undefined;
      const episodes = await readEpisodes(ref, own);
      const { facts, title, year } = known;
      const details = { ...facts, name: title, firstAirDate: year, seasons: seasonsOf(episodes) };
      return { details, episodes };
    },
    { auto: true },
  ),
);

function factsOf(entries: readonly SearchIndexEntry[]) {
  if (entries.length === 0) return undefined;
  const group = new LocalCatalogGroup(entries);
  const { title, year, posterUrl } = group.toListItem(group.pickEntry());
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

/** Each once, although several sources may have it. */
async function readEpisodes(
  ref: Ref,
  { context, sources, entries }: OwnEntries,
): Promise<readonly TmdbEpisode[]> {
  const options = await ref.watch(sourceRequestOptionsProvider.future);
  const search = { ...context, options, silentPanels: new Set<string>() };
  const lists = entries.map(async (series) => {
    const { seriesId, seasonNumber } = series;
    const source = sources.find(({ id }) => id === series.sourceId);
    if (!source || seriesId === undefined) return [];
    await ensureEpisodesOfSeries(search, source, series);
    const found = await context.index.entriesForSources([source.id], {
      clauses: ['media_kind = ?', SERIES_ID_CLAUSE],
      values: ['episode', seriesId],
      order: 'season_number, episode_number',
      limit: MAX_EPISODES,
    });
    return found.filter((one) => seasonNumber === undefined || one.seasonNumber === seasonNumber);
  });
  const episodes = (await Promise.all(lists)).flat().flatMap(episodeOf);
  const unique = new Map(
    episodes.map((episode) => [`${episode.seasonNumber}:${episode.episodeNumber}`, episode]),
  );
  return [...unique.values()].toSorted(
    (a, b) => a.seasonNumber - b.seasonNumber || a.episodeNumber - b.episodeNumber,
  );
}

function episodeOf(entry: SearchIndexEntry): TmdbEpisode[] {
  const { seasonNumber, episodeNumber, title, seriesTitle = '' } = entry;
  if (seasonNumber === undefined || episodeNumber === undefined) return [];
  return [{ seasonNumber, episodeNumber, name: episodeNameIn(title, seriesTitle), overview: '' }];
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
