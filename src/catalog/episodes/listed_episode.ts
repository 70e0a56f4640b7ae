import type { ContentIdentity } from '../../watch_state/content_identity.ts';
import type { PlaybackEpisodeEntry } from '../playback/playback_episode_entry.ts';
import type { PlaybackRequest } from '../playback/playback_request.ts';

/** What is shown of an episode that comes. */
export interface UpNextEpisodeInfo {
  readonly title?: string;
  readonly stillUrl?: string;
}

export type PlayableEntry = PlaybackEpisodeEntry & Required<Pick<PlaybackEpisodeEntry, 'url'>>;

export function isEpisodePlayback({ isLive, identity, episodes }: PlaybackRequest): boolean {
  const isEpisode = identity?.mediaType === 'episode' || episodes[0]?.mediaKind === 'episode';
  return !isLive && isEpisode;
}

/** The episode that follows in the same source, if it can be played. */
export function nextListedEpisode({ episodes }: PlaybackRequest): PlayableEntry | undefined {
  const [next] = episodes;
  return next && isPlayable(next) ? next : undefined;
}

export function entryIdentity(
  { identity }: PlaybackRequest,
  entry: PlaybackEpisodeEntry,
): ContentIdentity | undefined {
  const { seasonNumber, episodeNumber } = entry;
  if (entry.identity) return entry.identity;
  const isNumbered = seasonNumber !== undefined && episodeNumber !== undefined;
  return identity?.mediaType === 'episode' && isNumbered
    ? { ...identity, seasonNumber, episodeNumber }
    : undefined;
}

/** The request for an episode that the present one lists. */
export function requestForEntry(
  present: PlaybackRequest,
  entry: PlayableEntry,
  { resumePosition, info }: { resumePosition?: number; info?: UpNextEpisodeInfo } = {},
): PlaybackRequest {
  const index = present.episodes.indexOf(entry);
  return {
    url: entry.url,
    title: entry.title,
    isLive: entry.mediaKind === 'live',
    protocol: entry.protocol,
    headers: entry.headers,
    resumePosition,
    episodes: index < 0 ? [] : present.episodes.slice(index + 1),
    identity: entryIdentity(present, entry),
    mediaInfo: entry.mediaInfo ?? present.mediaInfo,
    candidateId: entry.id,
    sourceId: entry.sourceId,
    sourceName: entry.sourceName,
    // They are listed in the language of the present one.
    version: present.version,
    episodeTitle: info?.title,
    episodeStillUrl: info?.stillUrl,
    startHeld: false,
  };
}

function isPlayable(entry: PlaybackEpisodeEntry): entry is PlayableEntry {
  return entry.url !== undefined;
}
