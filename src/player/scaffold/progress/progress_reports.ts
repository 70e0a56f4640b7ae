import type { PlayerScaffoldState } from '../player_scaffold_state.ts';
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
  emitProgress(): void {
    const { lastPosition: position } = this.player;
    if (position === undefined) return;
    const rewound = this.isRewound(position);
    if (progressSaveDue(this.last, this.player.now, position, rewound)) {
      this.tell(position, false, rewound);
    }
  }

  /** When something ends or is interrupted: whatever is not told yet. */
  reportProgress(completed = false): void {
    const { lastPosition: position, isSeen } = this.player;
    if (position === undefined) return;
    const rewound = this.isRewound(position);
    const isOver = completed || isSeen;
    if (isOver || rewound || this.last?.position !== position) {
      this.tell(position, isOver, rewound);
    }
  }

  reportPause(): void {
    const { duration, engine, inputs, isNotice, request } = this.player;
    const { position } = engine.state;
    if (engine.failure || position <= 0 || isNotice) return;
    inputs.onPaused(request, position, duration);
  }

  updateReallyPlaying(): void {
    const { engine, inputs, openingWatch, view } = this.player;
    const { playing, buffering } = engine.state;
    const isPlaying = openingWatch.hasStarted && playing && !buffering && !view.failure;
    if (isPlaying === this.isReallyPlaying) return;
    this.isReallyPlaying = isPlaying;
    inputs.onPlayingChanged(isPlaying);
  }

  private tell(position: number, completed: boolean, rewound: boolean): void {
    const { duration, inputs, opened, request, transport, now } = this.player;
    this.last = { position, time: now };
    if (rewound) this.toldRewinds = transport.rewind.count;
    const { resumePosition } = opened;
    inputs.onProgress({ ...request, resumePosition }, { position, duration, completed, rewound });
  }

  private isRewound(position: number): boolean {
    const { count, from, to } = this.player.transport.rewind;
    return count > this.toldRewinds && position < from && position <= to + REWIND_REACH_MS;
  }
}
