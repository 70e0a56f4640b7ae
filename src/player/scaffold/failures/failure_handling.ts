import type { PlaybackFailureKind } from '../../../catalog/playback/playback_failure_kind.ts';
import { PlaybackRequest } from '../../../catalog/playback/playback_request.ts';
import type { StreamFailureKind } from '../../../catalog/playback/stream_failure.ts';
import { privateName } from '../../../core/reporting/redaction/private_name.ts';
import { reportFailureUnawaited } from '../../../core/reporting/report_failure_unawaited.ts';
import type { MediaHindrance } from '../../../platform/host/media.ts';
import type { MediaFailure } from '../../../platform/media/media_engine.ts';
import type { PlayerScaffoldState } from '../player_scaffold_state.ts';
import {
  classifyPlaybackError,
  isFailedToOpen,
  saysAnswer,
  saysNoFilm,
  saysNoName,
  saysNoRoute,
  saysSilence,
} from './classify_playback_error.ts';
import { FailureReport } from './failure_report.ts';
import { NetworkWait } from './network_wait.ts';
import { type FailureCause, remedyFor, type Tried } from './remedy_for.ts';
import { SecondChance } from './second_chance.ts';
import { WayBack } from './way_back.ts';

const GRACE_MS = 4000;
/** A server that hangs up does so at once. */
const SILENCE_MS = 4000;
/** Refusals of longer ago have nothing to do with a new one. */
const REFUSALS_COUNT_MS = 120_000;

/** Where every failure of a playback ends: in another try, another source or the failure view. */
export class FailureHandling {
  private kind: PlaybackFailureKind = 'unknown';
  private readonly failedCandidateIds = new Set<string>();
  private readonly secondChance: SecondChance;
  /** When openings of this title were refused. */
  private refusals: readonly number[] = [];
  private readonly networkWait: NetworkWait;
  private readonly wayBack: WayBack;
  private readonly report: FailureReport;
  private hasAnswered = false;
  private wasSilent = false;
  private openedAt = 0;
  private positionAtFailure = 0;
  private loggedStatus: number | undefined;

  constructor(private readonly player: PlayerScaffoldState) {
    this.secondChance = new SecondChance(player);
    this.networkWait = new NetworkWait(player);
    this.wayBack = new WayBack(player);
    this.report = new FailureReport(player, (kind) => this.correctKind(kind));
  }

  get failedCandidates(): ReadonlySet<string> {
    return this.failedCandidateIds;
  }

  /** The present stream, now or before it failed. */
  get hasPlayed(): boolean {
    return this.wayBack.hasPlayed;
  }

  /** Since the stream was opened or sent somewhere. */
  get hasPlayedOn(): boolean {
    return this.secondChance.hasPlayedOn;
  }

  begin(): void {
    this.openedAt = this.player.now;
    this.loggedStatus = undefined;
    this.secondChance.begin();
    this.player.timers.cancel('grace');
    this.player.timers.cancel('again');
  }

  heardHttpStatus(status: number): void {
    this.loggedStatus = status;
  }

  playbackStarted(): void {
    this.report.close();
    this.wayBack.playbackStarted();
    void this.networkWait.playbackStarted();
  }

  /** What was refused before a stream has played on has nothing to do with what comes after. */
  follow(position: number): void {
    this.secondChance.follow(position);
    if (!this.hasPlayedOn) return;
    this.refusals = [];
    this.networkWait.end();
    if (!this.player.freshStart.keepsPlace) this.wayBack.forget();
  }

  handleEngineFailure({ code, reason }: MediaFailure): void {
    const { player } = this;
    // Nothing plays on it, and the next opening starts another.
    if (code === 'ENGINE_FAILED' && player.view.failure) return;
    // Those in place of the first one need not tell again whether there is a network.
    const isFirst = this.failedCandidateIds.size === 0;
    if (code === 'OPEN_FAILED' && (this.hasPlayed || isFirst))
      void this.handleFailedOpening(reason);
    else if (code !== 'BROKEN_OFF') this.handlePlaybackError(reason, code);
    else if (player.request.isLive) player.liveRestarts.onLiveStreamEnded();
    else if (!player.view.failure) {
      player.freshStart.expectNotice();
      this.help(code, 'interrupted');
    }
  }

  handleHindrance(hindrance: MediaHindrance): void {
    const { engine, request, view } = this.player;
    const isOver = view.failure !== undefined || engine.state.completed;
    if (!request.isLive && !isOver) this.help(hindrance, 'interrupted');
  }

  /** A film whose server says nothing more has broken off, whatever becomes of the connection. */
  async handleSilence(): Promise<void> {
    const { player } = this;
    const { opening } = player.engine;
    const isOffline = await this.networkWait.isNeeded('Connection timed out');
    if (!player.isCurrent(opening) || !player.engine.state.buffering) return;
    console.log('[Orvy][playerScaffold] nothing more of the film comes — taking it for broken off');
    player.freshStart.expectNotice();
    this.help(isOffline && this.secondChance.isUsed ? 'NO_NETWORK' : 'BROKEN_OFF', 'interrupted');
  }

  handlePlaybackError(error: string, cause: FailureCause = 'SILENCE'): void {
    const { player } = this;
    player.openingWatch.end();
    const { request } = player;
    const printed = error.replaceAll(request.url.toString(), (address) => privateName(address));
    console.log(`[Orvy][playerScaffold] _handlePlaybackError: ${printed}`);
    const status = this.loggedStatus ?? this.report.statusOf(request);
    // The code tells this kind, whatever the log says besides.
    const isNoMedia = cause === 'NO_MEDIA';
    const reason = withStatus(error, status);
    this.kind = isNoMedia ? 'unsupportedFormat' : classifyPlaybackError(reason);
    this.hasAnswered = saysAnswer(reason);
    this.wasSilent = saysSilence(reason);
    if (status === undefined && isFailedToOpen(error)) this.report.startHttpProbe(request);
    this.help(cause, this.kind, printed);
  }

  /** Nothing helps this stream. */
  failCandidate(kind = this.kind): void {
    this.help('HOPELESS', kind);
  }

  showFailure(): void {
    const { player } = this;
    void this.report.send(this.kind);
    this.positionAtFailure = player.engine.state.position;
    player.show({
      failure: this.kind,
      isOpening: false,
      isReconnecting: false,
      upNext: undefined,
    });
    player.progress.updateReallyPlaying();
    player.claim.giveBack('idle');
    player.sources.startSwitchCountdown();
  }

  yieldToOtherDevice(): void {
    this.kind = 'refused';
    this.player.stopEngine();
    this.showFailure();
  }

  /** Another source takes the place of the stream, unasked. */
  leaveStream(): void {
    const { hasAnswered, kind } = this;
    this.wayBack.leave({
      isOutOfReach: kind === 'unreachable' && !hasAnswered,
      refusal: hasAnswered ? kind : undefined,
    });
  }

  /** No other stream is left. A panel may answer while all its streams are silent, so what has played is waited for. */
  async endSwitching(): Promise<void> {
    // One that never played is no reason to go back.
    const left = this.wasSilent ? this.wayBack.find(() => true) : undefined;
    if (!left) {
      this.showFailure();
      return;
    }
    this.wayBack.forget();
    await this.wayBack.take(left, { staysPaused: true });
  }

  async retryAfterFailure(): Promise<void> {
    const { player } = this;
    if (player.channels.isAsking) return;
    const left =
      this.wayBack.find((request) => this.report.statusOf(request) !== undefined) ??
      (this.hasAnswered ? this.wayBack.findRefused(this.kind) : undefined);
    this.resetErrorState();
    this.clearFailure();
    player.show({ isOpening: true });
    if (left) {
      await this.wayBack.take(left);
      return;
    }
    const { request, inputs } = player;
    // The source of a channel may have moved since.
    const present = request.isLive
      ? await player.channels.ask((channel) => inputs.presentLiveChannel?.(channel))
      : PlaybackRequest.triedAgain(request);
    if (!player.isMounted || player.request !== request) return;
    if (request.isLive) player.tracks.forget();
    if (present) player.show({ request: present });
    await player.openPlayback();
  }

  clearFailure(): void {
    this.player.sources.stopSwitchCountdown();
    this.player.show({ failure: undefined });
  }

  /** For a new title, or a new try of the viewer. */
  resetErrorState(): void {
    this.refusals = [];
    this.networkWait.end();
    this.wayBack.forget();
    this.failedCandidateIds.clear();
    this.secondChance.reset();
    this.kind = 'unknown';
    this.report.reopen();
  }

  /** The stream has caught itself, and goes on if it may. */
  async dismissErrorCardOnResume(position: number): Promise<void> {
    const { player } = this;
    const isBack = position > this.positionAtFailure && player.engine.state.playing;
    if (!player.view.failure || !isBack) return;
    console.log('[Orvy][playerScaffold] playback resumed under the error card, dismissing it');
    this.positionAtFailure = Infinity;
    if (!(await player.claim.ask())) return;
    this.clearFailure();
    player.progress.updateReallyPlaying();
  }

  private async handleFailedOpening(reason: string): Promise<void> {
    const { player } = this;
    const { opening } = player.engine;
    // Or what watches it would open it anew while other servers are asked.
    player.openingWatch.end();
    const isOffline = await this.networkWait.isNeeded(reason);
    if (!player.isCurrent(opening)) return;
    // What has never played may be gone for good.
    this.handlePlaybackError(reason, isOffline && this.hasPlayed ? 'NO_NETWORK' : 'OPEN_FAILED');
  }

  private help(cause: FailureCause, kind: PlaybackFailureKind, error = ''): void {
    const { player } = this;
    const { candidateId, isLive } = player.request;
    player.tracks.leaveQuality();
    const remedy = remedyFor({ cause, kind, isLive }, this.tried);
    switch (remedy.next) {
      case 'again':
        if (cause === 'NO_NETWORK') this.networkWait.goOn();
        else if (cause === 'OPEN_FAILED') this.refusals = [...this.refusals, player.now];
        else this.secondChance.use();
        this.openAgain(remedy.delayMs);
        break;
      case 'in software':
        player.decoding.fallBackToSoftwareDecoding(`playback error: ${error}`);
        break;
      case 'wait':
        this.waitForRecovery(error);
        break;
      case 'nothing':
        break;
      case 'next source':
      case 'show it':
        this.kind = kind;
        // An engine that hangs is still watched.
        if (cause !== 'HOPELESS') player.openingWatch.end();
        if (cause === 'PLACE_MISSED') player.stopEngine();
        if (candidateId !== undefined) this.failedCandidateIds.add(candidateId);
        if (remedy.next === 'show it') this.showFailure();
        else player.sources.switchToNextCandidate(this.streamFailure(cause, kind, error));
    }
  }

  /** What a failure says of the stream, and not of this device's network or of a moment. */
  private streamFailure(
    cause: FailureCause,
    kind: PlaybackFailureKind,
    error: string,
  ): StreamFailureKind {
    const isOffline =
      cause === 'NO_NETWORK' ||
      saysNoName(error) ||
      saysNoRoute(error) ||
      (kind === 'unreachable' && !this.hasAnswered && this.networkWait.isMissing);
    if (isOffline) return 'noNetwork';
    if (saysNoFilm(error)) return 'noFilm';
    if (kind !== 'unreachable') return kind;
    // What has played was only cut off.
    if (this.hasPlayed) return 'interrupted';
    const hasWaited = this.player.now - this.openedAt >= SILENCE_MS;
    return this.wasSilent && hasWaited ? 'silent' : kind;
  }

  private get tried(): Tried {
    const { decoding, now, sources } = this.player;
    return {
      placeAgain: this.secondChance.isUsed,
      refusals: this.refusals.filter((time) => now - time < REFUSALS_COUNT_MS).length,
      network: this.networkWait.isOver,
      newEngine: decoding.hasFallenBack,
      software: decoding.usesSoftware,
      allSources: !sources.mayAskForNext,
    };
  }

  private openAgain(delayMs: number): void {
    const { player } = this;
    console.log(`[Orvy][playerScaffold] opening the stream anew in ${delayMs}ms`);
    const open = (): void =>
      reportFailureUnawaited(player.openPlayback({ staysPaused: true }), 'player_open_again');
    if (delayMs === 0) {
      open();
      return;
    }
    player.timers.start('again', delayMs, () => {
      if (!player.view.failure) open();
    });
  }

  /** Many errors of channels pass by themselves. */
  private waitForRecovery(error: string): void {
    const { player } = this;
    if (player.timers.has('grace')) return;
    const before = player.engine.state.position;
    player.timers.start('grace', GRACE_MS, () => {
      if (player.view.failure) return;
      const { position, playing } = player.engine.state;
      if (position === before || !playing) {
        this.failCandidate();
        return;
      }
      console.log(
        `[Orvy][playerScaffold] transient playback error ignored (playback still progressing): ${error}`,
      );
    });
  }

  private correctKind(kind: PlaybackFailureKind): void {
    this.kind = kind;
    if (this.player.view.failure) this.player.show({ failure: kind });
  }
}

function withStatus(error: string, status: number | undefined): string {
  return status === undefined ? error : `${error} (HTTP error ${status})`;
}
