import { reportFailureUnawaited } from '../../core/reporting/report_failure_unawaited.ts';
import type { PlayerScaffoldState } from '../scaffold/player_scaffold_state.ts';

const REWIND_FROM_MS = 1000;

/** A way back that the viewer chose. */
export interface ViewerRewind {
  readonly count: number;
  readonly from: number;
  readonly to: number;
}

/** Pausing and seeking, as the viewer does it. */
export class Transport {
  rewind: ViewerRewind = { count: 0, from: 0, to: 0 };

  constructor(private readonly player: PlayerScaffoldState) {}

  seekRecordingRewind(target: number): void {
    const { engine } = this.player;
    const { position } = engine.state;
    if (target < position - REWIND_FROM_MS) {
      this.rewind = { count: this.rewind.count + 1, from: position, to: target };
    }
    reportFailureUnawaited(engine.seek(target), 'player_seek');
  }

  /** A film that has ended begins anew. */
  togglePlayPause(): void {
    const { engine } = this.player;
    const { completed, playing } = engine.state;
    if (completed) this.seekRecordingRewind(0);
    reportFailureUnawaited(playing ? engine.pause() : engine.play(), 'player_play_pause');
  }
}
