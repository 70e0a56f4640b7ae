/*
 * Keeps the onboarding progress as JSON text in the preferences and queues what is done on this
 * device for the backend. Progress made here goes through `write`, which stores and then queues;
 * what comes from elsewhere goes through the two remote methods, which touch the preferences alone
 * and so send nothing back.
 */
import { type QueueSyncOp, queueSyncOpProvider } from '../../core/outbox/queue_sync_op.ts';
import { SyncIdentity } from '../../core/outbox/sync_identity.ts';
import { type KeyValueStore, keyValueStoreProvider } from '../../core/storage/key_value_store.ts';
import { isJsonObject } from '../../platform/json/json_object.ts';
import { provider } from '../../platform/providers/providers.ts';
import {
  mergeOnboardingProgress,
  NO_ONBOARDING_PROGRESS,
  type OnboardingProgress,
  onboardingProgressFromJson,
} from './onboarding_progress.ts';

const KEY = 'onboarding.progress.v2';
const EARLIER_KEY = 'onboarding.progress.v1';

/** The onboarding progress in the preferences; the account's other devices get it too. */
export class OnboardingProgressStore {
  constructor(
    private readonly preferences: KeyValueStore,
    private readonly queueSyncOp: QueueSyncOp,
  ) {}

  /**
   * The earlier key is read only where the current one is missing or empty. Unreadable text under
   * the current key doesn't lead back to it, but gives no progress.
   */
  async readCurrent(): Promise<OnboardingProgress> {
    const text = await this.preferences.readStoredString(KEY);
    if (text) return progressOf(text);
    const earlier = await this.preferences.readStoredString(EARLIER_KEY);
    // The text is searched, not parsed: `{"step":4,"completed":true}` matches and gives
    // `profilesVisited` and `completed`, while the flow path stays 'none' and `sourcesVisited`
    // false.
    const completed = earlier?.includes('"completed":true') ?? false;
    return { ...NO_ONBOARDING_PROGRESS, profilesVisited: completed, completed };
  }

  /** Takes over what another device did; nothing of it is sent. */
  async mergeRemote(incoming: OnboardingProgress): Promise<void> {
    const progress = mergeOnboardingProgress(await this.readCurrent(), incoming);
    await this.preferences.writeStoredString(KEY, JSON.stringify(progress));
  }

  removeRemote(): Promise<void> {
    return this.preferences.removeStoredKey(KEY);
  }

  /**
   * Stored before it is queued: when storing fails nothing is sent, and when queueing fails the
   * progress is still kept here. Either failure reaches the caller.
   */
  async write(progress: OnboardingProgress): Promise<void> {
    await this.preferences.writeStoredString(KEY, JSON.stringify(progress));
    await this.queueSyncOp({
      entity: 'accountFlag',
      action: 'put',
      identity: SyncIdentity.fromValues({ flag_key: 'onboarding_progress' }),
      data: { value: { ...progress } },
    });
  }
}

export const onboardingProgressStoreProvider = provider(
  (ref) =>
    new OnboardingProgressStore(ref.watch(keyValueStoreProvider), ref.watch(queueSyncOpProvider)),
);

/**
 * Valid JSON that is no object, such as a number, gives no progress either.
 */
function progressOf(text: string): OnboardingProgress {
  try {
    const json: unknown = JSON.parse(text);
    return isJsonObject(json) ? onboardingProgressFromJson(json) : NO_ONBOARDING_PROGRESS;
  } catch {
    // Whoever it was sees the welcome page once more.
    return NO_ONBOARDING_PROGRESS;
  }
}
