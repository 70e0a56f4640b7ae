import { reportFailureUnawaited } from '../../core/reporting/report_failure_unawaited.ts';
import type { PlayerScaffoldState } from '../scaffold/player_scaffold_state.ts';

/** Less than this may come of every opening, and would lead to a row of them. */
const PLAYED_ON_MS = 5000;

/** Opens a film that broke off anew at its place: once, and once more when it has played on since. */
export class SecondChance {
  private isUsed = false;
  private playsFrom = 0;

  constructor(private readonly player: PlayerScaffoldState) {}

  /** For a new title, or a new try of the viewer. */
  reset(): void {
    this.isUsed = false;
  }

  /** A new opening hasn't played yet where it goes on. */
  begin(): void {
    this.playsFrom = this.player.place;
  }

  /** False when there is none. */
  take(): boolean {
    const { player } = this;
    if (this.isUsed) return false;
    this.isUsed = true;
    console.log('[Orvy][playerScaffold] opening the film anew at its place');
    const opened = player.openPlayback({ staysPaused: true, keepsTracks: true });
    reportFailureUnawaited(opened, 'player_second_chance');
    return true;
  }

  follow(position: number): void {
    const { engine, view } = this.player;
    // Where it was sent it hasn't played yet.
    if (engine.state.buffering || view.seekTarget !== undefined) this.playsFrom = position;
    else if (position - this.playsFrom >= PLAYED_ON_MS) this.isUsed = false;
  }
}
