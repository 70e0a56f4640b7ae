import type { PlayerScaffoldState } from '../player_scaffold_state.ts';

/** Less than this may come of every opening, and would lead to a row of them. */
const PLAYED_ON_MS = 5000;

/** A film that broke off is opened anew at its place once, and once more when it has played on since. */
export class SecondChance {
  isUsed = false;
  /** Since it was opened or sent somewhere. */
  hasPlayedOn = false;
  private playsFrom = Infinity;

  constructor(private readonly player: PlayerScaffoldState) {}

  use(): void {
    this.isUsed = true;
  }

  /** For a new title, or a new try of the viewer. */
  reset(): void {
    this.isUsed = false;
  }

  begin(): void {
    this.playsFrom = Infinity;
    this.hasPlayedOn = false;
  }

  follow(position: number): void {
    const { engine, freshStart, transport, view } = this.player;
    // Where it was sent it hasn't played yet.
    if (engine.state.buffering || view.seekTarget !== undefined) this.begin();
    this.playsFrom = Math.min(this.playsFrom, position);
    this.hasPlayedOn = position - this.playsFrom >= PLAYED_ON_MS;
    // What plays before its place, or is a notice, may be followed by the same break again and again.
    const isBack = position > transport.leftAt && !freshStart.keepsPlace;
    if (this.hasPlayedOn && isBack) this.isUsed = false;
  }
}
