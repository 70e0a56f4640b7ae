import { ControlsVisibility, type PlayerControlsRevealReason } from './controls_visibility.ts';
import type { PlayerScaffoldState } from './player_scaffold_state.ts';

const HIDE_AFTER_MS = 3000;
const HIDE_AFTER_ON_TV_MS = 5000;

/** Shows the controls when somebody may want them, and lets them go again. */
export class PlayerControls {
  private readonly visibility: ControlsVisibility;
  /** Hidden, whatever the visibility says, until the next reason to show them. */
  private isSuppressed = false;
  private openLists = 0;
  private coveringLists = 0;

  constructor(private readonly player: PlayerScaffoldState) {
    this.visibility = new ControlsVisibility(() => player.now);
  }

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
    return this.visibility.isHeld;
  }

  revealControls(reason: PlayerControlsRevealReason): void {
    this.isSuppressed = false;
    this.visibility.reveal(reason);
    this.update();
  }

  hideControls(): void {
    this.visibility.hide();
    this.update();
  }

  /** The app is not in front. */
  suppressControls(): void {
    this.isSuppressed = true;
    this.update();
  }

  /** To be called when something may have begun or ended that needs them. */
  followNeeds(): void {
    if (this.arePinned !== this.visibility.isPinned) this.update();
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
    if (this.isSuppressed) {
      this.revealControls('explicitTap');
      return;
    }
    this.visibility.toggle();
    this.update();
  }

  /** Begins the wait anew. */
  scheduleControlsAutoHide(): void {
    const { timers, isTv } = this.player;
    timers.cancel('hide controls');
    if (!this.visibility.isVisibleUnpinned || this.isSuppressed) return;
    timers.start('hide controls', isTv ? HIDE_AFTER_ON_TV_MS : HIDE_AFTER_MS, () => {
      this.visibility.hide();
      this.update();
    });
  }

  private update(): void {
    const { visibility, isSuppressed, coveringLists } = this;
    if (this.arePinned) visibility.pin();
    else visibility.unpin();
    const areControlsShown = visibility.state !== 'hidden' && !isSuppressed && coveringLists === 0;
    this.player.show({ areControlsShown });
    this.scheduleControlsAutoHide();
  }
}
