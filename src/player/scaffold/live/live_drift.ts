import { reportFailureUnawaited } from '../../../core/reporting/report_failure_unawaited.ts';
import type { PlayerScaffoldState } from '../player_scaffold_state.ts';
import { LiveBufferingTally } from './live_buffering_tally.ts';
import { LiveRewindDetector } from './live_rewind_detector.ts';

const SKIP_DELAY_MS = 1500;
/** So far at most a channel has come by then that began anew at 0. */
const NEW_CLOCK_MS = 2 * SKIP_DELAY_MS;
const MAX_LEAD_MS = 15_000;
const KEPT_LEAD_MS = 12_000;
const LANDING_MS = 600;
/** While a channel plays, its position is told ten times a second. */
const SLEPT_MS = 15_000;
/** The timer must not ring a moment too early. */
const SLACK_MS = 100;

/** Knows how far a channel lags behind, and skips what its server sends twice. */
export class LiveDrift {
  private tally = new LiveBufferingTally();
  /** Of the viewer, who wants to see what came meanwhile. */
  private pauses = new LiveBufferingTally();
  private readonly rewinds = new LiveRewindDetector();
  /** None while it stands still. */
  private playedAt: number | undefined;

  constructor(private readonly player: PlayerScaffoldState) {}

  begin(): void {
    const { player } = this;
    player.timers.cancel('behind live');
    player.timers.cancel('burst');
    player.show({ isBehindLive: false });
    this.tally = new LiveBufferingTally();
    this.pauses = new LiveBufferingTally();
    this.rewinds.reset(player.now);
    this.playedAt = undefined;
  }

  observe(position: number): void {
    const { player } = this;
    if (this.catchUpAfterSleep()) return;
    // Where each part comes once, a jump back is a new clock.
    if (player.engine.state.hasParts) return;
    const jump = this.rewinds.observe(position, player.now);
    if (jump === undefined) return;
    console.log(
      `[Orvy][playerScaffold] live position rewound ${jump}ms (server reconnect burst) — arming skip`,
    );
    player.timers.start('burst', SKIP_DELAY_MS, () => this.skipReconnectBurst(jump));
  }

  /** A channel that waits for data still counts as playing for the engine. */
  updateStall(): void {
    const { player, tally, pauses } = this;
    const { playing, buffering } = player.engine.state;
    // Every opening begins with a wait.
    if (!player.request.isLive || player.view.isOpening || this.catchUpAfterSleep()) return;
    player.timers.cancel('behind live');
    if (!playing) pauses.stallStarted(player.now);
    if (playing && !buffering) {
      tally.stallEnded(player.now);
      pauses.stallEnded(player.now);
    } else {
      tally.stallStarted(player.now);
      player.timers.start('behind live', tally.untilBehind(player.now) + SLACK_MS, () =>
        this.updateBehindLive(),
      );
    }
    this.updateBehindLive();
  }

  catchUpToLiveEdge(): void {
    const { player } = this;
    if (!player.request.isLive) return;
    console.log('[Orvy][playerScaffold] catching up to the live edge');
    reportFailureUnawaited(player.openPlayback({ restartAtLiveEdge: true }), 'live_catch_up');
  }

  /** Else a device that has slept would first show what it had loaded, and stay behind by as much. */
  private catchUpAfterSleep(): boolean {
    const { engine, now } = this.player;
    const hasSlept = now - (this.playedAt ?? now) >= SLEPT_MS;
    this.playedAt = engine.state.playing && !engine.state.buffering ? now : undefined;
    if (hasSlept) this.catchUpToLiveEdge();
    return hasSlept;
  }

  private updateBehindLive(): void {
    this.player.show({ isBehindLive: this.tally.isBehind(this.player.now) });
  }

  private skipReconnectBurst(jump: number): void {
    const { engine, now } = this.player;
    const { position, buffered } = engine.state;
    const lead = buffered - position;
    const paused = this.pauses.total(now);
    // With a new clock a channel begins at 0 again, and may have sent nothing twice.
    const needed = position < NEW_CLOCK_MS ? jump + paused : jump;
    // What came first lies in the cache, too: a place in it would lead there, and then back once more.
    if (lead > Math.max(MAX_LEAD_MS, needed)) {
      this.skip(position, Math.max(lead - KEPT_LEAD_MS - paused, jump), jump);
    } else this.countDrift(jump);
  }

  private skip(from: number, distance: number, jump: number): void {
    const { engine, timers } = this.player;
    const left = engine.state.buffered - from - distance;
    console.log(
      `[Orvy][playerScaffold] skipping reconnect burst: +${distance}ms, keeping ${left / 1000}s of lead`,
    );
    engine.seek(from + distance).catch((error: unknown) => {
      console.log(`[Orvy][playerScaffold] burst skip seek failed: ${String(error)}`);
    });
    timers.start('burst', LANDING_MS, () => {
      const { position } = engine.state;
      if (position >= from + distance / 2) {
        console.log('[Orvy][playerScaffold] burst skip landed');
        return;
      }
      console.log(
        `[Orvy][playerScaffold] burst skip did not take (position still ${position}ms) — counting drift instead`,
      );
      this.countDrift(jump);
    });
  }

  private countDrift(jump: number): void {
    this.tally.addDrift(jump);
    this.updateBehindLive();
  }
}
