/*
 * Holds the remembered profile of the signed-in account as state and writes each change to the
 * store. The state is built from the store once the account's bootstrap has arrived, and built
 * again when that changes. Every change goes through keep, which sets the state and then saves.
 */
import {
  AsyncNotifier,
  asyncNotifierProvider,
  AsyncValue,
} from '../../platform/providers/providers.ts';
import { accountBootstrapProvider } from '../auth/account_bootstrap.ts';
import { currentAccountUserProvider } from '../auth/current_account_user.ts';
import {
  NO_REMEMBERED_PROFILE,
  type RememberedProfile,
  type RememberedProtectedProfileMode,
  rememberedProfileStoreProvider,
} from './remembered_profile_store.ts';

interface Remembering {
  /** None: forgets it. */
  readonly profileId?: string;
  readonly mode?: RememberedProtectedProfileMode;
  /** Unless told, the user's last word on it stays. */
  readonly declined?: boolean;
}

/** The profile that this device opens by itself for the account that is signed in. */
export class RememberedProfileNotifier extends AsyncNotifier<RememberedProfile> {
  async build(): Promise<RememberedProfile> {
    const store = this.ref.watch(rememberedProfileStoreProvider);
    const bootstrap = await this.ref.watch(accountBootstrapProvider, ({ future }) => future);
    return bootstrap?.user.id ? store.load(bootstrap.user.id) : NO_REMEMBERED_PROFILE;
  }

  setRemembered({ profileId, mode = 'promptPin', declined }: Remembering): Promise<void> {
    const id = profileId?.trim();
    // A blank id counts as none. Choosing a profile takes back an earlier refusal, while clearing
    // it without a word on declined keeps the refusal as it is.
    return this.keep(
      id
        ? { profileId: id, mode, declined: false }
        : { ...NO_REMEMBERED_PROFILE, declined: declined ?? this.present.declined },
    );
  }

  setMode(mode: RememberedProtectedProfileMode): Promise<void> {
    return this.keep({ ...this.present, mode });
  }

  forget(): Promise<void> {
    return this.setRemembered({});
  }

  private get present(): RememberedProfile {
    return this.state.value ?? NO_REMEMBERED_PROFILE;
  }

  /**
   * The state changes before the write is awaited, so readers see the choice at once, and it stays
   * even if saving fails. Without an account nothing is written and the state falls back to no
   * remembered profile.
   */
  private async keep(remembered: RememberedProfile): Promise<void> {
    const accountId = this.ref.read(currentAccountUserProvider)?.id;
    this.state = AsyncValue.data(accountId ? remembered : NO_REMEMBERED_PROFILE);
    if (accountId) await this.ref.read(rememberedProfileStoreProvider).save(accountId, remembered);
  }
}

export const rememberedProfileProvider = asyncNotifierProvider(RememberedProfileNotifier);
