import type { StreamCandidate } from '../../catalog/candidates/stream_candidate.ts';
import type { RenewStream } from '../../catalog/discovery/renew_stream.ts';
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import type { LiveChannelOsdInfo } from '../../player/scaffold/live/live_channel_osd_info.ts';

type Answer<Value> = Promise<Value | undefined>;

/** The episode that the native player goes on to in the same session. */
export interface NativeEpisodeTarget {
  readonly request: PlaybackRequest;
  /** Marks everything that the native player tells of it. */
  readonly epoch: number;
  readonly subtitle?: string;
  readonly alternates: readonly StreamCandidate[];
}

export interface NativeChannelGroup {
  readonly id: string;
  readonly title: string;
  readonly channelCount: number;
  readonly channelCountLabel: string;
  readonly isFavorites: boolean;
  readonly isRecents: boolean;
}

export interface NativeChannelGroups {
  readonly groups: readonly NativeChannelGroup[];
  readonly activeGroupId?: string;
}

export interface NativeChannelEntry {
  readonly id: string;
  readonly name: string;
  readonly number?: number;
  readonly logoUrl?: string;
  readonly groupTitle: string;
  readonly nowTitle?: string;
  readonly nextTitle?: string;
  /** How much of the present programme has passed. */
  readonly nowProgress0to1?: number;
  readonly isCurrent: boolean;
  readonly isFavorite: boolean;
}

export interface NativeEpgProgram {
  readonly title: string;
  readonly start: Date;
  readonly end: Date;
  readonly description?: string;
}

export interface NativeEpgChannel {
  readonly id: string;
  readonly catchupDays: number;
  readonly programs: readonly NativeEpgProgram[];
}

export interface EpisodeQuestion {
  /** Below 1 the one before. */
  readonly direction: number;
  readonly lastPosition: number;
  readonly duration?: number;
  /** Nobody chose it: the present one has been seen to its end. */
  readonly autoAdvance: boolean;
}

export interface CatchupOrder {
  readonly channelId: string;
  readonly start: Date;
  readonly end: Date;
  readonly title?: string;
}

/** What a native player may ask of the app while it plays. */
export interface NativePlayerCallbacks {
  resolveEpisode(question: EpisodeQuestion): Answer<NativeEpisodeTarget>;
  readonly renewStream: RenewStream;
  resolveAdjacent(direction: number): Answer<PlaybackRequest>;
  resolveByNumber(number: number): Answer<PlaybackRequest>;
  osdInfo(): Answer<LiveChannelOsdInfo>;
  listChannelGroups(): Answer<NativeChannelGroups>;
  /** Without a group that of the channel that plays. */
  listChannels(groupId?: string): Answer<readonly NativeChannelEntry[]>;
  channelSelected(id: string, groupId?: string): Answer<PlaybackRequest>;
  readEpgRange(
    channelIds: readonly string[],
    from: Date,
    to: Date,
  ): Answer<readonly NativeEpgChannel[]>;
  /** What it finds plays in a session of its own. */
  playCatchup(order: CatchupOrder): void;
  readZapHistory(): Answer<readonly NativeChannelEntry[]>;
  toggleChannelFavorite(channelId: string): Answer<boolean>;
  searchChannels(query: string): Answer<readonly NativeChannelEntry[]>;
}
