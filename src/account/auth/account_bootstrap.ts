import { clockProvider } from '../../core/environment/clock.ts';
import { timerProvider } from '../../core/environment/timer.ts';
import { reportHandledError } from '../../core/reporting/report_handled_error.ts';
import {
  type AccountSession,
  signedInSessionProvider,
} from '../../core/session/account_session.ts';
import {
  AsyncNotifier,
  asyncNotifierProvider,
  AsyncValue,
  provider,
  type Ref,
} from '../../platform/providers/providers.ts';
import { sourcesNotifierProvider } from '../../sources/store/sources_notifier.ts';
import { confirmedProfileProvider } from '../profiles/confirmed_profile.ts';
import { accountApiProvider } from './account_api.ts';
import { offlineAccountCacheProvider } from './offline_account_cache.ts';
import type { AccountBootstrap } from './read_account_bootstrap.ts';
import { ReconnectBackoff } from './reconnect_backoff.ts';
import { isSessionRefusedError } from './server_errors.ts';

/** The account's own data, anew for each session; the copy of this device while the backend is away. */
export class AccountBootstrapNotifier extends AsyncNotifier<AccountBootstrap | undefined> {
  build(): Promise<AccountBootstrap | undefined> | undefined {
    const session = this.ref.watch(signedInSessionProvider);
    // Its end builds this anew.
    if (session.isLoading && !session.hasValue) return session.future.then(() => undefined);
    return session.value && this.load(session.value);
  }

  /**
   * Answers what the backend says now; none for a guest. Fails where it doesn't answer, and then leaves the
   * account as it was known.
   */
  async refresh(): Promise<AccountBootstrap | undefined> {
    const { ref } = this;
    const { value: session } = ref.read(signedInSessionProvider);
    if (!session) return undefined;
    const requestedAt = ref.read(clockProvider)();
    const bootstrap = await ref.read(accountApiProvider).fetchBootstrap();
    await adoptAnswer(ref, session.user.id, bootstrap, requestedAt);
    if (ref.isCurrent) this.state = AsyncValue.data(bootstrap);
    return bootstrap;
  }

  private async load({ user, offline }: AccountSession): Promise<AccountBootstrap> {
    const { ref } = this;
    const copy = offline && (await this.findCopy(user.id));
    if (copy) return copy;
    const backoff = new ReconnectBackoff();
    for (;;) {
      try {
        return await this.ask(user.id);
      } catch (error) {
        if (isSessionRefusedError(error)) throw error;
        const kept = await this.findCopy(user.id);
        if (kept) {
          void this.replaceCopy(user.id, backoff);
          return kept;
        }
        if (!ref.isCurrent) throw error;
        // Nobody could do anything with an end here.
        this.state = AsyncValue.loading(this.state.future, AsyncValue.failed(error));
      }
      await waitFor(ref, backoff.nextDelayMs());
    }
  }

  private async ask(userId: string): Promise<AccountBootstrap> {
    const { ref } = this;
    const requestedAt = ref.read(clockProvider)();
    const bootstrap = await ref.read(accountApiProvider).fetchBootstrap();
    // The profiles can be used without them.
    await adoptAnswer(ref, userId, bootstrap, requestedAt).catch((error: unknown) =>
      reportHandledError(error, { message: "Failed to adopt the account's sources" }),
    );
    return bootstrap;
  }

  /** Nothing else would tell whoever goes on from the copy what other devices have changed since. */
  private async replaceCopy(userId: string, backoff: ReconnectBackoff): Promise<void> {
    const { ref } = this;
    for (;;) {
      await waitFor(ref, backoff.nextDelayMs());
      if (!ref.isCurrent) return;
      try {
        const bootstrap = await this.ask(userId);
        if (ref.isCurrent) this.state = AsyncValue.data(bootstrap);
        return;
      } catch (error) {
        if (!isSessionRefusedError(error)) continue;
        if (ref.isCurrent) this.state = AsyncValue.failed(error, undefined, this.state);
        return;
      }
    }
  }

  private async findCopy(userId: string): Promise<AccountBootstrap | undefined> {
    const { ref } = this;
    const { value: known } = this.state;
    const stored = await ref.read(accountApiProvider).readCachedBootstrap(userId);
    const copy = stored ?? (known?.user.id === userId ? known : undefined);
    if (!copy) return undefined;
    console.log('[Orvy][session] account from this device, server away');
    ref.invalidate(sourcesNotifierProvider);
    return copy;
  }
}

export const accountBootstrapProvider = asyncNotifierProvider(AccountBootstrapNotifier);

/** Whether nothing is known of the account because the backend fails. It is asked again by and by. */
export const accountMissingProvider = provider((ref) =>
  ref.watch(
    accountBootstrapProvider,
    ({ isLoading, value, hasError, error }) =>
      isLoading && !value && hasError && !isSessionRefusedError(error),
  ),
);

async function adoptAnswer(
  ref: Ref,
  userId: string,
  { profiles, sources }: AccountBootstrap,
  requestedAt: Date,
): Promise<void> {
  ref.read(confirmedProfileProvider).learnProfiles(profiles);
  // Indexing comes with it, which the first picture needn't wait for.
  const { adoptAccountSources } = await import('./adopt_account_sources.ts');
  // Whoever signed out meanwhile wants none of it on this device.
  if (ref.isCurrent) await adoptAccountSources(ref, userId, sources, requestedAt);
  if (ref.isCurrent) await ref.read(offlineAccountCacheProvider).endSignIn();
}

/** Also ends with the run that waits. */
function waitFor(ref: Ref, delayMs: number): Promise<void> {
  return new Promise((resolve) => {
    const stop = ref.read(timerProvider)(delayMs, resolve);
    ref.onDispose(() => {
      stop();
      resolve();
    });
  });
}
