import type { UpNextEpisodeInfo } from '../../catalog/episodes/listed_episode.ts';
import type { PlaybackFailureKind } from '../../catalog/playback/playback_failure_kind.ts';
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import type { DefaultVideoFit } from '../../core/settings/setting_choices.ts';
import type { UpNextState } from './episodes/up_next.ts';
import type { LiveChannelOsdInfo } from './live/live_channel_osd_info.ts';
import type { PlayerInputs } from './player_inputs.ts';
import type { TrackIds } from './tracks/track_choice.ts';

/** What the layers show, besides the state of the engine. */
export interface PlayerView {
  readonly request: PlaybackRequest;
  /** Until the first picture of an opening. */
  readonly isOpening: boolean;
  /** A film that is over waits for the leave to play again. */
  readonly isClaiming: boolean;
  /** A channel that ended is being opened again. */
  readonly isReconnecting: boolean;
  readonly isAudioOnly: boolean;
  /** `lastAttempt`: a channel that failed last time isn't opened unasked. */
  readonly failure: PlaybackFailureKind | 'lastAttempt' | undefined;
  /** Until another source is offered. */
  readonly countdownSeconds: number | undefined;
  /** The known other streams are those of this title. */
  readonly mayChangeSource: boolean;
  /** By the viewer; a stream that is opened anew keeps them. */
  readonly chosenTracks: Readonly<TrackIds>;
  /** Where a seek leads that has only just begun. */
  readonly seekTarget: number | undefined;
  /** Skipped in a row, backwards below zero. */
  readonly seekHintSeconds: number;
  readonly isSeekHintShown: boolean;
  /** So long that a way back to the present is offered. */
  readonly isBehindLive: boolean;
  readonly liveOsdInfo: LiveChannelOsdInfo | undefined;
  readonly isChannelFlashing: boolean;
  /** Typed so far. */
  readonly channelDigits: string;
  readonly upNext: UpNextState | undefined;
  readonly nextRequest: PlaybackRequest | undefined;
  readonly nextEpisodeInfo: UpNextEpisodeInfo | undefined;
  readonly isNavigationBusy: boolean;
  readonly areControlsShown: boolean;
  /** What they take of the lower edge; 0 while they are hidden. */
  readonly controlsHeight: number;
  readonly isFullscreen: boolean;
  readonly videoFit: DefaultVideoFit;
}

export function firstView({ request, videoFit }: PlayerInputs): PlayerView {
  return {
    request,
    videoFit,
    isOpening: !request.startHeld,
    isClaiming: false,
    isReconnecting: false,
    isAudioOnly: false,
    failure: request.startHeld ? 'lastAttempt' : undefined,
    countdownSeconds: undefined,
    mayChangeSource: true,
    chosenTracks: {},
    seekTarget: undefined,
    seekHintSeconds: 0,
    isSeekHintShown: false,
    isBehindLive: false,
    liveOsdInfo: undefined,
    isChannelFlashing: false,
    channelDigits: '',
    upNext: undefined,
    nextRequest: undefined,
    nextEpisodeInfo: undefined,
    isNavigationBusy: false,
    areControlsShown: false,
    controlsHeight: 0,
    isFullscreen: false,
  };
}
