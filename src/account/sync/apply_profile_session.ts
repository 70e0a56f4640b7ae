/*
 * Writes a loaded profile session into this device's stores in a fixed order: settings, favorites,
 * progress, live groups. The caller's isWanted is asked before each part, so the work can end
 * between two parts. Settings and live groups look into the sync queue first, so that a value
 * still waiting to be sent isn't replaced by the backend's older one. Favorites and progress go to
 * their repositories together with the time the session was loaded.
 */
import { syncQueueStoreProvider } from '../../core/outbox/sync_queue_store.ts';
import type { UserScope } from '../../core/session/user_scope.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import {
  localSettingsStoreProvider,
  type SettingChanges,
} from '../../core/settings/local_settings_store.ts';
import { liveGroupPreferencesRepositoryProvider } from '../../live/groups/live_group_preferences_repository.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { favoritesRepositoryProvider } from '../../watch_state/favorites_repository.ts';
import { playbackProgressRepositoryProvider } from '../../watch_state/playback_progress_repository.ts';
import { profileSettingsCopyProvider } from '../profiles/profile_settings_copy.ts';
import type { ProfileSession } from '../profiles/read_profile_session.ts';
import { RemoteProfileSettings } from '../profiles/remote_profile_settings.ts';
import { recordKey } from './handlers/settle_changes.ts';
import { pendingSettings } from './pending_settings.ts';

interface Application {
  readonly session: ProfileSession;
  /** Whose data they are, whoever is in use by then. */
  readonly scope: UserScope;
  /**
   * Asked again before each step, so it has to give the present answer and not one fixed at the
   * start.
   */
  readonly isWanted: () => boolean;
}

/** Stores what the backend sent with a profile, save what this device still has to tell it. */
export async function applyProfileSession(
  providers: Reader,
  { session, scope, isWanted }: Application,
): Promise<void> {
  const { favorites, progress, loadedAt } = session;
  // These are functions and not promises, so that no step begins before the loop reaches it.
  // Favorites or progress missing from the session make their step do nothing.
  const steps = [
    () => applySettings(providers, scope, session),
    async () =>
      favorites &&
      providers.read(favoritesRepositoryProvider).mergeRemoteFavorites(scope, favorites, loadedAt),
    async () =>
      progress &&
      providers
        .read(playbackProgressRepositoryProvider)
        .mergeRemoteProgress(scope, progress, loadedAt),
    () => applyLiveGroups(providers, scope, session),
  ];
  for (const step of steps) {
    // A step that has begun runs to its end. One that throws keeps the later ones from running,
    // and the error reaches the caller.
    if (!isWanted()) return;
    await step();
  }
}

async function applySettings(
  providers: Reader,
  scope: UserScope,
  { remoteSettings }: ProfileSession,
): Promise<void> {
  // Undefined leaves the settings alone, while null goes on as an empty copy that is still saved
  // and compared.
  if (remoteSettings === undefined) return;
  const copy: SettingChanges = remoteSettings ?? {};
  const pending = await pendingSettings(providers.read(syncQueueStoreProvider), scope);
  const settings = await providers
    .read(localSettingsStoreProvider)
    .saveKeepingPendingFields(scope, copy, pending.keys());
  // Done even when the save returns nothing, so whoever shows the settings reads them again.
  providers.invalidate(appSettingsProvider);
  if (!settings) return;
  // What a guest has set, and what was changed right before a kill.
  const untold = RemoteProfileSettings.differences(copy, settings);
  providers.read(profileSettingsCopyProvider).noteChange(scope.profileId, untold);
}

async function applyLiveGroups(
  providers: Reader,
  scope: UserScope,
  { liveGroupVisibility, liveGroupOrder }: ProfileSession,
): Promise<void> {
  const pendingKeys = await providers.read(syncQueueStoreProvider).pendingKeys(scope);
  const groups = providers.read(liveGroupPreferencesRepositoryProvider);
  for (const [sourceId, visibility] of liveGroupVisibility) {
    // Skips the source as a whole, its order as well as its visibility. The key must be built just
    // as the queue builds it, or a waiting change would go unnoticed.
    if (pendingKeys.has(recordKey('liveGroup', { source_id: sourceId }))) continue;
    const order = liveGroupOrder.get(sourceId);
    // With queueSync off, what the backend sent isn't queued to go back to it. The order is
    // undefined for a source that has none in the session.
    await groups.save(sourceId, visibility, { order, scope, queueSync: false });
  }
}
