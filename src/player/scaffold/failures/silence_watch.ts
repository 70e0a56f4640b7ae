import type { MediaLogLine } from '../../../platform/host/media.ts';
import { isPastProgramme } from '../../engine/engine_options.ts';
import type { PlayerScaffoldState } from '../player_scaffold_state.ts';

const PATIENCE_MS = 10_000;
/** The engine waits longer for it, and then mostly goes on by itself; of several parts, the next may be silent, too. */
const PAST_PROGRAMME_PATIENCE_MS = 30_000;
/**
 * Nothing came for some seconds; for the parts of a film no error is named. Only the log knows it: the engine's
 * properties keep their last speed, and on a slow line nothing may be loaded for long.
 */
const TIME_OUT = /Will reconnect at \d+ in \d+ second\(s\)(, error=.*timed out)?\.$/;

/** Notices a film that has played and now waits for a server from which nothing more comes, though it stays connected. */
export class SilenceWatch {
  private hasTimedOut = false;
  private isLate = false;

  constructor(private readonly player: PlayerScaffoldState) {}

  /** One that hasn't played may only begin slowly. */
  private get isHeard(): boolean {
    return this.hasTimedOut && this.player.failures.hasPlayed;
  }

  /** For another opening, and whenever more of the film is loaded. */
  begin(): void {
    this.hasTimedOut = false;
    this.arm();
  }

  /** Whoever pauses waits for nothing. */
  arm(): void {
    const { engine, request, timers } = this.player;
    this.isLate = false;
    timers.cancel('silence');
    if (request.isLive || !engine.state.buffering || !engine.state.playing) return;
    const isLeftToEngine = isPastProgramme(request) && !engine.state.hasParts;
    const patienceMs = isLeftToEngine ? PAST_PROGRAMME_PATIENCE_MS : PATIENCE_MS;
    timers.start('silence', patienceMs, () => {
      this.isLate = true;
      this.judge();
    });
  }

  heard({ text }: MediaLogLine): void {
    this.hasTimedOut ||= TIME_OUT.test(text);
    this.judge();
  }

  private judge(): void {
    const { failures, view } = this.player;
    if (!this.isLate || !this.isHeard || view.failure) return;
    this.isLate = false;
    void failures.handleSilence();
  }
}
