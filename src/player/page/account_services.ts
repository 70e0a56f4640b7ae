import type { PlaybackFailureKind } from '../../catalog/playback/playback_failure_kind.ts';
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { provider } from '../../platform/providers/providers.ts';
import type { ContentIdentity } from '../../watch_state/content_identity.ts';
import type { PlaybackProgress } from '../scaffold/player_inputs.ts';

interface MainPlayback {
  /** "live", "movie", "episode" or "vod". */
  readonly kind: string;
  readonly sourceId?: string;
  /** Tells playbacks apart. */
  readonly contentKey?: string;
  /** The viewer goes on to something else without having stopped. */
  readonly switching?: boolean;
  /** Where the playback was started from. */
  readonly detail?: string;
}

/** The account's leave to play, and how long is played. */
export interface PlaybackLeases {
  /** Fails when another device plays. */
  beginMainPlayback(playback: MainPlayback): Promise<void>;
  releaseMainPlayback(options?: { readonly pauseOnly?: boolean }): Promise<void>;
  heartbeatMainLease(): Promise<void>;
  /** Another channel of the same source. */
  switchLiveChannel(sourceId: string | undefined, contentKey: string): void;
  reportFailure(request: PlaybackRequest, kind: PlaybackFailureKind): void;
  setPlaying(isPlaying: boolean): void;
  setForeground(isInForeground: boolean): void;
}

const doNothing = (): void => undefined;
const succeed = async (): Promise<void> => undefined;

/** Handed in from the account; by itself everybody may play. */
export const playbackLeaseProvider = provider<PlaybackLeases>(() => ({
  beginMainPlayback: succeed,
  releaseMainPlayback: succeed,
  heartbeatMainLease: succeed,
  switchLiveChannel: doNothing,
  reportFailure: doNothing,
  setPlaying: doNothing,
  setForeground: doNothing,
}));

export interface PlaybackProgressRecorder {
  record(request: PlaybackRequest, progress: PlaybackProgress): Promise<void>;
}

/** Handed in from the account; by itself it forgets everything. */
export const playbackProgressRecorderProvider = provider<PlaybackProgressRecorder>(() => ({
  record: succeed,
}));

interface ScrobbledPause {
  readonly identity: ContentIdentity;
  readonly percent: number;
}

/** Tells the viewer's watch history where a title was paused; handed in from the account. */
export const scrobblePauseProvider = provider<(pause: ScrobbledPause) => Promise<void>>(
  () => succeed,
);
