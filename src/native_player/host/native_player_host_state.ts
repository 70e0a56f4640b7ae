/*
 * Runs one native player session after another for a host. launch() opens a session for the
 * present playback, follow() waits for its result, and handleResult() either navigates, switches
 * to the next request in a fresh playback and launches again, or exits. A result may also be
 * picked up by resume(), so isResultHandled lets only the first one count until the next launch
 * resets it. Much of this waits on promises, and the code looks again at isGone and
 * isResultHandled afterwards, because the host may have been disposed or refused in between.
 */
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { repeatEvery } from '../../core/environment/repeat_every.ts';
import { reportFailureUnawaited } from '../../core/reporting/report_failure_unawaited.ts';
import { AppErrorReporter } from '../../core/reporting/report_handled_error.ts';
import { ChannelError } from '../../platform/host/errors.ts';
import {
  consumePendingNativeResult,
  launchNativePlayer,
} from '../protocol/launch_native_player.ts';
import type { NativePlayerState } from '../protocol/native_player_event.ts';
import type { NativePlayerResult } from '../protocol/native_player_result.ts';
import type { NativePlayerSession } from '../protocol/native_player_session.ts';
import { LoaderHold } from './loader_hold.ts';
import { NativePlayback } from './native_playback.ts';
import type { NativePlayerHostInputs } from './native_player_host_inputs.ts';

const POLL_EVERY_MS = 10_000;

/** Has a native player play, and decides what comes after it. */
export class NativePlayerHostState {
  errorMessage: string | undefined;
  isResting = false;
  /**
   * Replaced by switchTo(), so methods that wait keep the one they began with in a local constant.
   */
  private playback: NativePlayback;
  private readonly loaders = new LoaderHold();
  private isGone = false;
  private isLaunching = false;
  /** One result a session counts. */
  private isResultHandled = false;
  private lastClaim = 0;
  private readonly listeners = new Set<() => void>();
  /**
   * Does nothing until start() sets it, so dispose() can call it even when start() never ran.
   */
  private stopPolling = (): void => undefined;

  constructor(public inputs: NativePlayerHostInputs) {
    this.playback = new NativePlayback(this, inputs.request, inputs.alternates);
  }

  start(): void {
    void this.launch();
    this.stopPolling = repeatEvery(this.inputs.startTimer, POLL_EVERY_MS, () => {
      // Skips the turns between a result and the next session; the timer itself runs on through
      // every switch until dispose().
      if (this.isResultHandled || this.isLaunching) return;
      reportFailureUnawaited(this.playback.pollPosition(), 'native_player_position');
    });
  }

  /** The session goes on as it began. */
  changeInputs(inputs: NativePlayerHostInputs): void {
    this.inputs = inputs;
  }

  retry(): void {
    this.showError(undefined);
    void this.launch();
  }

  /** The app is in front again. */
  resume(): void {
    this.loaders.end();
    if (this.isLaunching) return;
    reportFailureUnawaited(this.pollPendingResult(), 'native_player_pending_result');
  }

  dispose(): void {
    // Set first, so that a result or error arriving while the rest is torn down is ignored.
    this.isGone = true;
    this.loaders.end();
    this.stopPolling();
    this.playback.end();
  }

  readonly listen = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  /** Another source, episode or programme in a session of its own. */
  switchTo(request: PlaybackRequest): void {
    const { playback } = this;
    // The new playback is in place before claim(), which reads its request, and before the old one
    // ends.
    this.playback = new NativePlayback(this, request, this.inputs.alternatesFor(request));
    // Sources that failed stay known: if A failed before a switch to B, a later sourceSwitch still
    // passes A on to nextUntriedCandidate.
    for (const id of playback.failedCandidateIds) this.playback.failedCandidateIds.add(id);
    this.claim();
    playback.end();
    void this.launch();
  }

  /** What is over or can't be played keeps nobody else from playing, until it plays again. */
  followState(state: NativePlayerState): void {
    if (state === 'ended' || state === 'idle') {
      this.isResting = true;
      this.inputs.onRest(state);
    } else if (this.isResting && (state === 'buffering' || state === 'playing')) {
      // claim() clears isResting at once, so buffering followed by playing claims once.
      this.claim();
    }
  }

  /** Asks whether what plays may play here. Where another device plays, this one stops. */
  claim(): void {
    const claim = ++this.lastClaim;
    this.isResting = false;
    this.inputs.onRequestChanged(this.playback.request).catch((error: unknown) => {
      // With claims 1 and 2 under way, a refusal of 1 is dropped, since lastClaim is 2 by then.
      if (this.isGone || claim !== this.lastClaim) return;
      // Set before the playback ends, so handleResult() ignores a result that the ending brings,
      // and a launch still being prepared stops at isOver.
      this.isResultHandled = true;
      this.playback.end();
      this.inputs.onRefused(error);
    });
  }

  /** The viewer has left, or another device plays. */
  private get isOver(): boolean {
    return this.isGone || this.isResultHandled;
  }

  private async launch(): Promise<void> {
    if (this.isLaunching) return;
    this.isLaunching = true;
    this.isResultHandled = false;
    const { players } = this.inputs;
    // Takes away what an earlier session left behind; otherwise the next resume() could count it
    // as the result of this one.
    reportFailureUnawaited(consumePendingNativeResult(players), 'native_player_stale_result');
    try {
      const session = await this.openSession();
      if (session) this.follow(session);
    } catch (error) {
      this.handleLaunchFailure(error);
    } finally {
      this.isLaunching = false;
    }
  }

  private async openSession(): Promise<NativePlayerSession | undefined> {
    const { inputs, playback } = this;
    const { request, alternates } = playback;
    const appRail = await inputs.buildAppRail?.();
    const [subtitle] = await Promise.all([playback.subtitleLine(), inputs.rememberViewer()]);
    // Leaving or a refusal during the waits above means that no player opens at all.
    if (this.isOver) return undefined;
    const loaderFrame = inputs.frameTime();
    this.loaders.begin(loaderFrame);
    const { players, startTimer, settings, labels } = inputs;
    const launch = { request, subtitle, alternates, settings, labels, appRail, loaderFrame };
    return launchNativePlayer(players, startTimer, launch);
  }

  private follow(session: NativePlayerSession): void {
    const { playback } = this;
    // The playback takes the session before the check, so that one opened too late can still be
    // ended through it.
    playback.follow(session);
    if (this.isOver) {
      playback.end();
      return;
    }
    this.showError(undefined);
    void session.result.then((result) => {
      if (!playback.isOf(session)) return undefined;
      this.loaders.end();
      return this.handleResult(result);
    });
  }

  private handleLaunchFailure(error: unknown): void {
    this.loaders.end();
    this.followState('idle');
    const isRefused = error instanceof ChannelError;
    if (isRefused) {
      console.log(`[Orvy][native_player] launch failed: ${error.code} ${error.message}`);
    } else {
      AppErrorReporter.report(error, 'native_player_launch');
    }
    // A ChannelError with the message 'no player' shows just that; one without a message, like any
    // other error, shows the general text.
    this.showError((isRefused && error.message) || 'Player failed to launch');
  }

  private async handleResult(result: NativePlayerResult): Promise<void> {
    if (this.isGone || this.isResultHandled) return;
    this.isResultHandled = true;
    const { inputs, playback } = this;
    inputs.onPlayingChanged(false);
    playback.takeResult(result);
    if (result.reason === 'navigate' && result.navigateTo !== undefined) {
      inputs.navigateTo(result.navigateTo);
      return;
    }
    // A failed search counts as nothing found, so the host exits instead of staying with a
    // finished session.
    const next = await this.findNext(result).catch((error: unknown) => {
      AppErrorReporter.report(error, 'native_player_next');
      return undefined;
    });
    if (this.isGone) return;
    if (next) this.switchTo(next);
    else this.inputs.onExit();
  }

  private async findNext({
    reason,
    lastPosition,
  }: NativePlayerResult): Promise<PlaybackRequest | undefined> {
    const { inputs, playback } = this;
    const { request, failedCandidateIds } = playback;
    switch (reason) {
      case 'completed':
        return inputs.settings.autoplay ? playback.takeNextEpisode() : undefined;
      case 'nextEpisode':
        return playback.takeNextEpisode();
      case 'previousEpisode':
        return inputs.resolvePreviousEpisode(request);
      case 'episodePicker':
        return inputs.pickEpisode(request);
      case 'sourceSwitch':
        // Where a picker exists its answer is final: if it gives undefined, no candidate is tried
        // and the host exits.
        if (inputs.pickAnotherSource) return inputs.pickAnotherSource(request, lastPosition);
        return inputs.nextUntriedCandidate?.(request, lastPosition, failedCandidateIds);
      case 'navigate':
      case 'error':
      case 'userClosed':
        return undefined;
    }
  }

  private async pollPendingResult(): Promise<void> {
    if (this.isResultHandled) return;
    const kept = await consumePendingNativeResult(this.inputs.players);
    if (!kept || this.isGone || this.isResultHandled) return;
    this.playback.takePendingIdentity(kept);
    await this.handleResult(kept.result);
  }

  private showError(message: string | undefined): void {
    if (message === this.errorMessage || this.isGone) return;
    this.errorMessage = message;
    for (const listener of this.listeners) listener();
  }
}
