import { isWithin } from '../../core/environment/clock.ts';
import type { PlayerScaffoldState } from './player_scaffold_state.ts';

const HIDE_AFTER_MS = 3000;
const HIDE_AFTER_ON_TV_MS = 5000;
/** The pointer that showed the controls often taps at once. */
const HOLD_MS = 400;

/** Shows the controls when somebody may want them, and lets them go again. */
export class PlayerControls {
  private areWanted = false;
  /** Hidden, whatever needs them, until the next reason to show them. */
  private areSuppressed = false;
  private werePinned = false;
  private heldSince = -Infinity;
  private openLists = 0;
  private coveringLists = 0;

  constructor(private readonly player: PlayerScaffoldState) {}

  get isListOpen(): boolean {
    return this.openLists + this.coveringLists > 0;
  }

  /** Something over the picture needs them, and has the viewer's attention. */
  get arePinned(): boolean {
    const { engine, isTv, request, view } = this.player;
    // There the film stays on its last picture; on a TV something else follows.
    const isOver = engine.state.completed && !request.isLive && !isTv;
    const hasCard = view.failure !== undefined || view.upNext !== undefined;
    return this.openLists > 0 || hasCard || isOver;
  }

  /** Too new for a tap to hide them. */
  get areHeld(): boolean {
    return isWithin(HOLD_MS, this.heldSince, this.player.now);
  }

  revealControls(): void {
    this.areSuppressed = false;
    this.areWanted = true;
    this.heldSince = this.player.now;
    this.update();
  }

  /** To listen to them takes longer than to look at them. */
  revealControlsUntilPress(): void {
    this.revealControls();
    this.player.timers.cancel('hide controls');
  }

  hideControls(): void {
    this.areWanted = false;
    this.update();
  }

  /** The app is not in front. */
  suppressControls(): void {
    this.areSuppressed = true;
    this.update();
  }

  /** To be called when something may have begun or ended that needs them. */
  followNeeds(): void {
    if (this.arePinned !== this.werePinned) this.update();
  }

  /** For a menu or sheet that belongs to them. */
  async keepControlsWhile<T>(open: Promise<T>): Promise<T> {
    this.openLists++;
    this.update();
    try {
      return await open;
    } finally {
      this.openLists--;
      this.update();
    }
  }

  /** For a list that has their place. */
  async hideControlsWhile<T>(open: Promise<T>): Promise<T> {
    this.coveringLists++;
    this.update();
    try {
      return await open;
    } finally {
      this.coveringLists--;
      this.update();
    }
  }

  toggleControlsByTap(): void {
    if (!this.player.view.areControlsShown) {
      this.revealControls();
      // The next tap hides them, however quick it is.
      this.heldSince = -Infinity;
    } else if (!this.areHeld) {
      this.hideControls();
    }
  }

  /** Begins the wait anew. */
  scheduleControlsAutoHide(): void {
    if (!this.areWanted) return;
    const { timers, isTv } = this.player;
    const delayMs = isTv ? HIDE_AFTER_ON_TV_MS : HIDE_AFTER_MS;
    timers.start('hide controls', delayMs, () => this.hideControls());
  }

  private update(): void {
    const { arePinned, player } = this;
    // They stay for a while when nothing needs them any more.
    if (this.werePinned && !arePinned) {
      this.areWanted = true;
      this.heldSince = player.now;
    }
    this.werePinned = arePinned;
    const isHidden = this.areSuppressed || this.coveringLists > 0;
    player.show({ areControlsShown: (this.areWanted || arePinned) && !isHidden });
    this.scheduleControlsAutoHide();
  }
}
