/*
 * Keeps, per account, which profile to open, how to treat a protected one and whether the user
 * refused, each under its own key in the device's key-value store. load and save mirror each
 * other: what save leaves out as undefined, load fills with the defaults. The profile selected
 * last has a separate key that save doesn't touch.
 */
import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';
import { type KeyValueStore, keyValueStoreProvider } from '../../core/storage/key_value_store.ts';
import { provider } from '../../platform/providers/providers.ts';

export const RememberedProtectedProfileMode = enumeration('RememberedProtectedProfileMode', [
  'promptPin',
  'returnToSelector',
]);
export type RememberedProtectedProfileMode = ValueOf<typeof RememberedProtectedProfileMode>;

/** The profile that this device opens by itself. */
export interface RememberedProfile {
  readonly profileId?: string;
  readonly mode: RememberedProtectedProfileMode;
  /** The user wants none to be remembered. */
  readonly declined: boolean;
}

export const NO_REMEMBERED_PROFILE: RememberedProfile = { mode: 'promptPin', declined: false };

/**
 * The account id is appended to each prefix, so accounts on one device don't share entries.
 */
const ID_PREFIX = 'account.remembered_profile.';
const MODE_PREFIX = 'account.remembered_profile_mode.';
const DECLINED_PREFIX = 'account.remembered_profile_declined.';
const LAST_PREFIX = 'account.last_profile.';

/** Which profiles an account used on this device. A full disk keeps none of them from opening. */
export class RememberedProfileStore {
  constructor(private readonly preferences: KeyValueStore) {}

  async load(accountId: string): Promise<RememberedProfile> {
    const id = await this.preferences.readStoredString(ID_PREFIX + accountId);
    const mode = await this.preferences.readStoredString(MODE_PREFIX + accountId);
    const declined = await this.preferences.readStoredBool(DECLINED_PREFIX + accountId);
    return {
      profileId: id?.trim() || undefined,
      mode: RememberedProtectedProfileMode.fromText(mode, 'promptPin'),
      declined: declined ?? false,
    };
  }

  save(accountId: string, { profileId, mode, declined }: RememberedProfile): Promise<void> {
    const id = profileId?.trim() || undefined;
    // False is passed as undefined, since load reads a missing flag as false. The mode goes only
    // with an id: " p1 " with returnToSelector gives "p1" and that mode, but a blank id gives
    // undefined for both.
    return this.preferences.changeWhetherStoredOrNot([
      [DECLINED_PREFIX + accountId, declined || undefined],
      [ID_PREFIX + accountId, id],
      [MODE_PREFIX + accountId, id && mode],
    ]);
  }

  /** The one that was selected last, remembered or not. */
  saveLast(accountId: string, profileId: string): Promise<void> {
    return this.preferences.changeWhetherStoredOrNot([[LAST_PREFIX + accountId, profileId]]);
  }

  async forget(accountId: string): Promise<void> {
    await this.save(accountId, NO_REMEMBERED_PROFILE);
    // Needed besides save, which covers only the other three keys.
    await this.preferences.removeStoredKey(LAST_PREFIX + accountId);
  }
}

export const rememberedProfileStoreProvider = provider(
  (ref) => new RememberedProfileStore(ref.watch(keyValueStoreProvider)),
);
