import type { ReactNode } from 'react';
import type { RenewStream } from '../../catalog/discovery/renew_stream.ts';
import type { UpNextEpisodeInfo } from '../../catalog/episodes/listed_episode.ts';
import type { PlaybackFailureKind } from '../../catalog/playback/playback_failure_kind.ts';
import type { PlaybackProgress } from '../../catalog/playback/playback_progress.ts';
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import type { StreamFailureKind } from '../../catalog/playback/stream_failure.ts';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import type { Clock } from '../../core/environment/clock.ts';
import type { StartTimer } from '../../core/environment/timer.ts';
import type { EpisodeEndOffset } from '../../core/settings/episode_end_offset.ts';
import type { DefaultVideoFit, NextEpisodeTiming } from '../../core/settings/setting_choices.ts';
import type { OrvyLocale } from '../../core/texts/orvy_locale.ts';
import type { LayoutSize } from '../../orvy_design/layout/view_size.ts';
import type { Address } from '../../platform/address/address.ts';
import type { Host } from '../../platform/host/host.ts';
import type { Layers } from '../../platform/navigator/router.ts';
import type { ContentIdentity } from '../../watch_state/content_identity.ts';
import type { ForceDecoder } from '../engine/force_decoder.ts';
import type { UpNextCardInfo } from './episodes/up_next_card_info.ts';
import type { LiveChannelOsdInfo } from './live/live_channel_osd_info.ts';
import type { PlayerScaffoldState } from './player_scaffold_state.ts';
import type { TrackWishes } from './tracks/choose_tracks.ts';

type Answer<Value> = Promise<Value | undefined>;

interface Surroundings {
  readonly host: Pick<Host, 'device' | 'media' | 'listen' | 'window' | 'http'>;
  readonly surface: AppSurface;
  readonly now: Clock;
  readonly startTimer: StartTimer;
  /** Of the app's window, in logical pixels. */
  readonly viewSize: () => LayoutSize;
  readonly showMessage: (text: string) => void;
  /** Over the player, for its menus and sheets. */
  readonly layers: Layers;
}

export interface PlayerWishes extends TrackWishes {
  readonly interfaceLanguage: OrvyLocale;
  readonly decoder: ForceDecoder;
  readonly videoFit: DefaultVideoFit;
  readonly autoplay: boolean;
  readonly nextEpisodeTiming: NextEpisodeTiming;
  readonly nextEpisodeOffset: EpisodeEndOffset;
}

export interface PlaybackReports {
  readonly onExit: () => void;
  /** Every 10 s, as long as the player is there. */
  readonly onHeartbeat: () => Promise<void>;
  readonly onProgress: (request: PlaybackRequest, progress: PlaybackProgress) => void;
  readonly onPaused: (request: PlaybackRequest, position: number, duration?: number) => void;
  readonly onPlayingChanged: (isPlaying: boolean) => void;
  readonly onFailure: (request: PlaybackRequest, kind: PlaybackFailureKind) => void;
  readonly onBackgroundChanged: (isInBackground: boolean) => void;
  readonly onVideoFitChanged: (fit: DefaultVideoFit) => void;
  /** Nothing plays until `onRequestChanged` allows it: a film is over, or can't be played. */
  readonly onRest: (reason: 'ended' | 'idle') => void;
  /** Another source or episode plays, or something after a rest; fails when it may not be played now. */
  readonly onRequestChanged: (request: PlaybackRequest) => Promise<void>;
  /** Another channel of the same source plays. */
  readonly onLiveChannelSwitched: (request: PlaybackRequest) => void;
}

export interface SourceAnswers {
  /** Absent where a title has no other stream. */
  readonly onTryAnotherSource?: (
    request: PlaybackRequest,
    position: number,
    /** Aborted when something else plays: then there is nothing to choose any more. */
    signal?: AbortSignal,
  ) => Answer<PlaybackRequest>;
  /** May also give the one that has failed, from where it lies now. */
  readonly onNextCandidate?: (
    request: PlaybackRequest,
    position: number,
    failedCandidateIds: ReadonlySet<string>,
    kind?: StreamFailureKind,
  ) => Answer<PlaybackRequest>;
  /** Where those lie that `onNextCandidate` may give. */
  readonly untriedStreams?: (failedCandidateIds: ReadonlySet<string>) => readonly Address[];
}

export interface EpisodeAnswers {
  /** For players that find an episode long before it begins. */
  readonly renewStream?: RenewStream;
  readonly onNextEpisode?: (request: PlaybackRequest) => Answer<PlaybackRequest>;
  readonly onPreviousEpisode?: (request: PlaybackRequest) => Answer<PlaybackRequest>;
  readonly onEpisodePicker?: (request: PlaybackRequest) => Answer<PlaybackRequest>;
  readonly onResumeLookup?: (identity: ContentIdentity) => Answer<number>;
  readonly onUpNextInfo?: (identity: ContentIdentity) => Answer<UpNextEpisodeInfo>;
}

export interface LiveAnswers {
  readonly adjacentLiveChannel?: (
    request: PlaybackRequest,
    direction: 1 | -1,
  ) => Answer<PlaybackRequest>;
  readonly liveChannelByNumber?: (
    request: PlaybackRequest,
    number: number,
  ) => Answer<PlaybackRequest>;
  /** The channel that is watched, as its source has it now. */
  readonly presentLiveChannel?: (request: PlaybackRequest) => Answer<PlaybackRequest>;
  /**
   * Channels picked while the list stays open go to `onPick`. It answers no when the channel fails, and yes
   * when another one takes its place.
   */
  readonly livePicker?: (
    request: PlaybackRequest,
    onPick: (request: PlaybackRequest) => Promise<boolean>,
  ) => Answer<PlaybackRequest>;
  readonly liveOsdInfo?: (request: PlaybackRequest) => Answer<LiveChannelOsdInfo>;
}

/** What a player of its own on a TV has besides. */
interface TvPlace {
  /** Before it opens anything. */
  readonly onCreated?: (player: PlayerScaffoldState) => void;
  /** A film or an episode is over: decides what follows. */
  readonly onCompleted?: () => void;
  /** Lies to the left of a channel; the list of channels is on its right then. */
  readonly onLeftOfChannel?: () => void;
  /** In place of the menus that a channel has by itself. */
  readonly channelOptions?: { readonly label: string; readonly open: () => void };
  /** The next episode is looked for only when it is to begin. */
  readonly findsEpisodesLate?: boolean;
  /** What is known of it before. */
  readonly announcedEpisode?: UpNextCardInfo;
}

interface Place {
  /** The channel list beside the picture, on a phone or tablet. */
  readonly dockedLivePanelBuilder?: (
    request: PlaybackRequest,
    info: LiveChannelOsdInfo | undefined,
    onPick: (request: PlaybackRequest) => void,
  ) => ReactNode;
  /** Part of another page, which stays when the player ends. */
  readonly embedded: boolean;
  readonly openLivePickerOnStart: boolean;
  readonly liveFullscreenFlagSetter?: (isFullscreen: boolean) => void;
  /** The page asks to leave full screen; the answer ends the listening. */
  readonly exitFullscreenRequests?: (listener: () => void) => () => void;
}

/** All that the player knows. */
export interface PlayerInputs
  extends
    Surroundings,
    PlayerWishes,
    PlaybackReports,
    SourceAnswers,
    EpisodeAnswers,
    LiveAnswers,
    TvPlace,
    Place {
  /** The first one; the player goes on by itself from there. */
  readonly request: PlaybackRequest;
}
