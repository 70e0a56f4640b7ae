/*
 * A live channel is opened again by two routes: the report that its stream ended, and a stall
 * timer that finds the buffer no fuller than when it was armed. Both meet in onLiveStreamEnded,
 * which takes a delay from the budget and restarts at the live edge, or fails the candidate once
 * no delay is left. While the buffer still grows, the stall timer just arms itself again.
 */
import { reportFailureUnawaited } from '../../../core/reporting/report_failure_unawaited.ts';
import type { PlayerScaffoldState } from '../player_scaffold_state.ts';
import { LiveRestartBudget } from './live_restart_budget.ts';

const STALL_LIMIT_MS = 25_000;

/** Opens a channel again that has ended or stands still. */
export class LiveRestarts {
  private readonly budget = new LiveRestartBudget();

  constructor(private readonly player: PlayerScaffoldState) {}

  begin(): void {
    this.player.timers.cancel('restart');
    this.player.timers.cancel('stall');
  }

  /** A channel that gets nothing for long is taken for ended. */
  armStallWatchdog(): void {
    const { engine, openingWatch, request, timers } = this.player;
    timers.cancel('stall');
    if (!request.isLive || !engine.state.buffering || !openingWatch.isMediaKnown) return;
    const { buffered } = engine.state;
    // The level is captured now, because onStall compares against it: 1200 growing to 1300 buys
    // another 25 s, 1200 staying at 1200 restarts.
    timers.start('stall', STALL_LIMIT_MS, () => this.onStall(buffered));
  }

  onLiveStreamEnded(): void {
    const { player } = this;
    if (player.view.failure) return;
    player.tracks.leaveQuality();
    // Restarts in quick succession wait 250, 2000 and 4000 ms; the fourth gets undefined.
    const delay = this.budget.nextDelay(player.now);
    if (delay === undefined) {
      player.failures.failCandidate('interrupted');
      return;
    }
    console.log(`[Orvy][playerScaffold] live stream ended, restarting in ${delay}ms`);
    player.show({ isOpening: true, isReconnecting: true });
    player.timers.start('restart', delay, () =>
      reportFailureUnawaited(
        player.openPlayback({ restartAtLiveEdge: true, staysPaused: true }),
        'live_stream_restart',
      ),
    );
  }

  private onStall(bufferedBefore: number): void {
    const { engine, view } = this.player;
    if (view.failure) return;
    const { buffered } = engine.state;
    if (buffered > bufferedBefore) {
      console.log(
        `[Orvy][playerScaffold] live stream slow but still filling (buffer ${buffered}ms), waiting`,
      );
      this.armStallWatchdog();
    } else {
      console.log('[Orvy][playerScaffold] live stream stalled for 25s, forcing restart');
      this.onLiveStreamEnded();
    }
  }
}
