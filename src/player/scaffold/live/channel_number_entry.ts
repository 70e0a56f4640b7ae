/*
 * Gathers digits in the view, so what is shown is also what gets tuned to. Each digit starts the
 * wait anew, and the fourth ends it.
 */
import type { PlayerScaffoldState } from '../player_scaffold_state.ts';

const MAX_DIGITS = 4;
const NEXT_DIGIT_MS = 1600;

/** Tunes to a channel by the digits that the viewer types. */
export class ChannelNumberEntry {
  constructor(private readonly player: PlayerScaffoldState) {}

  enterChannelDigit(digit: number): void {
    const { player } = this;
    if (!player.request.isLive) return;
    const channelDigits = `${player.view.channelDigits}${digit}`;
    player.show({ channelDigits });
    if (channelDigits.length < MAX_DIGITS) {
      player.timers.start('digits', NEXT_DIGIT_MS, () => this.commitChannelDigits());
    } else {
      this.commitChannelDigits();
    }
  }

  private commitChannelDigits(): void {
    const { player } = this;
    // Read before the view is cleared, as the digits are kept nowhere else; 0 and then 5 give
    // channel 5.
    const number = Number(player.view.channelDigits);
    player.timers.cancel('digits');
    player.show({ channelDigits: '' });
    if (number > 0) void player.channels.zapToChannelNumber(number);
  }
}
