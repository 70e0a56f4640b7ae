import type { StreamCandidate } from '../../catalog/candidates/stream_candidate.ts';
import type { RenewStream } from '../../catalog/discovery/renew_stream.ts';
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import type { Clock } from '../../core/environment/clock.ts';
import type { StartTimer } from '../../core/environment/timer.ts';
import type { ChannelHost } from '../../platform/channels/native_calls.ts';
import type { PlaybackReports } from '../../player/scaffold/player_inputs.ts';
import type { NativeAppRailSpec } from '../payload/native_app_rail_spec.ts';
import type { NativePlayerSettings } from '../payload/native_player_settings.ts';
import type { CatchupOrder, NativePlayerCallbacks } from '../protocol/native_player_callbacks.ts';
import type { NativeUpNextInfo } from '../protocol/native_player_session.ts';

type Answer<Value> = Promise<Value | undefined>;
type AnotherRequest = (request: PlaybackRequest) => Answer<PlaybackRequest>;

interface Surroundings {
  /** Those that can play, the preferred one first. */
  readonly players: readonly ChannelHost[];
  readonly now: Clock;
  readonly startTimer: StartTimer;
  /** When the present frame of the page was drawn, in milliseconds. */
  readonly frameTime: () => number;
}

type Reports = Pick<
  PlaybackReports,
  | 'onExit'
  | 'onHeartbeat'
  | 'onProgress'
  | 'onPaused'
  | 'onPlayingChanged'
  | 'onFailure'
  | 'onRequestChanged'
  | 'onRest'
  | 'onLiveChannelSwitched'
>;

interface TitleAnswers {
  readonly renewStream: RenewStream;
  readonly alternatesFor: (request: PlaybackRequest) => readonly StreamCandidate[];
  readonly subtitleLineFor: (request: PlaybackRequest) => Answer<string>;
  /** The next episode is given once it was found. */
  readonly upNextInfo: (
    request: PlaybackRequest,
    next?: PlaybackRequest,
  ) => Answer<NativeUpNextInfo>;
  readonly resolveNextEpisode: AnotherRequest;
  readonly resolvePreviousEpisode: AnotherRequest;
  readonly pickEpisode: AnotherRequest;
  /** Absent where a title has no other stream. */
  readonly pickAnotherSource?: (
    request: PlaybackRequest,
    position: number,
  ) => Answer<PlaybackRequest>;
  readonly nextUntriedCandidate?: (
    request: PlaybackRequest,
    position: number,
    failedCandidateIds: ReadonlySet<string>,
  ) => Answer<PlaybackRequest>;
}

export interface NativeLiveAnswers extends Omit<
  NativePlayerCallbacks,
  'resolveEpisode' | 'renewStream' | 'playCatchup'
> {
  findCatchup(order: CatchupOrder): Answer<PlaybackRequest>;
}

/** All that the app gives to the one who drives a native player. */
export interface NativePlayerHostInputs extends Surroundings, Reports, TitleAnswers {
  /** The first one; the viewer goes on from there. */
  readonly request: PlaybackRequest;
  readonly alternates: readonly StreamCandidate[];
  readonly settings: NativePlayerSettings;
  readonly labels: Readonly<Record<string, string>>;
  readonly liveAnswers: NativeLiveAnswers;
  /** Given for channels only. */
  readonly buildAppRail?: () => Answer<NativeAppRailSpec>;
  /** Whose film it is, should the app be gone before it ends. */
  readonly rememberViewer: () => Promise<void>;
  /** The viewer leaves the player for a page of the app. */
  readonly navigateTo: (path: string) => void;
  /** Another device plays, so this one has stopped. */
  readonly onRefused: (error: unknown) => void;
  /** The past programme that was chosen can't be had; the channel plays on. */
  readonly onCatchupFailed: (error: unknown) => void;
}
