import type { PlayerScaffoldState } from '../scaffold/player_scaffold_state.ts';
import { ControlsVisibility, type PlayerControlsRevealReason } from './controls_visibility.ts';

const HIDE_AFTER_MS = 3000;
const HIDE_AFTER_ON_TV_MS = 5000;

/** Shows the controls when somebody may want them, and lets them go again. */
export class PlayerControls {
  private readonly visibility: ControlsVisibility;
  /** Hidden, whatever the visibility says, until the next reason to show them. */
  private isSuppressed = false;
  private areCovered = false;

  constructor(private readonly player: PlayerScaffoldState) {
    this.visibility = new ControlsVisibility(() => player.now);
  }

  /** Something over the picture has the viewer's attention, and the keys with it. */
  get arePinned(): boolean {
    return this.visibility.isPinned;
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

  pinControls(): void {
    this.visibility.pin();
    this.update();
  }

  unpinControls(): void {
    this.visibility.unpin();
    this.update();
  }

  /** For a menu or sheet that belongs to them. */
  async keepControlsWhile<T>(open: Promise<T>): Promise<T> {
    this.pinControls();
    try {
      return await open;
    } finally {
      // What came meanwhile may need them still.
      const { failure, upNext } = this.player.view;
      if (!failure && !upNext) this.unpinControls();
    }
  }

  /** For a list that has their place. */
  async hideControlsWhile<T>(open: Promise<T>): Promise<T> {
    this.areCovered = true;
    this.update();
    try {
      return await open;
    } finally {
      this.areCovered = false;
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
    const { visibility, isSuppressed, areCovered } = this;
    const areControlsShown = visibility.state !== 'hidden' && !isSuppressed && !areCovered;
    this.player.show({ areControlsShown });
    this.scheduleControlsAutoHide();
  }
}
