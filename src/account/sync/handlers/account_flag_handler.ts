/*
 * Applies account flags that came from the backend to two local places: the user agent among the
 * stored preferences, and the onboarding progress. Each record is reduced to a key and a value,
 * where an undefined value stands for removal. The changes are settled against the keys still
 * waiting to be sent, then written one by one.
 */
import { settingFields } from '../../../core/settings/setting_fields.ts';
import type { KeyValueStore } from '../../../core/storage/key_value_store.ts';
import { isJsonObject } from '../../../platform/json/json_object.ts';
import { onboardingProgressFromJson } from '../../onboarding/onboarding_progress.ts';
import type { OnboardingProgressStore } from '../../onboarding/onboarding_progress_store.ts';
import { type RecordForm, recordKey, settleChanges } from './settle_changes.ts';
import type { SyncKindHandler } from './sync_kind_handler.ts';

interface Flag {
  readonly flagKey: string;
  readonly value?: unknown;
}

const FORM: RecordForm<Flag> = {
  read({ identity, data, deleted }) {
    const { flag_key: flagKey } = identity.values;
    if (typeof flagKey !== 'string') return undefined;
    // A deleted flag and one whose value is null both end as undefined, so the writers below need
    // just one test for removal.
    return { flagKey, value: deleted ? undefined : (data?.value ?? undefined) };
  },
  keyOf: ({ flagKey }) => recordKey('accountFlag', { flag_key: flagKey }),
};

/** What the devices of an account have in common beside its sources. */
export function accountFlagHandler(
  preferences: KeyValueStore,
  onboarding: OnboardingProgressStore,
): SyncKindHandler {
  // Text is stored trimmed, so "  abc " becomes "abc". Blank text or a value of another type
  // leaves the stored one as it is.
  async function writeUserAgent(value: unknown): Promise<void> {
    const { key } = settingFields.userAgent;
    if (value === undefined) await preferences.removeStoredKey(key);
    else if (typeof value === 'string' && value.trim() !== '') {
      await preferences.writeStoredString(key, value.trim());
    }
  }

  // An object is merged into the progress kept here and doesn't replace it. A value of another
  // type is ignored.
  async function writeOnboardingProgress(value: unknown): Promise<void> {
    if (value === undefined) await onboarding.removeRemote();
    else if (isJsonObject(value)) await onboarding.mergeRemote(onboardingProgressFromJson(value));
  }

  return {
    kind: 'accountFlag',
    async applyChanges(changes, cycle) {
      const pendingKeys = await cycle.readPendingKeys();
      // A flag that a snapshot doesn't hold was never set elsewhere: it stays.
      const { written, removed } = settleChanges(changes, pendingKeys, FORM, []);
      for (const { flagKey, value } of [...removed, ...written]) {
        // Asked before each flag, because the cycle may have stopped being current while the
        // previous one was written.
        cycle.requireCurrent();
        // A flag with a key other than these two passes through without effect.
        if (flagKey === 'user_agent') await writeUserAgent(value);
        if (flagKey === 'onboarding_progress') await writeOnboardingProgress(value);
      }
    },
  };
}
