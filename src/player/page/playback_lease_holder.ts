import { playbackLeaseProvider } from '../../account/leases/playback_lease_notifier.ts';
import { releaseLease } from '../../account/leases/release_lease.ts';
import { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { PlaybackConflictException } from '../../core/errors/value_validation_errors.ts';
import { AppErrorReporter } from '../../core/reporting/report_handled_error.ts';
import { createWorkQueue } from '../../core/storage/work_queue.ts';
import type { Reader } from '../../platform/providers/providers.ts';

/** Moves the account's leave to play along with what a player plays. */
export class PlaybackLeaseHolder {
  private hasLeft = false;
  /** Of two steps at once, one would lose its lease. */
  private readonly runInTurn = createWorkQueue();

  constructor(private readonly providers: Reader) {}

  /** Fails when another device plays, and only then. */
  move(request: PlaybackRequest): Promise<void> {
    return this.runInTurn(() => this.moveNow(request));
  }

  /** Nothing plays for now, so that other devices may; what was current stays so. */
  rest(): void {
    void this.runInTurn(() => this.restNow());
  }

  /** What is granted later is given back. */
  leave(): void {
    this.hasLeft = true;
  }

  /** Once the player is left, the lease may be that of what plays next. */
  private async restNow(): Promise<void> {
    if (!this.hasLeft) await releaseLease(this.providers, { pauseOnly: true });
  }

  private async moveNow(request: PlaybackRequest): Promise<void> {
    await this.restNow();
    if (this.hasLeft) return;
    const isClaimed = await this.claim(request);
    if (isClaimed && this.hasLeft) await releaseLease(this.providers);
  }

  private async claim(request: PlaybackRequest): Promise<boolean> {
    const { identity, isLive, sourceId } = request;
    try {
      return await this.providers.read(playbackLeaseProvider.notifier).beginMainPlayback({
        kind: identity?.mediaType ?? (isLive ? 'live' : 'vod'),
        sourceId,
        contentKey: PlaybackRequest.sessionKey(request),
        switching: true,
      });
    } catch (error) {
      if (error instanceof PlaybackConflictException) throw error;
      AppErrorReporter.report(error, 'player_move_lease');
      return false;
    }
  }
}
