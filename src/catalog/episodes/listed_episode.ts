import { textBehindNumber } from '../../titles/names/season_episode.ts';
import type { ContentIdentity } from '../../watch_state/content_identity.ts';
import type { PlaybackEpisodeEntry } from '../candidates/playback_episode_entry.ts';
import type { PlaybackRequest } from '../playback/playback_request.ts';

/** "E06", "-E06" and "-06", behind "S01E05". */
const SECOND_EPISODE = /^\s?[-–&+]?\s?(?:e|(?<=-))(\d{1,3})(?!\d)/i;

/** What is shown of an episode that comes. */
export interface UpNextEpisodeInfo {
  readonly title?: string;
  readonly stillUrl?: string;
  readonly runningTime?: number;
}

export type PlayableEntry = PlaybackEpisodeEntry & Required<Pick<PlaybackEpisodeEntry, 'url'>>;

export function isEpisodePlayback({ isLive, identity, episodes }: PlaybackRequest): boolean {
  const isEpisode = identity?.mediaType === 'episode' || episodes[0]?.mediaKind === 'episode';
  return !isLive && isEpisode;
}

/**
 * The episode that follows in the same source, if it can be played. Where it is missing in the version of the present
 * one, or that plays for want of a better one, the next is looked for everywhere. For a guest, of whom nothing is
 * remembered, there is only the list.
 */
export function nextListedEpisode(request: PlaybackRequest): PlayableEntry | undefined {
  const { episodes, identity, isStopgap } = request;
  const [next] = episodes;
  if (!next || !isPlayable(next)) return undefined;
  const { episodeNumber: last } = identity ? lastEpisodeOf(request, identity) : {};
  if (last === undefined) return next;
  const isAlike = !isStopgap && !next.isOtherVersion;
  return isAlike && next.episodeNumber === last + 1 ? next : undefined;
}

/** The last episode that a stream holds: some lists have "S01E05-E06" as one. */
export function lastEpisodeOf(
  { version }: PlaybackRequest,
  episode: ContentIdentity,
): ContentIdentity {
  const following = (episode.episodeNumber ?? 1) + 1;
  const isOfList = version?.seriesId !== undefined;
  const [, second] = (isOfList && SECOND_EPISODE.exec(textBehindNumber(version.label))) || [];
  return Number(second) === following ? { ...episode, episodeNumber: following } : episode;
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
    runningTime: info?.runningTime,
    episodes: index < 0 ? [] : present.episodes.slice(index + 1),
    identity: entryIdentity(present, entry),
    mediaInfo: entry.mediaInfo ?? present.mediaInfo,
    candidateId: entry.id,
    sourceId: entry.sourceId,
    sourceName: entry.sourceName,
    // They are listed in the language of the present one.
    version: present.version && { ...present.version, label: entry.title },
    edition: present.edition,
    isChosen: present.isChosen,
    episodeTitle: info?.title,
    episodeStillUrl: info?.stillUrl,
    startHeld: false,
  };
}

function isPlayable(entry: PlaybackEpisodeEntry): entry is PlayableEntry {
  return entry.url !== undefined;
}
