import type { MediaLogLine } from '../../../platform/host/media.ts';
import { isPastProgramme } from '../../engine/engine_options.ts';
import type { PlayerScaffoldState } from '../player_scaffold_state.ts';

const PATIENCE_MS = 10_000;
/** The engine waits longer for it, and then mostly goes on by itself; of several parts, the next may be silent, too. */
const PAST_PROGRAMME_PATIENCE_MS = 30_000;
/** Where its panel begins quickly, a new opening brings it back sooner. */
const BRIEF_PATIENCE_MS = 4000;
/** A new opening takes some times as long, since it has to find the place. */
const QUICK_BEGINNING_MS = 2500;
/**
 * It has played up to here, and can be opened here. To begin these formats took several connections in a row; for
 * others, a panel may refuse a new one as long as it counts the silent one.
 */
const CAN_GO_ON = /^no,yes,no,(mpegts|hls)$/;
/**
 * Nothing came for some seconds; for the parts of a film no error is named. Only the log knows it: the engine's
 * properties keep their last speed, and on a slow line nothing may be loaded for long.
 */
const TIME_OUT = /Will reconnect at \d+ in \d+ second\(s\)(, error=.*timed out)?\.$/;

/** Notices a film that has played and now waits for a server from which nothing more comes, though it stays connected. */
export class SilenceWatch {
  private hasTimedOut = false;
  /** The engine knows that it has lost the connection. */
  private isReconnecting = false;
  private isLate = false;

  constructor(private readonly player: PlayerScaffoldState) {}

  /** One that hasn't played may only begin slowly. */
  private get isHeard(): boolean {
    return this.hasTimedOut && this.player.failures.hasPlayed;
  }

  /** For another opening, and whenever more of the film is loaded. */
  begin(): void {
    this.hasTimedOut = false;
    this.isReconnecting = false;
    this.arm();
  }

  /** Whoever pauses waits for nothing. */
  arm(): void {
    const { engine, request, timers } = this.player;
    this.isLate = false;
    timers.cancel('silence');
    timers.cancel('brief silence');
    if (request.isLive || !engine.state.buffering || !engine.state.playing) return;
    const isPast = isPastProgramme(request);
    if (isPast) timers.start('brief silence', BRIEF_PATIENCE_MS, () => void this.openSooner());
    const isLeftToEngine = isPast && !engine.state.hasParts;
    const patienceMs = isLeftToEngine ? PAST_PROGRAMME_PATIENCE_MS : PATIENCE_MS;
    timers.start('silence', patienceMs, () => {
      this.isLate = true;
      this.judge();
    });
  }

  heard({ text }: MediaLogLine): void {
    this.isReconnecting ||= text.includes('Will reconnect');
    this.hasTimedOut ||= TIME_OUT.test(text);
    this.judge();
  }

  /** In the middle of a past programme its engine waits as long as for the beginning. */
  private async openSooner(): Promise<void> {
    const { player } = this;
    const { opening } = player.engine;
    const isSlow = player.opening.tookMs > QUICK_BEGINNING_MS;
    const { isOnLastTry } = player.failures;
    if (isSlow || isOnLastTry || this.isReconnecting || player.view.failure) return;
    const names = ['seeking', 'seekable', 'partially-seekable', 'file-format'];
    const answers = await Promise.all(names.map((name) => player.askEngine(name))).catch(() => []);
    const canGoOn = CAN_GO_ON.test(answers.join());
    if (canGoOn && player.isCurrent(opening)) await player.failures.handleSilence();
  }

  private judge(): void {
    const { failures, view } = this.player;
    if (!this.isLate || !this.isHeard || view.failure) return;
    this.isLate = false;
    void failures.handleSilence();
  }
}
