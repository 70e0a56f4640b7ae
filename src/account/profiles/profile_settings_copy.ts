import { limitWait } from '../../core/environment/limit_wait.ts';
import { type StartTimer, timerProvider } from '../../core/environment/timer.ts';
import { syncTriggerProvider } from '../../core/outbox/queue_sync_op.ts';
import { type SyncQueueStore, syncQueueStoreProvider } from '../../core/outbox/sync_queue_store.ts';
import type { UserScope } from '../../core/session/user_scope.ts';
import type { AppSettings } from '../../core/settings/app_settings.ts';
import {
  type LocalSettingsStore,
  localSettingsStoreProvider,
} from '../../core/settings/local_settings_store.ts';
import { provider } from '../../platform/providers/providers.ts';
import { isServerAwayError } from '../auth/server_errors.ts';
import { pendingSettings } from '../sync/pending_settings.ts';
import type { SyncCycle } from '../sync/sync_cycle.ts';
import { type ConfirmedProfile, confirmedProfileProvider } from './confirmed_profile.ts';
import { isProfileSetting } from './remote_profile_settings.ts';
import { type RemoteSettingsApi, remoteSettingsApiProvider } from './remote_settings_api.ts';

/** Then what is on its way is broken off: people wait for their profile. */
const PATIENCE_MS = 5_000;

interface Options {
  readonly api: RemoteSettingsApi;
  readonly confirmed: ConfirmedProfile;
  readonly settings: LocalSettingsStore;
  readonly queue: SyncQueueStore;
  readonly startTimer: StartTimer;
  readonly requestSync: () => void;
}

/**
 * Some of a profile's settings the backend also keeps as one document, and may clear what it isn't told.
 * So it gets them all, and only when everything that other devices changed has just been read.
 */
export class ProfileSettingsCopy {
  /** Profiles whose settings were changed here since. After a restart the copy itself tells. */
  private readonly outdated = new Set<string>();
  private sending?: { readonly inTime: Promise<unknown>; readonly life: AbortController };

  constructor(private readonly options: Options) {}

  /** Meanwhile no setting may be sent by itself: an older state of it could arrive later. */
  get isOnItsWay(): boolean {
    return this.sending !== undefined;
  }

  noteChange(profileId: string, names: readonly string[]): void {
    if (names.some(isProfileSetting)) this.outdated.add(profileId);
  }

  /** What was changed before the last restart only the outbox remembers. */
  async noteWaiting(scope: UserScope): Promise<void> {
    const waiting = await pendingSettings(this.options.queue, scope);
    this.noteChange(scope.profileId, [...waiting.values()]);
  }

  /** Ends when the settings are on their way: nobody waits for the answer. */
  async send(cycle: SyncCycle): Promise<void> {
    const { queue, settings, startTimer } = this.options;
    const { profileId } = cycle.scope;
    if (this.isOnItsWay || !this.outdated.has(profileId)) return;
    // What others changed of those was left aside when it was read.
    if ((await pendingSettings(queue, cycle.scope)).size > 0) return;
    const present = await settings.load();
    // They are those of the profile in use.
    cycle.requireCurrent();
    this.outdated.delete(profileId);
    const life = new AbortController();
    const end = this.tell(present, cycle, life.signal);
    this.sending = { inTime: limitWait(startTimer, PATIENCE_MS, end).catch(() => undefined), life };
  }

  /** To be awaited before another profile comes into use: the backend would take the settings for that one's. */
  async endSending(): Promise<void> {
    await this.sending?.inTime;
    this.breakOff();
  }

  breakOff(): void {
    this.sending?.life.abort();
    this.sending = undefined;
  }

  /** A failure is only logged: the outbox brings each change by itself. */
  private async tell(present: AppSettings, cycle: SyncCycle, signal: AbortSignal): Promise<void> {
    const { api, confirmed, queue, settings, requestSync } = this.options;
    const { scope } = cycle;
    let isTold = false;
    try {
      const patch = (life: AbortSignal) => api.patchProfileSettings(present, life);
      await confirmed.send(scope.profileId, patch, signal);
      isTold = true;
    } catch (error) {
      console.warn('[Orvy] Remote settings sync failed (local kept):', error);
      const isAway = signal.aborted || !cycle.isCurrent || isServerAwayError(error);
      // Any other answer, even one that can't be read, would come again after every sync.
      if (isAway) this.outdated.add(scope.profileId);
    }
    if (signal.aborted) return;
    this.sending = undefined;
    // Else the next start tells it once more, and undoes nothing.
    if (isTold) await settings.noteCopied(scope, present);
    // What was changed meanwhile has waited.
    if ((await pendingSettings(queue, scope)).size > 0) requestSync();
  }
}

export const profileSettingsCopyProvider = provider((ref) => {
  const copy = new ProfileSettingsCopy({
    api: ref.watch(remoteSettingsApiProvider),
    confirmed: ref.watch(confirmedProfileProvider),
    settings: ref.watch(localSettingsStoreProvider),
    queue: ref.watch(syncQueueStoreProvider),
    startTimer: ref.watch(timerProvider),
    requestSync: () => ref.read(syncTriggerProvider).send(),
  });
  ref.onDispose(() => copy.breakOff());
  return copy;
});
