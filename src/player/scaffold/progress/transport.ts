import { reportFailureUnawaited } from '../../../core/reporting/report_failure_unawaited.ts';
import type { PlayerScaffoldState } from '../player_scaffold_state.ts';

const REWIND_FROM_MS = 1000;
/** The engine lands a little before some places. */
export const NEAR_PLACE_MS = 10_000;
/** By then the engine tells the place that it was sent to, also while it waits for data. */
const SEEK_TOLD_MS = 1000;
const HINT_MS = 800;

/** A way back that the viewer chose. */
export interface ViewerRewind {
  readonly count: number;
  readonly from: number;
  readonly to: number;
}

/** Pausing and seeking, as the viewer does it. */
export class Transport {
  rewind: ViewerRewind = { count: 0, from: 0, to: 0 };
  /** Where the film was to go on, until the viewer goes back from there. */
  leftAt = 0;

  constructor(private readonly player: PlayerScaffoldState) {}

  /** Where the film stands, or where a seek is leading: the next one counts from there. */
  get position(): number {
    return clampSeekTarget(this.toldPosition, this.player.engine.state.duration);
  }

  /** Beyond the end where a shorter cut was to go on. */
  private get toldPosition(): number {
    return this.player.view.seekTarget ?? this.player.engine.state.position;
  }

  begin(): void {
    this.leftAt = this.player.place;
    this.player.timers.cancel('seek');
    this.player.show({ seekTarget: undefined });
  }

  seekRecordingRewind(target: number): void {
    const { timers } = this.player;
    const from = this.toldPosition;
    // A server that can't seek begins at 0:00: a step back there doesn't give up the place of before.
    if (target < from - REWIND_FROM_MS && from > this.leftAt - NEAR_PLACE_MS) {
      this.countRewind(from, target);
    }
    this.player.show({ seekTarget: target });
    timers.start('seek', SEEK_TOLD_MS, () => this.player.show({ seekTarget: undefined }));
    reportFailureUnawaited(this.seek(target), 'player_seek');
  }

  countRewind(from: number, to: number): void {
    this.leftAt = 0;
    this.rewind = { count: this.rewind.count + 1, from, to };
  }

  /** A film that is over plays again from there, if it may. */
  private async seek(target: number): Promise<void> {
    const { player } = this;
    const { isHeld } = player.claim;
    // The engine tells where a seek has led, but its 0 may be that of an opening.
    if ((target === 0 || !isHeld) && !player.isNotice) player.lastPosition = target;
    if (!isHeld) {
      player.show({ isClaiming: true });
      const mayPlay = await player.claim.ask();
      player.show({ isClaiming: false });
      if (!mayPlay) return;
    }
    await player.engine.seek(target);
  }

  /** A channel only shows its controls, and so does a film that is still being opened. */
  skipBy(seconds: number): void {
    const { engine, request, view, controls } = this.player;
    if (!request.isLive && !view.isOpening) {
      const target = this.position + seconds * 1000;
      this.seekRecordingRewind(clampSeekTarget(target, engine.state.duration));
    }
    controls.revealControls();
  }

  /** Quick skips in one direction add up in what is shown. */
  skipWithHint(seconds: number): void {
    const { player } = this;
    const { seekHintSeconds: shown, isSeekHintShown } = player.view;
    const goesOn = isSeekHintShown && Math.sign(shown) === Math.sign(seconds);
    this.skipBy(seconds);
    player.show({ seekHintSeconds: goesOn ? shown + seconds : seconds, isSeekHintShown: true });
    player.timers.start('seek hint', HINT_MS, () => player.show({ isSeekHintShown: false }));
  }

  /** A film that has ended begins anew. */
  togglePlayPause(): void {
    const { engine, freshStart, view } = this.player;
    const { completed, playing } = engine.state;
    if (freshStart.replacesNotice()) return;
    if (completed) this.seekRecordingRewind(0);
    // Between two tries nothing plays, but the next one may.
    const isToPlay = playing || (view.isOpening && !engine.isPaused);
    reportFailureUnawaited(isToPlay ? engine.pause() : engine.play(), 'player_play_pause');
  }
}

/** Within the film, as far as its length is known. */
export function clampSeekTarget(target: number, duration: number): number {
  return Math.max(0, duration > 0 ? Math.min(target, duration) : target);
}
