/*
 * Builds the provider container for the player's bench and writes the progress it starts from.
 * Overrides supply the host, the surface, one fixed viewer and leases that a key in localStorage
 * can refuse. storeProgress writes for that same viewer, through whichever container it is given,
 * so it belongs with the one from providersForPlayer.
 */
import {
  PlaybackLeaseNotifier,
  playbackLeaseProvider,
} from '../../account/leases/playback_lease_notifier.ts';
import { hostProvider } from '../../core/environment/host_provider.ts';
import { appSurfaceProvider } from '../../core/environment/surface_detection.ts';
import { PlaybackConflictException } from '../../core/errors/value_validation_errors.ts';
import { type UserScope, userScopeReaderProvider } from '../../core/session/user_scope.ts';
import { replaceRow } from '../../core/storage/replace_row.ts';
import type { DeviceKind } from '../../platform/host/device.ts';
import type { Host } from '../../platform/host/host.ts';
import {
  notifierProvider,
  override,
  overrideValue,
  ProviderContainer,
  type Reader,
} from '../../platform/providers/providers.ts';
import type { ContentIdentity } from '../../watch_state/content_identity.ts';
import { progressRow } from '../../watch_state/playback_progress_record.ts';
import { watchStateDatabaseProvider } from '../../watch_state/watch_state_database.ts';

/**
 * Shared by the scope override and the progress rows. If the two differed, the rows would belong
 * to somebody other than the viewer who plays.
 */
const VIEWER: UserScope = { accountId: 'workbench', profileId: 'viewer' };

/** Whether the device "Salon" plays already: also to be set while the player is open. */
export const OTHER_DEVICE_KEY = 'workbench another device plays';

/** From here measurements count. */
export function markLaunch(): void {
  // Marks of the same name add up in the performance timeline rather than replace each other, so
  // after several launches a measurement has to pick the right one.
  performance.mark('playback launched');
}

/** The account's leave to play, with another device that can be switched on and off. */
class BenchLeases extends PlaybackLeaseNotifier {
  /**
   * Looks at the key at each call, so the switch works on a running container. While it is set,
   * the call throws before the base class is asked; otherwise the base class decides.
   */
  override async beginMainPlayback(
    playback: Parameters<PlaybackLeaseNotifier['beginMainPlayback']>[0],
  ): Promise<boolean> {
    if (localStorage.getItem(OTHER_DEVICE_KEY)) {
      throw new PlaybackConflictException('Busy', { device: 'Salon', profile: 'Mia' });
    }
    return super.beginMainPlayback(playback);
  }
}

/** The app of a viewer whose positions are kept on this device. */
export function providersForPlayer(host: Host, surface: DeviceKind): ProviderContainer {
  // Host, surface and viewer are fixed values. The leases get a notifier class instead, which
  // keeps the base behaviour except in beginMainPlayback.
  return new ProviderContainer({
    overrides: [
      overrideValue(hostProvider, host),
      overrideValue(appSurfaceProvider, surface),
      overrideValue(userScopeReaderProvider, async () => VIEWER),
      override(playbackLeaseProvider, notifierProvider(BenchLeases)),
    ],
  });
}

export async function storeProgress(
  providers: Reader,
  identity: ContentIdentity,
  positionMs: number,
  completed = false,
): Promise<void> {
  // Provider and media type of the snapshot are copied from the identity so that the two agree.
  // The title is left blank.
  const row = progressRow(VIEWER, {
    identity,
    positionMs,
    completed,
    updatedAt: new Date(),
    syncState: 'synced',
    snapshot: { title: '', provider: identity.provider, mediaType: identity.mediaType },
    generation: 0,
  });
  // Goes through the provider, so the row lands in the database that other readers of this
  // container open.
  const database = await providers.read(watchStateDatabaseProvider).open();
  await database.batch([replaceRow('playback_progress', row)]);
}
