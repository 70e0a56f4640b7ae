/*
 * Passes heartbeats and stops on to the lease API, but checks the id first, so that a blank one
 * sends no request.
 */
import { requireNonEmptyId } from '../../core/errors/require_non_empty_id.ts';
import { provider } from '../../platform/providers/providers.ts';
import { type PlaybackLeaseApi, playbackLeaseApiProvider } from './playback_lease_api.ts';

/** Keeps a lease or gives it back. */
export class PlaybackLeaseClient {
  constructor(private readonly api: PlaybackLeaseApi) {}

  /**
   * Being async, it turns the error of the id check into a rejection; callers need no separate
   * catch.
   */
  async heartbeat(leaseId: string): Promise<void> {
    await this.api.heartbeat(requireNonEmptyId(leaseId, 'lease id'));
  }

  async stop(leaseId: string): Promise<void> {
    await this.api.stopLease(requireNonEmptyId(leaseId, 'lease id'));
  }
}

export const playbackLeaseClientProvider = provider(
  (ref) => new PlaybackLeaseClient(ref.watch(playbackLeaseApiProvider)),
);
