/*
 * Decides what follows when a playback fails. A film that broke off may get a second chance and a
 * channel is left to its restarts; other errors are classified, then answered with software
 * decoding, a grace period or the next source, and with the failure view when no source is left.
 * The kind found on the way is kept, so that later steps and a late correction share it. State of
 * one opening is cleared by begin, that of a title or a new try by resetErrorState.
 */
import type { PlaybackFailureKind } from '../../catalog/playback/playback_failure_kind.ts';
import { privateName } from '../../core/reporting/redaction/private_name.ts';
import type { MediaFailure } from '../../platform/media/media_engine.ts';
import type { PlayerScaffoldState } from '../scaffold/player_scaffold_state.ts';
import { classifyPlaybackError, isFailedToOpen } from './classify_playback_error.ts';
import { FailureReport } from './failure_report.ts';
import { SecondChance } from './second_chance.ts';

const GRACE_MS = 4000;

/** No decoder can help against these. */
const SERVER_KINDS = new Set<PlaybackFailureKind>(['unreachable', 'refused', 'gone']);

/** Where every failure of a playback ends: in another try, another source or the failure view. */
export class FailureHandling {
  private kind: PlaybackFailureKind = 'unknown';
  private readonly failedCandidateIds = new Set<string>();
  readonly secondChance: SecondChance;
  private readonly report: FailureReport;
  /**
   * Only a position beyond this one counts as a comeback; Infinity rules one out until the next
   * failure.
   */
  private positionAtFailure = 0;
  private loggedStatus: number | undefined;

  constructor(private readonly player: PlayerScaffoldState) {
    this.secondChance = new SecondChance(player);
    this.report = new FailureReport(player, (kind) => this.correctKind(kind));
  }

  get failedCandidates(): ReadonlySet<string> {
    return this.failedCandidateIds;
  }

  /**
   * A grace check left from the former opening would measure the new one against an old position,
   * and might fail its source.
   */
  begin(): void {
    this.loggedStatus = undefined;
    this.secondChance.begin();
    this.player.timers.cancel('grace');
  }

  heardHttpStatus(status: number): void {
    this.loggedStatus = status;
  }

  playbackStarted(): void {
    this.report.close();
  }

  handleEngineFailure({ code, reason }: MediaFailure): void {
    if (code === 'BROKEN_OFF') {
      this.handleBreakOff();
      return;
    }
    const isLost = code === 'ENGINE_FAILED';
    // Whoever decodes: a new engine may do better.
    if (isLost && this.player.decoding.fallBackToSoftwareDecoding(reason)) return;
    // The code tells this kind, whatever the log says besides.
    this.handlePlaybackError(reason, code === 'NO_MEDIA' ? 'unsupportedFormat' : undefined);
  }

  /** What gets to its place by itself is not opened again and again. */
  handleHindrance(goesOn: boolean): void {
    const { player } = this;
    const isOver = player.view.failure !== undefined || player.engine.state.completed;
    if (player.request.isLive || isOver) return;
    if (this.secondChance.take() || goesOn) return;
    // It would play on at another place.
    player.stopEngine();
    this.breakOff();
  }

  handlePlaybackError(error: string, knownKind?: PlaybackFailureKind): void {
    const { player } = this;
    player.opening.end();
    const { request } = player;
    const printed = error.replaceAll(request.url.toString(), (address) => privateName(address));
    console.log(`[Orvy][playerScaffold] _handlePlaybackError: ${printed}`);
    const status = this.loggedStatus ?? this.report.statusOf(request);
    this.kind = knownKind ?? classifyPlaybackError(withStatus(error, status));
    if (status === undefined && isFailedToOpen(error)) this.report.startHttpProbe(request);

    const mayBeDecoder = !SERVER_KINDS.has(this.kind) && !player.decoding.usesSoftware;
    if (mayBeDecoder && player.decoding.fallBackToSoftwareDecoding(`playback error: ${error}`)) {
      return;
    }
    // A film that its server refused fails at once; a channel, or an error whose kind is unknown,
    // gets the grace period first.
    if (request.isLive || this.kind === 'unknown') this.deferErrorCheck(error);
    else this.failCandidate();
  }

  /** Another source goes on; without one the viewer decides. */
  failCandidate(kind = this.kind): void {
    this.kind = kind;
    const { candidateId } = this.player.request;
    // Noted before the switch, so failedCandidates already holds it while the next source is
    // chosen.
    if (candidateId !== undefined) this.failedCandidateIds.add(candidateId);
    if (!this.player.sources.switchToNextCandidate()) this.showFailure();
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
    // Given back while the failure is shown; dismissErrorCardOnResume has to ask for it again.
    player.claim.giveBack('idle');
    player.sources.startSwitchCountdown();
  }

  /** Another device plays, so this one stops. */
  refuse(): void {
    // Goes straight to the view and not through failCandidate: no other source may start in place
    // of this one, and this one is not marked as failed.
    this.kind = 'refused';
    this.player.stopEngine();
    this.showFailure();
  }

  async retryAfterFailure(): Promise<void> {
    const { player } = this;
    this.resetErrorState();
    this.clearFailure();
    player.show({ isOpening: true });
    const { request, inputs } = player;
    // The source of a channel may have moved since.
    const present =
      request.isLive && (await inputs.presentLiveChannel?.(request).catch(() => undefined));
    // While the channel was looked up the viewer may have left or chosen another title, which this
    // try must not replace. A lookup that fails keeps the request as it was.
    if (!player.isMounted || player.request !== request) return;
    if (present) player.show({ request: present });
    await player.openPlayback();
  }

  clearFailure(): void {
    this.player.sources.stopSwitchCountdown();
    this.player.show({ failure: undefined });
  }

  /** For a new title, or a new try of the viewer. */
  resetErrorState(): void {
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
    // Set before the wait, so that positions told meanwhile don't ask for the claim again. If it
    // is denied, the view stays.
    this.positionAtFailure = Infinity;
    if (!(await player.claim.ask())) return;
    this.clearFailure();
    player.progress.updateReallyPlaying();
  }

  /** Many errors of channels pass by themselves. */
  private deferErrorCheck(error: string): void {
    const { player } = this;
    // A row of errors shares the first check; starting anew each time could put it off for ever.
    if (player.timers.has('grace')) return;
    const before = player.engine.state.position;
    player.timers.start('grace', GRACE_MS, () => {
      if (player.view.failure) return;
      const { position, playing } = player.engine.state;
      // Standing at 12000 both times fails, and so does a stream that moved but no longer plays.
      // One that went on to 15800 and still plays has got over the error.
      if (position === before || !playing) {
        this.failCandidate();
        return;
      }
      console.log(
        `[Orvy][playerScaffold] transient playback error ignored (playback still progressing): ${error}`,
      );
    });
  }

  private handleBreakOff(): void {
    const { player } = this;
    if (player.view.failure) return;
    if (player.request.isLive) player.liveRestarts.onLiveStreamEnded();
    else if (!this.secondChance.take()) this.breakOff();
  }

  /** No decoder is at fault. */
  private breakOff(): void {
    this.player.opening.end();
    this.failCandidate('interrupted');
  }

  /**
   * May come before or after the view is shown: before, failCandidate picks up the new kind by
   * default; after, the view has to be told.
   */
  private correctKind(kind: PlaybackFailureKind): void {
    this.kind = kind;
    if (this.player.view.failure) this.player.show({ failure: kind });
  }
}

/**
 * The classifier takes a single text, so "failed" with status 403 becomes "failed (HTTP error
 * 403)".
 */
function withStatus(error: string, status: number | undefined): string {
  return status === undefined ? error : `${error} (HTTP error ${status})`;
}
