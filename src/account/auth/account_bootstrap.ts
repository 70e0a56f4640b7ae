import { clientError } from '../../core/backend/orvy_api_exception.ts';
import { clockProvider } from '../../core/environment/clock.ts';
import { limitWait } from '../../core/environment/limit_wait.ts';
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
import { sourceRefreshRequestProvider } from './source_refresh_request.ts';

/** Then whoever signs in goes on with what this device knows of the account. */
const SIGN_IN_PATIENCE_MS = 5000;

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
    const bootstrap = await ask(ref, session.user.id, { needsSources: true });
    // The session went offline or came back meanwhile, and this device took over nothing.
    if (this.ref !== ref) return this.refresh();
    this.state = AsyncValue.data(bootstrap);
    return bootstrap;
  }

  private async load({ user, offline }: AccountSession): Promise<AccountBootstrap> {
    const { ref } = this;
    const copy = offline && (await this.findCopy(ref, user.id));
    if (copy) return copy;
    // Whoever changed something waits for an account that has it: the copy is older.
    const isSignIn = this.state.value?.user.id !== user.id;
    const isImpatient =
      isSignIn && (await ref.read(accountApiProvider).readCachedBootstrap(user.id)) !== undefined;
    const backoff = new ReconnectBackoff();
    for (;;) {
      const answer = ask(ref, user.id, { needsSources: false });
      try {
        if (!isImpatient) return await answer;
        return await limitWait(ref.read(timerProvider), SIGN_IN_PATIENCE_MS, answer);
      } catch (error) {
        if (!ref.isCurrent || isSessionRefusedError(error)) throw error;
        const kept = await this.findCopy(ref, user.id);
        if (!ref.isCurrent) throw error;
        if (kept) {
          void this.replaceCopy(ref, user.id, answer, backoff);
          return kept;
        }
        // Nobody could do anything with an end here.
        this.state = AsyncValue.loading(this.state.future, AsyncValue.failed(error));
        await waitFor(ref, backoff.nextDelayMs());
        if (!ref.isCurrent) throw error;
      }
    }
  }

  /** Nothing else would tell whoever goes on from the copy what other devices have changed since. */
  private async replaceCopy(
    ref: Ref,
    userId: string,
    firstAnswer: Promise<AccountBootstrap>,
    backoff: ReconnectBackoff,
  ): Promise<void> {
    // Or the copy would replace an answer that comes right now.
    await this.state.future.catch(() => undefined);
    let answer = firstAnswer;
    for (;;) {
      try {
        const bootstrap = await answer;
        if (ref.isCurrent) this.state = AsyncValue.data(bootstrap);
        return;
      } catch (error) {
        if (!ref.isCurrent) return;
        if (isSessionRefusedError(error)) {
          this.state = AsyncValue.failed(error, undefined, this.state);
          return;
        }
      }
      await waitFor(ref, backoff.nextDelayMs());
      if (!ref.isCurrent) return;
      answer = ask(ref, userId, { needsSources: false });
    }
  }

  private async findCopy(ref: Ref, userId: string): Promise<AccountBootstrap | undefined> {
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

interface Question {
  /** Fails where the sources can't be taken over. The profiles can be used without them. */
  readonly needsSources: boolean;
}

/** Ends when this device has taken over what the backend says of the account. */
async function ask(ref: Ref, userId: string, question: Question): Promise<AccountBootstrap> {
  const askedAt = ref.read(clockProvider)();
  const bootstrap = await ref.read(accountApiProvider).fetchBootstrap();
  // The next one's session is in use a moment before he is signed in.
  if (bootstrap.user.id !== userId) {
    throw clientError('SESSION_REPLACED', 'The backend answers for another account');
  }
  const isToRepeat = await adoptAnswer(ref, bootstrap, askedAt).catch((error: unknown) => {
    if (question.needsSources) throw error;
    reportHandledError(error, { message: "Failed to adopt the account's sources" });
    return false;
  });
  return isToRepeat ? ask(ref, userId, question) : bootstrap;
}

/** Answers whether a sync has overtaken the list for which somebody's sign-in waits. */
async function adoptAnswer(
  ref: Ref,
  { user, profiles, sources }: AccountBootstrap,
  askedAt: Date,
): Promise<boolean> {
  // Whoever signed out meanwhile wants none of it on this device.
  if (!ref.isCurrent) return false;
  ref.read(confirmedProfileProvider).learnProfiles(profiles);
  // Indexing comes with it, which the first picture needn't wait for.
  const { adoptAccountSources } = await import('./adopt_account_sources.ts');
  if (!ref.isCurrent) return false;
  const isAdopted = await adoptAccountSources(ref, user.id, sources, askedAt);
  if (!ref.isCurrent) return false;
  if (isAdopted) await ref.read(offlineAccountCacheProvider).endSignIn();
  return !isAdopted && ref.read(sourceRefreshRequestProvider) > 0;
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
