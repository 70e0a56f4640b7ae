/*
 * Speaks the backend's lease protocol: a start gives back a lease id, which heartbeat and stop
 * then put into their path. All requests are authenticated. A refusal because of another device
 * leaves as an error of its own kind that names the device, while other errors pass through
 * unchanged.
 */
import type { ApiClient } from '../../core/backend/api_client.ts';
import { apiClientProvider } from '../../core/backend/api_client_provider.ts';
import { OrvyApiException } from '../../core/backend/orvy_api_exception.ts';
import { PlaybackConflictException } from '../../core/errors/value_validation_errors.ts';
import { optionalText, textMember } from '../../platform/json/json_object.ts';
import { provider } from '../../platform/providers/providers.ts';
import { PlaybackLeaseKind } from '../../sources/progress/active_source_map.ts';

/** The backend's leave to play. */
export interface PlaybackLease {
  readonly leaseId: string;
}

export class PlaybackLeaseApi {
  constructor(private readonly client: ApiClient) {}

  async startMainLease(sourceId?: string, signal?: AbortSignal): Promise<PlaybackLease> {
    // A missing or blank id ends up falsy, and spreading it below adds nothing: `source_id` is
    // then left out of the request. ' s1 ' is sent as 's1'.
    const source = sourceId?.trim();
    const request = {
      playback_kind: PlaybackLeaseKind.textOf('playerMain'),
      ...(source && { source_id: source }),
    };
    try {
      const answer = await this.client.postJson('/v1/playback/lease/start', request, {
        authenticated: true,
        signal,
      });
      // Not kept, but one of another kind tells that this is no lease.
      optionalText(answer, 'source_id');
      optionalText(answer, 'expires_at');
      return { leaseId: textMember(answer, 'lease_id', '') };
    } catch (error) {
      // Gives undefined for whatever isn't a conflict, so the original error goes on to the
      // caller, an aborted request included.
      throw conflictIn(error) ?? error;
    }
  }

  heartbeat(leaseId: string): Promise<void> {
    return this.tell(leaseId, 'heartbeat');
  }

  stopLease(leaseId: string): Promise<void> {
    return this.tell(leaseId, 'stop');
  }

  private tell(leaseId: string, what: 'heartbeat' | 'stop'): Promise<void> {
    // Encoded so that an id can't add path segments: 'a/b' gives /v1/playback/lease/a%2Fb/stop.
    const path = `/v1/playback/lease/${encodeURIComponent(leaseId)}/${what}`;
    return this.client.postNoResult(path, undefined, { authenticated: true });
  }
}

export const playbackLeaseApiProvider = provider(
  (ref) => new PlaybackLeaseApi(ref.watch(apiClientProvider)),
);

function conflictIn(error: unknown): PlaybackConflictException | undefined {
  if (!(error instanceof OrvyApiException) || error.code !== 'PLAYBACK_CONFLICT') return undefined;
  // Details may be missing altogether, and a member that isn't text counts as unknown.
  const { device, profile } = error.details ?? {};
  return new PlaybackConflictException(error.message, {
    device: typeof device === 'string' ? device : undefined,
    profile: typeof profile === 'string' ? profile : undefined,
  });
}
