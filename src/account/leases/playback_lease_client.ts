import { EmptyIdentifierError } from '../../app/errors/value_validation_errors.ts';
import { provider } from '../../platform/providers/providers.ts';
import { type PlaybackLeaseApi, playbackLeaseApiProvider } from './playback_lease_api.ts';

/** Keeps a lease or gives it back. */
export class PlaybackLeaseClient {
  constructor(private readonly api: PlaybackLeaseApi) {}

  async heartbeat(leaseId: string): Promise<void> {
    await this.api.heartbeat(checked(leaseId));
  }

  async stop(leaseId: string): Promise<void> {
    await this.api.stopLease(checked(leaseId));
  }
}

export const playbackLeaseClientProvider = provider(
  (ref) => new PlaybackLeaseClient(ref.watch(playbackLeaseApiProvider)),
);

function checked(leaseId: string): string {
  const id = leaseId.trim();
  if (id === '') throw new EmptyIdentifierError('lease id');
  return id;
}
