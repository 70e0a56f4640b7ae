import type { PlayerScaffoldState } from '../scaffold/player_scaffold_state.ts';

/** Less than this may come of every opening, and would lead to a row of them. */
const PLAYED_ON_MS = 5000;

/** A film that broke off is opened anew at its place once, and once more when it has played on since. */
export class SecondChance {
  isUsed = false;
  private playsFrom = 0;

  constructor(private readonly player: PlayerScaffoldState) {}

  use(): void {
    this.isUsed = true;
  }

  /** For a new title, or a new try of the viewer. */
  reset(): void {
    this.isUsed = false;
  }

  /** A new opening hasn't played yet where it goes on. */
  begin(): void {
    this.playsFrom = this.player.place;
  }

  follow(position: number): void {
    const { engine, view } = this.player;
    // Where it was sent it hasn't played yet.
    if (engine.state.buffering || view.seekTarget !== undefined) this.playsFrom = position;
    else if (position - this.playsFrom >= PLAYED_ON_MS) this.isUsed = false;
  }
}
