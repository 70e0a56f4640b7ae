import { clockProvider } from '../../core/environment/clock.ts';
import {
  type AccountSession,
  signedInSessionProvider,
} from '../../core/session/account_session.ts';
import { AsyncNotifier, asyncNotifierProvider } from '../../platform/providers/providers.ts';
import { sourcesNotifierProvider } from '../../sources/store/sources_notifier.ts';
import { accountApiProvider } from './account_api.ts';
import type { AccountBootstrap } from './read_account_bootstrap.ts';
import { isSessionRefusedError } from './server_errors.ts';

/** The account's own data, anew for each session; the copy of this device while the backend is away. */
export class AccountBootstrapNotifier extends AsyncNotifier<AccountBootstrap | undefined> {
  build(): Promise<AccountBootstrap | undefined> | undefined {
    const session = this.ref.watch(signedInSessionProvider);
    // Its end builds this anew.
    if (session.isLoading && !session.hasValue) return session.future.then(() => undefined);
    return session.value && this.load(session.value);
  }

  private async load({ user, offline }: AccountSession): Promise<AccountBootstrap> {
    const { ref } = this;
    const api = ref.read(accountApiProvider);
    const copy = offline ? await api.readCachedBootstrap(user.id) : undefined;
    if (copy) return this.useCopy(copy);
    const requestedAt = ref.read(clockProvider)();
    let bootstrap: AccountBootstrap;
    try {
      bootstrap = await api.fetchBootstrap();
    } catch (error) {
      const kept = isSessionRefusedError(error)
        ? undefined
        : await api.readCachedBootstrap(user.id);
      if (!kept) throw error;
      return this.useCopy(kept);
    }
    // Indexing comes with it, which the first picture needn't wait for.
    const { adoptAccountSources } = await import('./adopt_account_sources.ts');
    // Whoever signed out meanwhile wants none of it on this device.
    if (ref.isCurrent) await adoptAccountSources(ref, user.id, bootstrap.sources, requestedAt);
    return bootstrap;
  }

  private useCopy(copy: AccountBootstrap): AccountBootstrap {
    console.log('[Orvy][session] account from this device, server away');
    this.ref.invalidate(sourcesNotifierProvider);
    return copy;
  }
}

export const accountBootstrapProvider = asyncNotifierProvider(AccountBootstrapNotifier);
