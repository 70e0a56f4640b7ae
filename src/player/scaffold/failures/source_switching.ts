import type { PlaybackRequest } from '../../../catalog/playback/playback_request.ts';
import type { StreamFailureKind } from '../../../catalog/playback/stream_failure.ts';
import { reportFailureUnawaited } from '../../../core/reporting/report_failure_unawaited.ts';
import type { PlayerScaffoldState } from '../player_scaffold_state.ts';

const COUNTDOWN_SECONDS = 5;

/** The same title from another stream: by itself after a failure, or as the viewer chooses. */
export class SourceSwitching {
  private isSwitching = false;
  private list: AbortController | undefined;

  constructor(private readonly player: PlayerScaffoldState) {}

  get mayAskForNext(): boolean {
    const { inputs, view } = this.player;
    return inputs.onNextCandidate !== undefined && view.mayChangeSource && !this.isSwitching;
  }

  /** Another source goes on; without one the viewer decides. */
  switchToNextCandidate(kind: StreamFailureKind): void {
    const { inputs, request, place, failures } = this.player;
    this.isSwitching = true;
    const asked = inputs.onNextCandidate?.(request, place, failures.failedCandidates, kind);
    reportFailureUnawaited(this.take(asked), 'player_next_candidate');
  }

  /** The viewer chooses another source; without a choice all stays as it is. */
  tryAnotherSource(): void {
    reportFailureUnawaited(this.askViewer(), 'player_another_source');
  }

  changeSourceFromFailure(): void {
    this.stopSwitchCountdown();
    this.tryAnotherSource();
  }

  /** Who only waits is offered another source. */
  startSwitchCountdown(): void {
    const { inputs, view } = this.player;
    if (inputs.onTryAnotherSource && view.mayChangeSource) this.countDown(COUNTDOWN_SECONDS);
  }

  /** What it offers belongs to what played when it was opened. */
  closeList(): void {
    this.list?.abort();
  }

  stopSwitchCountdown(): void {
    this.player.timers.cancel('countdown');
    this.player.show({ countdownSeconds: undefined });
  }

  private async askViewer(): Promise<void> {
    const { player } = this;
    const { onTryAnotherSource } = player.inputs;
    if (!onTryAnotherSource || !player.view.mayChangeSource || this.list) return;
    const list = new AbortController();
    this.list = list;
    const place = player.isSeen ? 0 : player.place;
    const asked = onTryAnotherSource(player.request, place, list.signal);
    const chosen = await player.controls.keepControlsWhile(asked).finally(() => {
      this.list = undefined;
    });
    if (list.signal.aborted || !chosen || !player.isMounted) return;
    player.failures.resetErrorState();
    this.keepPlace();
    await player.playInstead(chosen);
  }

  private countDown(seconds: number): void {
    this.player.show({ countdownSeconds: seconds });
    this.player.timers.start('countdown', 1000, () => {
      // Another episode is being looked for, or chosen in a list.
      if (this.player.episodes.isNavigating) this.countDown(seconds);
      else if (seconds > 1) this.countDown(seconds - 1);
      else this.changeSourceFromFailure();
    });
  }

  private async take(asked: Promise<PlaybackRequest | undefined> | undefined): Promise<void> {
    const { player } = this;
    const { opening } = player.engine;
    let next: PlaybackRequest | undefined;
    try {
      next = await asked;
    } finally {
      this.isSwitching = false;
      // The viewer may have chosen something else meanwhile.
      if (player.isCurrent(opening)) {
        if (next) {
          this.keepPlace();
          // The same one from where it lies now is nothing to come back from.
          const isSame = next.candidateId === player.request.candidateId;
          if (!isSame) player.failures.leaveStream();
          const { chosenTracks } = player.view;
          await player.playInstead(next, isSame ? { chosenTracks } : {}, { staysPaused: true });
        } else await player.failures.endSwitching();
      }
    }
  }

  /** The next source may never play, and the last place is only told now and then. */
  private keepPlace(): void {
    const { isSeen, progress } = this.player;
    // The end was told at once.
    if (!isSeen) progress.reportProgress();
  }
}
