/*
 * Describes one episode to the shared candidate search: which titles and ids it goes by, how to
 * find it in the index, how to read more from a panel and how to name it to an addon. The lookups
 * of details, other titles and the viewer's own entry start as soon as the search is set up, and
 * the callbacks await the same promises. An own entry with a series id goes before names and film
 * database ids. Addon ids need a further step, because the season and episode may have to be
 * translated first.
 */
import { privateName } from '../../core/reporting/redaction/private_name.ts';
import { family, type Ref } from '../../platform/providers/providers.ts';
import { SourceKind } from '../../sources/records/source_kind.ts';
import {
  type EpisodeNumbers,
  mapStremioEpisode,
} from '../../sources/stremio/episodes/map_stremio_episode.ts';
import { StremioSourceAdapter } from '../../sources/stremio/stremio_source_adapter.ts';
import { findOwnEntry } from '../own_titles/own_entries.ts';
import type { WatchedVersion } from '../ranking/chosen_stream.ts';
import {
  ensureEpisodeIndex,
  ensureEpisodesOfSeries,
  hasUnreadVersion,
} from '../search_index/maintenance/ensure_episode_index.ts';
import { isImdbId, tmdbIdFromContentId } from '../tmdb/media_key.ts';
import { seasonEpisodesProvider, seriesDetailsProvider } from '../tmdb/tmdb_providers.ts';
import type { TmdbSeason } from '../tmdb/tmdb_titles.ts';
import { absoluteEpisodeNumbers } from './absolute_episode_numbers.ts';
import { candidatesProvider } from './candidates_provider.ts';
import { findEpisodeMatches, findEpisodesOfSeries } from './index_matches.ts';
import { watchNamesakes } from './namesakes.ts';
import type { StreamSearch } from './stream_search.ts';
import { askUntilWhole, watchDetails, watchOtherTitles, withOriginalTitle } from './title_facts.ts';
import type { WantedTitle } from './title_search.ts';

export interface EpisodeCandidatesKey {
  /** "tv:" and a number, "local:" and the id of an index entry, or an IMDb id. */
  readonly seriesContentId: string;
  readonly seriesTitle: string;
  /** When it began, which tells it from another one of its name. */
  readonly seriesYear?: string;
  readonly seasonNumber: number;
  readonly episodeNumber: number;
  /** Empty when unknown. */
  readonly episodeTitle: string;
  /** In which people watch the series, whatever their settings say. */
  readonly language?: string;
}

/** The ways to play an episode, as they are found. */
export const episodeCandidatesProvider = family((key: EpisodeCandidatesKey) =>
  candidatesProvider(
    { mediaType: 'episode', contentId: key.seriesContentId },
    (ref, search, watched) => wantedEpisode(ref, search, key, watched),
  ),
);

function wantedEpisode(
  ref: Ref,
  search: StreamSearch,
  key: EpisodeCandidatesKey,
  { version: watched, bond }: WatchedVersion,
): WantedTitle {
  const { seriesContentId, seriesTitle, seasonNumber: season, episodeNumber: episode } = key;
  console.log(
    `[Orvy][epDiscovery] start S${season}E${episode} cid=${privateName(seriesContentId)}`,
  );
  const sourceIds = search.indexed.map(({ id }) => id);
  const tmdbId = tmdbIdFromContentId(seriesContentId);
  const seriesDetails = seriesDetailsProvider({ id: seriesContentId, idProvider: 'tmdb' });
  // An IMDb id answers the only question that can be answered without the film database, so there
  // are no seasons or original title then. Either way the details may lack fields, which is why
  // they are read with fallbacks below.
  const details: Promise<Partial<KnownSeries> | undefined> = isImdbId(seriesContentId)
    ? Promise.resolve({ imdbId: seriesContentId })
    : watchDetails(
        ref,
        search,
        seriesContentId,
        seriesDetails,
        ({ imdbId, originalTitle, seasons }) => ({ imdbId, originalTitle, seasons }),
      );
  const listedTitles = watchOtherTitles(ref, search, seriesContentId, 'tv');
  // Holds the promise rather than its result, so that calls that overlap share one translation.
  let numbers: Promise<EpisodeNumbers> | undefined;
  const own = findOwnEntry(ref, seriesContentId);
  const number = { season, episode };
  // A missing year gives NaN and an empty one 0; both become undefined, while "2021" becomes 2021.
  const releaseYear = Number(key.seriesYear) || undefined;
  return {
    title: seriesTitle,
    mediaKind: 'episode',
    language: key.language,
    tmdbId,
    tmdbKind: 'series',
    otherTitles: withOriginalTitle(seriesTitle, listedTitles, details),
    imdbId: details.then((known) => known?.imdbId),
    namesakes: (name) =>
      watchNamesakes(ref, {
        mediaType: 'tv',
        contentId: seriesContentId,
        title: seriesTitle,
        name,
      }),
    // Where the own entry leads to episodes, titles are not searched at all. Otherwise the facts
    // are spread after the title, year and number of the film database and replace those of the
    // same name, but not the episode's number or title.
    async findMatches(facts) {
      const exact = await findEpisodesOfSeries(search.index, await own, number);
      if (exact.length > 0) return exact;
      return findEpisodeMatches(search.index, sourceIds, {
        title: seriesTitle,
        releaseYear,
        tmdbId,
        ...facts,
        number,
        episodeTitle: key.episodeTitle,
      });
    },
    // The panel that holds the own entry reads that very series. Other panels know nothing of its
    // id and have to go by names and numbers.
    async readMore(panel, { otherTitles, imdbId }, language) {
      const entry = await own;
      if (entry?.sourceId === panel.id) return ensureEpisodesOfSeries(search, panel, entry, number);
      const names = { title: seriesTitle, alternativeTitles: otherTitles };
      const series = { ...names, releaseYear, tmdbId, imdbId, language, watched };
      return ensureEpisodeIndex(search, panel, series, number);
    },
    async hasUnread(panel, { otherTitles, imdbId }, language) {
      // The very series of a source is all that counts then, and who chose to read along wants no dubbed one.
      if ((await own) || (watched?.isSubtitled && bond !== 'unasked')) return false;
      const names = { title: seriesTitle, alternativeTitles: otherTitles };
      return hasUnreadVersion(
        search.index,
        panel,
        { ...names, releaseYear, tmdbId, imdbId },
        language,
      );
    },
    // Season 2, episode 3 of tt0000001 becomes "tt0000001:2:3", unless the addon counts otherwise.
    async addonId(imdbId) {
      numbers ??= details.then((known) =>
        addonNumbers(ref, search, key, { imdbId, seasons: known?.seasons ?? [] }),
      );
      const known = await numbers;
      return `${imdbId}:${known.season}:${known.episode}`;
    },
  };
}

/**
 * The part of the details that is used here; seasons serve to count episodes through the whole
 * series.
 */
interface KnownSeries {
  readonly imdbId: string;
  readonly originalTitle?: string;
  readonly seasons: readonly TmdbSeason[];
}

/** Addons may count a series in other seasons than the film database. */
async function addonNumbers(
  ref: Ref,
  { adapterFor, options }: StreamSearch,
  { seriesContentId, seriesTitle, seasonNumber, episodeNumber }: EpisodeCandidatesKey,
  { imdbId, seasons }: KnownSeries,
): Promise<EpisodeNumbers> {
  // Then it was an addon that listed the episodes.
  if (isImdbId(seriesContentId)) return { season: seasonNumber, episode: episodeNumber };
  const season = seasonEpisodesProvider({ id: seriesContentId, idProvider: 'tmdb', seasonNumber });
  const episodeFacts = await askUntilWhole(ref, season, {
    what: 'season layout',
    // Whatever the season lookup answers is taken as whole, so there is no waiting for a fuller
    // answer.
    isWhole: () => true,
    select: (known) => absoluteEpisodeNumbers(known, seasons),
  });
  // Translating needs the metadata client of this adapter. With another adapter the query itself
  // is the answer, as it carries the season and episode unchanged.
  const addons = adapterFor({ type: SourceKind.stremio });
  const query = {
    seriesTitle,
    season: seasonNumber,
    episode: episodeNumber,
    externalId: imdbId,
    episodeFacts: episodeFacts ?? [],
  };
  return addons instanceof StremioSourceAdapter
    ? mapStremioEpisode(addons.metaClient, imdbId, query, options.userAgent)
    : query;
}
