import type { PlayerScaffoldState } from './player_scaffold_state.ts';

/** Asks the page whether what plays now may play here: another device may be playing. */
export class PlaybackClaim {
  /** Nothing may be opened before the page was asked again. */
  isRefused = false;
  private asked = 0;

  constructor(private readonly player: PlayerScaffoldState) {}

  /** A refusal ends the playback. False also when something else was claimed meanwhile. */
  async ask(): Promise<boolean> {
    const { player } = this;
    const number = ++this.asked;
    const isAllowed = await player.inputs.onRequestChanged(player.request).then(
      () => true,
      () => false,
    );
    if (!player.isMounted || number !== this.asked) return false;
    this.isRefused = !isAllowed;
    if (!isAllowed) player.failures.refuse();
    return isAllowed;
  }
}
