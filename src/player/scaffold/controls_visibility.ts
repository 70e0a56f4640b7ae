/*
 * Holds one state that tells whether the player's controls show and what brought them up. Reveal,
 * hide and toggle move between the states, but a pin overrides them all until it is taken off. A
 * short hold after some reveals keeps a toggle from hiding at once, though a direct hide still
 * works. No timer runs here: time is read when asked, and the controls stay until a call hides
 * them.
 */
import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';
import { isWithin } from '../../core/environment/clock.ts';

/** The pointer that showed the controls often taps at once. */
const HOLD_MS = 400;

export const PlayerControlsVisibilityState = enumeration('PlayerControlsVisibilityState', [
  'hidden',
  'visibleByPointerActivity',
  'visibleByExplicitTap',
  'visibleByWindowRefocus',
  'visiblePinnedByOverlay',
]);
export type PlayerControlsVisibilityState = ValueOf<typeof PlayerControlsVisibilityState>;

export const PlayerControlsRevealReason = enumeration('PlayerControlsRevealReason', [
  'pointerActivity',
  'explicitTap',
  'windowRefocus',
]);
export type PlayerControlsRevealReason = ValueOf<typeof PlayerControlsRevealReason>;

const STATE_BY_REASON = {
  pointerActivity: 'visibleByPointerActivity',
  explicitTap: 'visibleByExplicitTap',
  windowRefocus: 'visibleByWindowRefocus',
} as const;

/** Whether the controls show, and why. */
export class ControlsVisibility {
  state: PlayerControlsVisibilityState = 'hidden';
  private stateBeforePin: PlayerControlsVisibilityState | undefined;
  /**
   * Minus infinity means no hold, since any time is then further away than the limit.
   */
  private heldSince = -Infinity;

  constructor(private readonly now: () => number) {}

  get isPinned(): boolean {
    return this.state === 'visiblePinnedByOverlay';
  }

  get isVisibleUnpinned(): boolean {
    return this.state !== 'hidden' && !this.isPinned;
  }

  /** They have only just come. */
  get isHeld(): boolean {
    return isWithin(HOLD_MS, this.heldSince, this.now());
  }

  reveal(reason: PlayerControlsRevealReason): void {
    if (this.isPinned) return;
    this.state = STATE_BY_REASON[reason];
    // An explicit tap starts no hold, so a second quick tap can hide the controls again.
    this.heldSince = reason === 'explicitTap' ? -Infinity : this.now();
  }

  hide(): void {
    if (this.isPinned) return;
    this.state = 'hidden';
    this.heldSince = -Infinity;
  }

  /** They stay while something lies over the picture that needs them. */
  pin(): void {
    // A second pin must not save the pinned state as the one to return to. Pins aren't counted, so
    // a single unpin ends them.
    if (this.isPinned) return;
    this.stateBeforePin = this.state;
    this.state = 'visiblePinnedByOverlay';
  }

  unpin(): void {
    if (!this.isPinned) return;
    const before = this.stateBeforePin;
    // Controls that were hidden before the pin don't vanish with it: they count as shown by the
    // pointer, and the fresh hold below applies to either outcome.
    this.state = !before || before === 'hidden' ? 'visibleByPointerActivity' : before;
    this.heldSince = this.now();
  }

  /**
   * While pinned this ends in hide, which does nothing, so the pin needs no check here.
   */
  toggle(): void {
    if (this.state === 'hidden') this.reveal('explicitTap');
    else if (!this.isHeld) this.hide();
  }
}
