import { PlaybackPosition } from '../../watch_state/playback_position.ts';
import type { PlayerScaffoldState } from '../scaffold/player_scaffold_state.ts';
import { progressSaveDue } from './progress_save_due.ts';

/** Beyond this the viewer has left the place that was sought. */
const REWIND_REACH_MS = 15_000;

/** Tells the page how far a film or episode was seen, and whether it really plays. */
export class ProgressReports {
  private last: { readonly position: number; readonly time: number } | undefined;
  private toldRewinds = 0;
  private isReallyPlaying = false;

  constructor(private readonly player: PlayerScaffoldState) {}

  /** For another title: its rewinds count from now on. */
  reset(): void {
    this.last = undefined;
    this.toldRewinds = this.player.transport.rewind.count;
  }

  /** While it plays: now and then. */
  emitProgress(position: number): void {
    const rewound = this.isRewound(position);
    if (progressSaveDue(this.last, this.player.now, position, rewound)) {
      this.tell(position, false, rewound);
    }
  }

  /** When something ends or is interrupted: whatever is not told yet. */
  reportProgress(completed = false): void {
    const position = this.player.lastPosition ?? 0;
    const rewound = this.isRewound(position);
    const { completed: hasEnded, duration } = this.player.engine.state;
    // Many films are shorter than they say. One that doesn't say may only have broken off.
    const isOver = completed || (hasEnded && duration > 0);
    if (isOver || this.isAtEnd(position) || rewound || this.last?.position !== position) {
      this.tell(position, isOver, rewound);
    }
  }

  reportPause(): void {
    const { engine, inputs, request } = this.player;
    const { position } = engine.state;
    if (engine.failure || position === 0) return;
    inputs.onPaused(request, position, engine.state.duration || undefined);
  }

  updateReallyPlaying(): void {
    const { engine, inputs, opening, view } = this.player;
    const { playing, buffering } = engine.state;
    const isPlaying = opening.hasStarted && playing && !buffering && !view.failure;
    if (isPlaying === this.isReallyPlaying) return;
    this.isReallyPlaying = isPlaying;
    inputs.onPlayingChanged(isPlaying);
  }

  private tell(position: number, completed: boolean, rewound: boolean): void {
    const { inputs, request, engine, transport, now } = this.player;
    // Before its first picture a film has no position, and a channel never has.
    if (request.isLive || position === 0 || this.isSomethingElse()) return;
    this.last = { position, time: now };
    if (rewound) this.toldRewinds = transport.rewind.count;
    inputs.onProgress(request, {
      position,
      duration: engine.state.duration || undefined,
      completed: completed || this.isAtEnd(position),
      rewound,
    });
  }

  /** Some panels show a notice in place of a film. It ends before the place where the viewer was. */
  private isSomethingElse(): boolean {
    const { engine, request } = this.player;
    const { duration } = engine.state;
    return duration > 0 && duration < (request.resumePosition ?? 0);
  }

  private isAtEnd(position: number): boolean {
    return PlaybackPosition.isInEndWindow(position, this.player.engine.state.duration);
  }

  private isRewound(position: number): boolean {
    const { count, from, to } = this.player.transport.rewind;
    return count > this.toldRewinds && position < from && position <= to + REWIND_REACH_MS;
  }
}
