import { type SyncQueueStore, syncQueueStoreProvider } from '../../core/outbox/sync_queue_store.ts';
import type { UserScope } from '../../core/session/user_scope.ts';
import {
  type LocalSettingsStore,
  localSettingsStoreProvider,
} from '../../core/settings/local_settings_store.ts';
import { provider } from '../../platform/providers/providers.ts';
import { isServerAwayError } from '../auth/server_errors.ts';
import { pendingSettings } from '../sync/pending_settings.ts';
import type { SyncCycle } from '../sync/sync_cycle.ts';
import { isProfileSetting } from './remote_profile_settings.ts';
import { type RemoteSettingsApi, remoteSettingsApiProvider } from './remote_settings_api.ts';

/**
 * Some of a profile's settings the backend also keeps as one document, and may clear what it isn't told.
 * So it gets them all, and only when everything that other devices changed has just been read.
 */
export class ProfileSettingsCopy {
  /** Profiles whose settings were changed here since. */
  private readonly outdated = new Set<string>();

  constructor(
    private readonly api: RemoteSettingsApi,
    private readonly settings: LocalSettingsStore,
    private readonly queue: SyncQueueStore,
  ) {}

  noteChange(profileId: string, names: readonly string[]): void {
    if (names.some(isProfileSetting)) this.outdated.add(profileId);
  }

  /** What was changed before the last restart only the outbox remembers. */
  async noteWaiting(scope: UserScope): Promise<void> {
    const waiting = await pendingSettings(this.queue, scope);
    this.noteChange(scope.profileId, [...waiting.values()]);
  }

  /** A failure is only logged: the outbox brings each change by itself. */
  async send(cycle: SyncCycle): Promise<void> {
    const { scope } = cycle;
    const { profileId } = scope;
    if (!this.outdated.has(profileId)) return;
    try {
      // What others changed of those was left aside when it was read.
      if ((await pendingSettings(this.queue, scope)).size > 0) return;
      const settings = await this.settings.load();
      // They are those of the profile in use.
      cycle.requireCurrent();
      this.outdated.delete(profileId);
      await this.api.patchProfileSettings(settings, cycle.signal);
    } catch (error) {
      console.warn('[Orvy] Remote settings sync failed (local kept):', error);
      // Any other answer, even one that can't be read, would come again after every sync.
      if (cycle.signal.aborted || isServerAwayError(error)) this.outdated.add(profileId);
    }
  }
}

export const profileSettingsCopyProvider = provider(
  (ref) =>
    new ProfileSettingsCopy(
      ref.watch(remoteSettingsApiProvider),
      ref.watch(localSettingsStoreProvider),
      ref.watch(syncQueueStoreProvider),
    ),
);
