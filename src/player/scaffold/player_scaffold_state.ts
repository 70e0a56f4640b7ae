import { endsTitle, isNotice } from '../../catalog/playback/playback_progress.ts';
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { limitWait } from '../../core/environment/limit_wait.ts';
import { NamedTimers } from '../../core/environment/named_timers.ts';
import { repeatEvery } from '../../core/environment/repeat_every.ts';
import { privateName } from '../../core/reporting/redaction/private_name.ts';
import { reportFailureUnawaited } from '../../core/reporting/report_failure_unawaited.ts';
import type { DefaultVideoFit } from '../../core/settings/setting_choices.ts';
import { MediaEngine } from '../../platform/media/media_engine.ts';
import { engineOptions } from '../engine/engine_options.ts';
import { isPlayableAddress } from '../engine/is_playable_address.ts';
import { DecoderWatch } from './decoding/decoder_watch.ts';
import { EpisodeContext } from './episodes/episode_context.ts';
import { EpisodeSwitching } from './episodes/episode_switching.ts';
import { UpNext } from './episodes/up_next.ts';
import { FailureHandling } from './failures/failure_handling.ts';
import { SilenceWatch } from './failures/silence_watch.ts';
import { SourceSwitching } from './failures/source_switching.ts';
import { followEngine } from './follow_engine.ts';
import { FullscreenMode } from './fullscreen_mode.ts';
import { LineWaits } from './line_waits.ts';
import { ChannelNumberEntry } from './live/channel_number_entry.ts';
import { ChannelSwitching } from './live/channel_switching.ts';
import { LiveDrift } from './live/live_drift.ts';
import { LiveOsd } from './live/live_osd.ts';
import { LiveRestarts } from './live/live_restarts.ts';
import { OpeningWatch } from './opening_watch.ts';
import { PlaybackClaim } from './playback_claim.ts';
import { PlayerControls } from './player_controls.ts';
import type { PlayerInputs } from './player_inputs.ts';
import { firstView, type PlayerView } from './player_view.ts';
import { FreshStart } from './progress/fresh_start.ts';
import { ProgressReports } from './progress/progress_reports.ts';
import { Transport } from './progress/transport.ts';
import { TrackChoice } from './tracks/track_choice.ts';

const HEARTBEAT_MS = 10_000;
const ENGINE_ANSWER_MS = 2000;

/** Each belongs to the part that starts it: no other cancels or reads it. */
type PlayerTimer =
  | 'again'
  | 'audio only'
  | 'behind live'
  | 'burst'
  | 'countdown'
  | 'decoding'
  | 'digits'
  | 'engine'
  | 'flash'
  | 'frame drops'
  | 'grace'
  | 'hide controls'
  | 'never played'
  | 'open'
  | 'osd'
  | 'portrait'
  | 'restart'
  | 'seek'
  | 'seek hint'
  | 'silence'
  | 'stall';

interface Opening {
  readonly restartAtLiveEdge?: boolean;
  /** For what the viewer didn't ask for. */
  readonly staysPaused?: boolean;
}

/** One player: its engine, what it plays, and the parts that keep it playing. */
export class PlayerScaffoldState {
  view: PlayerView;
  isMounted = true;
  /**
   * Of the present film, and 0 only where the viewer went there. None before the first picture, and for a
   * channel. An opening that fails doesn't lose it.
   */
  lastPosition: number | undefined;
  /** As the present opening began. */
  opened: Pick<PlaybackRequest, 'resumePosition' | 'runningTime'> = {};
  readonly engine: MediaEngine;
  readonly timers: NamedTimers<PlayerTimer>;
  readonly controls = new PlayerControls(this);
  readonly transport = new Transport(this);
  readonly openingWatch = new OpeningWatch(this);
  readonly decoding = new DecoderWatch(this);
  readonly failures = new FailureHandling(this);
  readonly silence = new SilenceWatch(this);
  readonly claim = new PlaybackClaim(this);
  readonly sources = new SourceSwitching(this);
  readonly tracks = new TrackChoice(this);
  readonly waits = new LineWaits(this);
  readonly progress = new ProgressReports(this);
  readonly freshStart = new FreshStart(this);
  readonly upNext = new UpNext(this);
  readonly episodeContext = new EpisodeContext(this);
  readonly episodes = new EpisodeSwitching(this);
  readonly liveRestarts = new LiveRestarts(this);
  readonly liveDrift = new LiveDrift(this);
  readonly liveOsd = new LiveOsd(this);
  readonly channels = new ChannelSwitching(this);
  readonly channelNumber = new ChannelNumberEntry(this);
  readonly fullscreen = new FullscreenMode(this);
  private readonly listeners = new Set<() => void>();
  private ends: readonly (() => void)[] = [];
  /** After its disposal: when nothing of it plays any more. */
  ended = Promise.resolve();

  inputs: PlayerInputs;

  constructor(inputs: PlayerInputs) {
    this.inputs = inputs;
    this.view = firstView(inputs);
    this.engine = new MediaEngine(inputs.host);
    this.timers = new NamedTimers(inputs.startTimer);
  }

  get request(): PlaybackRequest {
    return this.view.request;
  }

  get now(): number {
    return this.inputs.now().getTime();
  }

  get isTv(): boolean {
    return this.inputs.surface === 'tv';
  }

  /** Where the film stands, or will go on. */
  get place(): number {
    return this.lastPosition ?? this.request.resumePosition ?? 0;
  }

  /** The panel says something in place of the film. */
  get isNotice(): boolean {
    const { engine, freshStart, opened } = this;
    return freshStart.place !== undefined || isNotice(opened, engine.state.duration);
  }

  /** Of the film, once it is known: that of a notice is another. */
  get duration(): number | undefined {
    return this.isNotice ? undefined : this.engine.state.duration || undefined;
  }

  /** The film or episode is over, not only its line or a notice in its place. */
  get isSeen(): boolean {
    const { completed, duration } = this.engine.state;
    return completed && endsTitle(this.opened, duration);
  }

  changeInputs(inputs: PlayerInputs): void {
    this.inputs = inputs;
  }

  start(): void {
    const { host, startTimer } = this.inputs;
    const beat = (): void =>
      reportFailureUnawaited(this.inputs.onHeartbeat(), 'playback_heartbeat');
    this.ends = [
      followEngine(this),
      this.listen(() => this.controls.followNeeds()),
      repeatEvery(startTimer, HEARTBEAT_MS, beat),
      host.listen('lifecycle', (state) => {
        if (state === 'detached') this.dispose();
      }),
    ];
    reportFailureUnawaited(host.window.keepScreenOn(true), 'wakelock_enable');
    this.fullscreen.start();
    // What failed last time waits for the viewer.
    if (this.view.failure) this.claim.giveBack('idle');
    else reportFailureUnawaited(this.openPlayback(), 'player_init_open_playback');
    if (this.inputs.openLivePickerOnStart) void this.channels.openLivePicker();
  }

  /** Opens the present request; a film goes on at its place. Its failures are handled, not thrown. */
  async openPlayback({
    restartAtLiveEdge = false,
    staysPaused = false,
  }: Opening = {}): Promise<void> {
    const { engine, request } = this;
    const address = privateName(request.url.toString());
    console.log(`[Orvy][playerScaffold] _openPlayback url=${address}`);
    // What still lies there from before must not count for the new one.
    if (!this.claim.isHeld) this.stopEngine();
    this.show({ isOpening: true, isAudioOnly: false });
    if (!this.claim.isHeld && !(await this.claim.ask())) return;
    this.openingWatch.begin();
    this.transport.begin();
    this.decoding.begin();
    this.failures.begin();
    this.silence.begin();
    this.tracks.begin();
    this.upNext.begin();
    this.episodeContext.begin();
    this.liveRestarts.begin();
    this.liveDrift.begin();
    this.episodes.begin();
    if (!isPlayableAddress(request.url)) {
      this.stopEngine();
      this.failures.failCandidate('unsupportedFormat');
      return;
    }
    this.opened = { resumePosition: this.place, runningTime: request.runningTime };
    const startMs = this.freshStart.place ?? this.place;
    const taken = engine.open({
      url: request.url.toString(),
      headers: request.headers,
      startMs: request.isLive ? undefined : startMs || undefined,
      paused: staysPaused && engine.isPaused,
      options: engineOptions(request, {
        restartAtLiveEdge,
        useSoftware: this.decoding.usesSoftware,
      }),
      chooseTracks: () => this.tracks.chooseFirst(),
      mayListServers: request.isLive,
    });
    const { opening } = engine;
    await this.unlessGone(taken);
    if (!this.isCurrent(opening)) return;
    this.openingWatch.engineAnswered();
    this.decoding.watchFrameDrops();
    this.episodeContext.startEpisodeContextTasks();
    this.liveOsd.start();
  }

  /** Another source, episode or channel takes the place of what played. */
  async playInstead(
    request: PlaybackRequest,
    changes: Partial<PlayerView> = {},
    opening?: Opening,
  ): Promise<void> {
    const before = this.request;
    this.sources.closeList();
    this.failures.clearFailure();
    this.lastPosition = undefined;
    this.freshStart.begin();
    this.tracks.forget();
    this.show({ ...changes, request, isReconnecting: false });
    this.claim.moveOn(before);
    await this.openPlayback(opening);
  }

  setVideoFit(videoFit: DefaultVideoFit): void {
    if (videoFit !== this.view.videoFit) {
      this.show({ videoFit });
      this.inputs.onVideoFitChanged(videoFit);
    }
    this.controls.revealControls();
  }

  /** Whether nothing else was opened since. */
  isCurrent(opening: number): boolean {
    return this.isMounted && this.engine.opening === opening;
  }

  /** An engine that is gone refuses all, which is no fault once its player is gone, too. */
  async unlessGone(asked: Promise<void>): Promise<void> {
    try {
      await asked;
    } catch (error) {
      if (this.isMounted) throw error;
    }
  }

  /** Not waited for: an engine that hangs never answers. */
  stopEngine(): void {
    reportFailureUnawaited(this.engine.stop(), 'player_stop');
  }

  /** The only way out for an engine that hangs. */
  restartEngine(): void {
    reportFailureUnawaited(this.engine.restart(), 'player_restart_engine');
  }

  /** Reads a property; fails when the engine doesn't answer any more. */
  askEngine(property: string): Promise<string | undefined> {
    const answer = this.engine.getProperty(property);
    return limitWait(this.inputs.startTimer, ENGINE_ANSWER_MS, answer);
  }

  show(changes: Partial<PlayerView>): void {
    const names = Object.keys(changes) as (keyof PlayerView)[];
    if (!this.isMounted || names.every((name) => this.view[name] === changes[name])) return;
    this.view = { ...this.view, ...changes };
    for (const listener of this.listeners) listener();
  }

  readonly listen = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  dispose(): void {
    if (!this.isMounted) return;
    console.log(`[Orvy][playerScaffold] dispose() title=${privateName(this.request.title)}`);
    this.progress.reportProgress();
    this.isMounted = false;
    for (const end of this.ends) end();
    this.timers.cancelAll();
    this.fullscreen.leaveForGood();
    reportFailureUnawaited(this.inputs.host.window.keepScreenOn(false), 'wakelock_disable');
    this.ended = this.engine.dispose();
    reportFailureUnawaited(this.ended, 'player_teardown');
  }
}
