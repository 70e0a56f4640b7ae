import { limitWait } from '../../core/environment/limit_wait.ts';
import { isTimeout } from '../../core/errors/is_timeout.ts';
import { privateName } from '../../core/reporting/redaction/private_name.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import type { ContentIdentity } from '../../watch_state/content_identity.ts';
import { awaitCompleteCandidates } from '../discovery/await_complete_candidates.ts';
import { episodeCandidatesProvider } from '../discovery/episode_candidates.ts';
import { watchedEpisodesProvider } from '../own_titles/watched_episodes.ts';
import { PlaybackRequest } from '../playback/playback_request.ts';
import { tmdbPatienceProvider } from '../tmdb/tmdb_patience.ts';
import { runningTimeOf } from '../tmdb/tmdb_titles.ts';
import {
  type AdjacentEpisode,
  type EpisodePosition,
  resolveNextEpisode,
  resolvePreviousEpisode,
} from './adjacent_episode.ts';
import { episodeCandidateCacheProvider } from './episode_candidate_cache.ts';
import {
  EpisodeQuery,
  isNumberedEpisode,
  lookupEpisodeMetadata,
  lookupSeriesYear,
} from './episode_lookup.ts';
import { type EpisodeRequest, languageOf, rankAround } from './episode_version.ts';
import { lastEpisodeOf, nextListedEpisode, requestForEntry } from './listed_episode.ts';
import { isToldBySources } from './series_facts.ts';
import { timedRequestCacheProvider } from './timed_request_cache.ts';

const DISCOVERY_LIMIT_MS = 25_000;
/** A slow film database needs some seconds for each of several answers. Its requests end a little later. */
const PATIENCE_MS = 18_000;

/**
 * The episode after the one that plays, ready to play; none when there is none or no source has it. For a
 * guest, of whom nothing is remembered, it is the one that the source lists; for others only where nothing else is
 * found, since that may leave out some or count them in its own way.
 */
export async function playNextEpisode(
  providers: Reader,
  current: PlaybackRequest,
): Promise<PlaybackRequest | undefined> {
  if (!isEpisodeRequest(current)) {
    const entry = current.identity ? undefined : nextListedEpisode(current);
    const next = entry && requestForEntry(current, entry);
    return next && PlaybackRequest.withContext(next, { candidateId: next.candidateId });
  }
  const last = { ...current, identity: lastEpisodeOf(current, current.identity) };
  return (await findNextEpisode(providers, last)) ?? findListedEpisode(providers, current);
}

async function findNextEpisode(
  providers: Reader,
  current: EpisodeRequest,
): Promise<PlaybackRequest | undefined> {
  const found = resolveNextEpisodeFor(providers, current.identity);
  const likely = await tryNumberBeside(providers, current, found, 1);
  if (likely) return likely;
  const next = await found;
  if (!next) return undefined;
  const request = await tryResolveEpisode(providers, current, next);
  if (request || next.confirmed) return request;
  // The guess was past the end of the season.
  const seasonNumber = next.seasonNumber + 1;
  return tryResolveEpisode(providers, current, { seasonNumber, episodeNumber: 1 });
}

async function findListedEpisode(
  providers: Reader,
  current: EpisodeRequest,
): Promise<PlaybackRequest | undefined> {
  const [{ seasonNumber, episodeNumber } = {}] = current.episodes;
  if (seasonNumber === undefined || episodeNumber === undefined) return undefined;
  return tryResolveEpisode(providers, current, { seasonNumber, episodeNumber });
}

export async function playPreviousEpisode(
  providers: Reader,
  current: PlaybackRequest,
): Promise<PlaybackRequest | undefined> {
  if (!isEpisodeRequest(current)) return undefined;
  const query = await EpisodeQuery.fromMediaKey(providers, current.identity);
  const found = resolvePreviousEpisode(providers.read(timedRequestCacheProvider), query);
  const likely = await tryNumberBeside(providers, current, found, -1);
  if (likely) return likely;
  const previous = await found;
  return previous && tryResolveEpisode(providers, current, previous);
}

export async function resolveNextEpisodeFor(
  providers: Reader,
  identity: ContentIdentity,
): Promise<AdjacentEpisode | undefined> {
  const query = await EpisodeQuery.fromMediaKey(providers, identity);
  return resolveNextEpisode(providers.read(timedRequestCacheProvider), query);
}

/** While the film database is silent it is the next number, or the one before, if a source has that. */
async function tryNumberBeside(
  providers: Reader,
  current: EpisodeRequest,
  found: Promise<unknown>,
  step: 1 | -1,
): Promise<PlaybackRequest | undefined> {
  const { contentId, seasonNumber = 1, episodeNumber: playing = 1 } = current.identity;
  const episodeNumber = playing + step;
  if (isToldBySources(contentId) || episodeNumber < 1) return undefined;
  const startTimer = providers.read(tmdbPatienceProvider).timerFor('title');
  const isSilent = await limitWait(startTimer, PATIENCE_MS, found).then(() => false, isTimeout);
  return isSilent
    ? tryResolveEpisode(providers, current, { seasonNumber, episodeNumber })
    : undefined;
}

/**
 * Another episode of the same series, if possible in the same language and from the same source; after one that played
 * for want of a better one, if possible as the viewer would have it.
 */
export async function tryResolveEpisode(
  providers: Reader,
  current: EpisodeRequest,
  { seasonNumber, episodeNumber }: EpisodePosition,
): Promise<PlaybackRequest | undefined> {
  const { provider, contentId } = current.identity;
  const code = `S${seasonNumber}E${episodeNumber}`;
  console.log(`[Orvy][tryResolveEp] ${code} start cid=${privateName(contentId)}`);
  const streams = episodeCandidatesProvider({
    seriesContentId: contentId,
    seriesTitle: current.mediaInfo?.title ?? current.title,
    seriesYear: await lookupSeriesYear(providers, current.identity),
    seasonNumber,
    episodeNumber,
    episodeTitle: '',
    language: current.isStopgap && !current.isChosen ? undefined : languageOf(current),
  });
  const found = await awaitCompleteCandidates(providers, streams, DISCOVERY_LIMIT_MS);
  const { candidates = [], complete = false } = found ?? {};
  const sourceCount = new Set(candidates.map(({ sourceId }) => sourceId)).size;
  console.log(
    `[Orvy][tryResolveEp] ${code} discovery returned groups=${sourceCount} complete=${complete}`,
  );
  const { ranked, isStopgap } = await rankAround(providers, current, candidates);
  const { recommended: chosen, others } = ranked;
  if (!chosen) {
    console.log(`[Orvy] No playable candidate for ${code}`);
    return undefined;
  }
  providers.read(episodeCandidateCacheProvider).keep(chosen, others);
  const series = { provider, mediaType: 'episode', contentId };
  const identity = { ...series, seasonNumber, episodeNumber };
  const [watched, episode] = await Promise.all([
    providers.read(watchedEpisodesProvider(series).future),
    lookupEpisodeMetadata(providers, identity),
  ]);
  const progress = watched.find(
    ({ identity: one }) => one.seasonNumber === seasonNumber && one.episodeNumber === episodeNumber,
  );
  const request = PlaybackRequest.copyWith(PlaybackRequest.fromCandidate(chosen), {
    episodeTitle: episode?.name,
    episodeStillUrl: episode?.stillUrl,
  });
  const placed = PlaybackRequest.withContext(request, {
    candidateId: chosen.id,
    identity,
    resumePosition: progress?.completed ? undefined : progress?.positionMs,
    runningTime: episode && runningTimeOf(episode),
    mediaInfo: current.mediaInfo,
  });
  return {
    ...placed,
    // Whoever skips on may do so before the present one has shown that it plays.
    failures: current.failures,
    isStopgap,
    isChosen: current.isChosen && !isStopgap,
  };
}

function isEpisodeRequest(request: PlaybackRequest): request is EpisodeRequest {
  return request.identity !== undefined && isNumberedEpisode(request.identity);
}
