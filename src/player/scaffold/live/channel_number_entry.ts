import type { NamedTimers } from '../../../core/environment/named_timers.ts';

const MAX_DIGITS = 4;
const NEXT_DIGIT_MS = 1600;

/** Where channels can be tuned to: a player, or what stands in its place. */
interface Tuner {
  readonly request: { readonly isLive: boolean };
  readonly timers: Pick<NamedTimers<'digits'>, 'start' | 'cancel'>;
  readonly channels: { zapToChannelNumber(number: number): Promise<void> };
  show(view: { readonly channelDigits: string }): void;
}

/** Tunes to a channel by the digits that the viewer types. */
export class ChannelNumberEntry {
  private digits = '';

  constructor(private readonly tuner: Tuner) {}

  enterChannelDigit(digit: number): void {
    const { request, timers } = this.tuner;
    if (!request.isLive) return;
    this.change(`${this.digits}${digit}`);
    if (this.digits.length < MAX_DIGITS) {
      timers.start('digits', NEXT_DIGIT_MS, () => this.commitChannelDigits());
    } else {
      this.commitChannelDigits();
    }
  }

  private commitChannelDigits(): void {
    const { channels, timers } = this.tuner;
    const number = Number(this.digits);
    timers.cancel('digits');
    this.change('');
    if (number > 0) void channels.zapToChannelNumber(number);
  }

  private change(channelDigits: string): void {
    this.digits = channelDigits;
    this.tuner.show({ channelDigits });
  }
}
