import { limitWait } from '../../core/environment/limit_wait.ts';
import { timerProvider } from '../../core/environment/timer.ts';
import { appLocaleProvider } from '../../core/texts/app_locale.ts';
import type { OrvyLocale } from '../../core/texts/orvy_locale.ts';
import type { AsyncValue, Provider, Reader } from '../../platform/providers/providers.ts';
import type { ContentIdentity } from '../../watch_state/content_identity.ts';
import { ownMovieDetailsProvider } from '../own_titles/own_title_details.ts';
import { presentSeasonProvider } from '../own_titles/present_season.ts';
import { tmdbPatienceProvider } from '../tmdb/tmdb_patience.ts';
import { seriesDetailsProvider, titleDetailsProvider } from '../tmdb/tmdb_providers.ts';
import {
  runningTimeOf,
  type TmdbEpisode,
  type TmdbMovieDetails,
  type TmdbSeriesDetails,
} from '../tmdb/tmdb_titles.ts';
import { isToldBySources } from './series_facts.ts';
import { type TimedRequestCache, timedRequestCacheProvider } from './timed_request_cache.ts';

const PATIENCE_MS = 1200;

/** An episode, and the language in which to tell of it. */
export interface EpisodeQuery {
  readonly provider: string;
  readonly contentId: string;
  readonly seasonNumber: number;
  readonly episodeNumber: number;
  readonly language: OrvyLocale;
}

export const EpisodeQuery = {
  /** As the series counts its episodes now, whatever season the place of one is kept in. */
  async fromMediaKey(providers: Reader, identity: ContentIdentity): Promise<EpisodeQuery> {
    const { provider, contentId, episodeNumber = 1 } = identity;
    const present = await providers.read(presentSeasonProvider(contentId).future);
    const seasonNumber = present ?? identity.seasonNumber ?? 1;
    const language = providers.read(appLocaleProvider);
    return { provider, contentId, seasonNumber, episodeNumber, language };
  },
};

export function loadSeriesDetailsCached(
  cache: TimedRequestCache,
  { provider, contentId, language }: EpisodeQuery,
): Promise<TmdbSeriesDetails> {
  return cache.getOrFetch(`series|${provider}|${contentId}|${language}`, () =>
    cache.facts.seriesDetails({ id: contentId, idProvider: provider }, language),
  );
}

/** In order; none when the list can't be had. */
export async function fetchSeasonEpisodes(
  cache: TimedRequestCache,
  { provider, contentId, language }: EpisodeQuery,
  seasonNumber: number,
): Promise<readonly TmdbEpisode[] | undefined> {
  const season = { id: contentId, idProvider: provider, seasonNumber };
  const ask = () => cache.facts.seasonEpisodes(season, language);
  const key = `season|${provider}|${contentId}|${seasonNumber}|${language}`;
  try {
    // The film database's own are remembered already, for pages, too.
    const { episodes } = await (isToldBySources(contentId) ? cache.getOrFetch(key, ask) : ask());
    return episodes
      .filter((episode) => episode.seasonNumber === seasonNumber)
      .toSorted((a, b) => a.episodeNumber - b.episodeNumber);
  } catch {
    // Whoever asks has a guess to go on with.
    return undefined;
  }
}

export async function findEpisode(
  providers: Reader,
  identity: ContentIdentity,
): Promise<TmdbEpisode | undefined> {
  const query = await EpisodeQuery.fromMediaKey(providers, identity);
  const cache = providers.read(timedRequestCacheProvider);
  const episodes = await fetchSeasonEpisodes(cache, query, query.seasonNumber);
  return episodes?.find(({ episodeNumber }) => episodeNumber === query.episodeNumber);
}

/** What to show of an episode that is about to play: none when that takes longer than people wait. */
export async function lookupEpisodeMetadata(
  providers: Reader,
  identity: ContentIdentity,
): Promise<TmdbEpisode | undefined> {
  if (!isNumberedEpisode(identity)) return undefined;
  return inTime(providers, identity, findEpisode(providers, identity));
}

/** The year in which the series of an episode began: none when that takes longer than people wait. */
export async function lookupSeriesYear(
  providers: Reader,
  identity: ContentIdentity,
): Promise<string | undefined> {
  const query = await EpisodeQuery.fromMediaKey(providers, identity);
  const series = loadSeriesDetailsCached(providers.read(timedRequestCacheProvider), query);
  const details = await inTime(providers, identity, series);
  return details?.firstAirDate?.slice(0, 4);
}

/** When a film came out or a series began, as the search for its streams asks, too: none when that takes too long. */
export async function lookupTitleYear(
  providers: Reader,
  identity: ContentIdentity,
): Promise<string | undefined> {
  if (isToldBySources(identity.contentId)) return undefined;
  const details = providers.read(datedDetailsOf(identity));
  return yearIn(await inTime(providers, identity, details.future));
}

/** The same, if somebody has asked before. */
export function knownTitleYear(providers: Reader, identity: ContentIdentity): string | undefined {
  const details = datedDetailsOf(identity);
  return providers.exists(details) ? yearIn(providers.read(details).value) : undefined;
}

/** How long a film is, if somebody has asked before. */
export function knownRunningTime(
  providers: Reader,
  { mediaType, contentId }: ContentIdentity,
): number | undefined {
  // A series has the number of some film, too.
  if (mediaType !== 'movie') return undefined;
  const film = titleDetailsProvider({ id: contentId, idProvider: 'tmdb' });
  const [details] = [film, ownMovieDetailsProvider(contentId)].flatMap((source) =>
    providers.exists(source) ? (providers.read(source).value ?? []) : [],
  );
  return details && runningTimeOf(details);
}

type DatedDetails = Pick<TmdbMovieDetails, 'releaseDate'> & Pick<TmdbSeriesDetails, 'firstAirDate'>;

function datedDetailsOf({
  mediaType,
  contentId,
}: ContentIdentity): Provider<AsyncValue<DatedDetails>> {
  const title = { id: contentId, idProvider: 'tmdb' };
  return mediaType === 'episode' ? seriesDetailsProvider(title) : titleDetailsProvider(title);
}

function yearIn({ releaseDate, firstAirDate = releaseDate }: DatedDetails = {}) {
  return firstAirDate?.slice(0, 4) || undefined;
}

async function inTime<Found>(
  providers: Reader,
  { contentId }: ContentIdentity,
  found: Promise<Found>,
): Promise<Found | undefined> {
  const startTimer = isToldBySources(contentId)
    ? providers.read(timerProvider)
    : providers.read(tmdbPatienceProvider).timerFor('title');
  return limitWait(startTimer, PATIENCE_MS, found).catch(() => undefined);
}

export function isNumberedEpisode({
  mediaType,
  seasonNumber,
  episodeNumber,
}: ContentIdentity): boolean {
  return mediaType === 'episode' && seasonNumber !== undefined && episodeNumber !== undefined;
}
