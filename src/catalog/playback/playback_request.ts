import { Address } from '../../platform/address/address.ts';
import type { SourceRequestOptions } from '../../sources/adapters/source_request_options.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import type { StreamProtocol } from '../../sources/offer/stream_protocol.ts';
import { streamRequestOf } from '../../sources/offer/stream_request.ts';
import type { ContentIdentity } from '../../watch_state/content_identity.ts';
import type { ContentSnapshot } from '../../watch_state/content_snapshot.ts';
import { type PlayedVersion, speaksAlike } from '../../watch_state/played_version.ts';
import { editionOf } from '../candidates/edition_of.ts';
import { isSure } from '../candidates/match_rank.ts';
import type { PlaybackEpisodeEntry } from '../candidates/playback_episode_entry.ts';
import { StreamCandidate } from '../candidates/stream_candidate.ts';
import type { StreamOrigin } from '../candidates/stream_origin.ts';
import type { StreamFailure, StreamFailureKind } from './stream_failure.ts';

/** Everything one playback needs. Two requests are the same only when they are one object. */
export interface PlaybackRequest {
  readonly url: Address;
  /** None where the address lasts. */
  readonly origin?: StreamOrigin;
  /** Where the stream lay when it was found, if it has moved since. */
  readonly firstUrl?: Address;
  readonly title: string;
  readonly isLive: boolean;
  readonly protocol: StreamProtocol;
  readonly headers: Readonly<Record<string, string>>;
  /** In milliseconds; a channel ignores it. */
  readonly resumePosition?: number;
  /** Of the title, not of this stream: in milliseconds, as far as somebody tells it. */
  readonly runningTime?: number;
  /** The following episodes in the same source, in order. */
  readonly episodes: readonly PlaybackEpisodeEntry[];
  /** Without one nothing is remembered of the playback. */
  readonly identity?: ContentIdentity;
  readonly mediaInfo?: ContentSnapshot;
  readonly candidateId?: string;
  readonly sourceId?: string;
  readonly sourceName?: string;
  /** The stream's language, when it has exactly one. */
  readonly languageHint?: string;
  readonly version?: PlayedVersion;
  /** What it shares with streams that would fail like it. */
  readonly edition?: string;
  /** The streams that have failed before this one took their place. */
  readonly failures?: readonly StreamFailure[];
  /** It plays for want of a better one, which the next episode may have. */
  readonly isStopgap?: boolean;
  /** The viewer chose the stream by hand, or one that has failed since and spoke like this stopgap. */
  readonly isChosen?: boolean;
  /** It is only called like the title, and never starts unless somebody chose it. */
  readonly isDoubtful?: boolean;
  readonly episodeTitle?: string;
  readonly episodeStillUrl?: string;
  /** A channel that failed last time: a TV's player waits for the viewer before it opens it. */
  readonly startHeld: boolean;
}

/** Also one that was only found so far. */
export type PlayedStream = Pick<PlaybackRequest, 'sourceId' | 'url' | 'firstUrl'>;

type Replaceable = Pick<PlaybackRequest, 'episodeTitle' | 'episodeStillUrl' | 'startHeld'>;

/** What a title keeps whichever stream plays it. */
export type PlayedTitle = Pick<
  PlaybackRequest,
  'identity' | 'mediaInfo' | 'runningTime' | 'episodeTitle' | 'episodeStillUrl'
>;

type PlaybackContext = PlayedTitle & Pick<PlaybackRequest, 'candidateId' | 'resumePosition'>;

export const PlaybackRequest = {
  fromCandidate(candidate: StreamCandidate): PlaybackRequest {
    const { id, url, origin, title, mediaKind, protocol, headers, episodes } = candidate;
    return {
      url,
      origin,
      title,
      isLive: mediaKind === 'live',
      protocol,
      headers,
      episodes,
      candidateId: id,
      sourceId: candidate.sourceId,
      sourceName: candidate.sourceName,
      languageHint: StreamCandidate.singleLanguage(candidate),
      version: StreamCandidate.version(candidate),
      edition: editionOf(candidate),
      isDoubtful: !isSure({ ...candidate, wasChosen: false }),
      startHeld: false,
    };
  },

  /** None for anything else that travelled with a navigation. */
  of(extra: unknown): PlaybackRequest | undefined {
    return isRequest(extra) ? extra : undefined;
  },

  /** The source may be named anew: channels of a list don't all know theirs. */
  forLiveChannel(
    channel: LiveChannel,
    { userAgent }: Pick<SourceRequestOptions, 'userAgent'>,
    { sourceId, sourceName }: Pick<LiveChannel, 'sourceId' | 'sourceName'> = channel,
  ): PlaybackRequest {
    return {
      ...streamRequestOf(channel.streamUrl, userAgent),
      title: channel.name,
      isLive: true,
      protocol: channel.protocol,
      episodes: [],
      sourceId,
      sourceName,
      startHeld: false,
    };
  },

  /** Says which title a stream belongs to. Identity and candidate are replaced, also by none. */
  withContext(request: PlaybackRequest, context: PlaybackContext): PlaybackRequest {
    const { identity, candidateId } = context;
    const mediaInfo = context.mediaInfo ?? request.mediaInfo;
    return {
      ...request,
      title: mediaInfo?.title.trim() || request.title,
      resumePosition: context.resumePosition ?? request.resumePosition,
      runningTime: context.runningTime ?? request.runningTime,
      episodes:
        identity?.mediaType === 'episode' && mediaInfo
          ? request.episodes.map((entry) => withSeries(entry, identity, mediaInfo))
          : request.episodes,
      identity,
      mediaInfo,
      candidateId,
      episodeTitle: context.episodeTitle ?? request.episodeTitle,
      episodeStillUrl: context.episodeStillUrl ?? request.episodeStillUrl,
      startHeld: false,
    };
  },

  /** Another stream goes on where one has failed: of a choice by hand its language and kind last. */
  insteadOf(
    failed: PlaybackRequest,
    next: PlaybackRequest,
    kind?: StreamFailureKind,
  ): PlaybackRequest {
    const { isChosen = false, version, sourceId, url, edition, identity } = failed;
    const failure = { sourceId, url, edition, identity, version, kind };
    const failures = [...(failed.failures ?? []), failure];
    const isAlike = Boolean(
      version?.language && next.version && speaksAlike(next.version, version),
    );
    return { ...next, failures, isStopgap: true, isChosen: isChosen && isAlike };
  },

  /** The viewer tries a stream once more: what failed of the same title before it may have been an outage. */
  triedAgain(request: PlaybackRequest): PlaybackRequest {
    const { identity } = request;
    const failures = request.failures?.filter((failure) => failure.identity !== identity);
    return failures?.length === request.failures?.length ? request : { ...request, failures };
  },

  /** What is left out of the changes stays. */
  copyWith(request: PlaybackRequest, changes: Partial<Replaceable>): PlaybackRequest {
    return {
      ...request,
      episodeTitle: changes.episodeTitle ?? request.episodeTitle,
      episodeStillUrl: changes.episodeStillUrl ?? request.episodeStillUrl,
      startHeld: changes.startHeld ?? request.startHeld,
    };
  },

  /** Tells playbacks apart. */
  sessionKey({ sourceId, url, firstUrl = url }: PlayedStream): string {
    return `${sourceId ?? ''}|${firstUrl.toString()}`;
  },
};

function isRequest(extra: unknown): extra is PlaybackRequest {
  return (
    typeof extra === 'object' && extra !== null && 'url' in extra && extra.url instanceof Address
  );
}

function withSeries(
  entry: PlaybackEpisodeEntry,
  { provider, contentId }: ContentIdentity,
  mediaInfo: ContentSnapshot,
): PlaybackEpisodeEntry {
  const { seasonNumber, episodeNumber } = entry;
  const isNumbered = seasonNumber !== undefined && episodeNumber !== undefined;
  return {
    ...entry,
    mediaInfo,
    identity: isNumbered
      ? { provider, mediaType: 'episode', contentId, seasonNumber, episodeNumber }
      : undefined,
  };
}
