import {
  type PlaybackLeaseNotifier,
  playbackLeaseProvider,
} from '../../account/leases/playback_lease_notifier.ts';
import { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { PlaybackConflictException } from '../../core/errors/value_validation_errors.ts';
import { reportFailureUnawaited } from '../../core/reporting/report_failure_unawaited.ts';
import { AppErrorReporter } from '../../core/reporting/report_handled_error.ts';
import type { Reader } from '../../platform/providers/providers.ts';

/** Moves the account's leave to play along with what a player plays. */
export class PlaybackLeaseHolder {
  private hasLeft = false;
  private lastMove: Promise<void> = Promise.resolve();

  constructor(private readonly providers: Reader) {}

  /** Fails when another device plays, and only then. One after the other, or a lease would be lost. */
  move(request: PlaybackRequest): Promise<void> {
    this.lastMove = this.lastMove.catch(() => undefined).then(() => this.moveNow(request));
    return this.lastMove;
  }

  /** Nothing plays for now, so that other devices may; what was current stays so. */
  rest(): void {
    const rested = this.lastMove
      .catch(() => undefined)
      .then(() =>
        this.hasLeft ? undefined : this.leases.releaseMainPlayback({ pauseOnly: true }),
      );
    this.lastMove = rested;
    reportFailureUnawaited(rested, 'player_rest_lease');
  }

  /** What is granted later is given back. */
  leave(): void {
    this.hasLeft = true;
  }

  private get leases(): PlaybackLeaseNotifier {
    return this.providers.read(playbackLeaseProvider.notifier);
  }

  private async moveNow(request: PlaybackRequest): Promise<void> {
    if (this.hasLeft) return;
    const { leases } = this;
    const { identity, isLive, sourceId } = request;
    try {
      await leases.releaseMainPlayback({ pauseOnly: true });
      await leases.beginMainPlayback({
        kind: identity?.mediaType ?? (isLive ? 'live' : 'vod'),
        sourceId,
        contentKey: PlaybackRequest.sessionKey(request),
        switching: true,
      });
    } catch (error) {
      if (error instanceof PlaybackConflictException) throw error;
      AppErrorReporter.report(error, 'player_move_lease');
    }
    if (this.hasLeft) reportFailureUnawaited(leases.releaseMainPlayback(), 'player_return_lease');
  }
}
