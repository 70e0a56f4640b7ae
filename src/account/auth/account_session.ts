import { timerProvider } from '../../core/environment/timer.ts';
import { reportHandledError } from '../../core/reporting/report_handled_error.ts';
import type { AccountSession } from '../../core/session/account_session.ts';
import type { AuthTokens } from '../../core/session/auth_tokens.ts';
import { selectedProfileIdProvider } from '../../core/session/selected_profile_id.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { LEGAL_VERSION } from '../../core/settings/legal_version.ts';
import { isHostFailure } from '../../platform/host/errors.ts';
import {
  AsyncNotifier,
  asyncNotifierProvider,
  AsyncValue,
  type Ref,
} from '../../platform/providers/providers.ts';
import { sourcesNotifierProvider } from '../../sources/store/sources_notifier.ts';
import { forgetLeasesProvider } from '../leases/forget_leases.ts';
import { leavingAccountProvider } from '../maintenance/leaving_account.ts';
import { onboardingProgressProvider } from '../onboarding/onboarding_progress_notifier.ts';
import { enterOnboarding } from '../onboarding/onboarding_steps.ts';
import { confirmedProfileProvider } from '../profiles/confirmed_profile.ts';
import { profileSessionProvider } from '../profiles/profile_session.ts';
import { startupProfileSyncProvider } from '../sync/startup_profile_sync.ts';
import { accountApiProvider } from './account_api.ts';
import { accountBootstrapProvider } from './account_bootstrap.ts';
import { authRepositoryProvider, type Credentials } from './auth_repository.ts';
import { copyGuestSourcesToAccount } from './copy_guest_sources.ts';
import { credentialsApiProvider } from './credentials_api.ts';
import { readDeviceIdentity } from './device_identity.ts';
import { offlineAccountCacheProvider } from './offline_account_cache.ts';
import { reconnectBackoffProvider } from './reconnect_backoff.ts';
import { reportLegalAcceptance, storeReportedLegalVersion } from './report_legal_acceptance.ts';
import { sessionExpiredProvider } from './session_expired.ts';
import { sourceRefreshRequestProvider } from './source_refresh_request.ts';

interface AdoptOptions {
  /** Gives the account what a guest added: after a sign-in, not when the backend is merely back. */
  readonly copyGuestSources?: boolean;
  /** Has all sources read anew: after a sign-in, not when the backend is merely back. */
  readonly requestSourceRefresh?: boolean;
}

/** Who is signed in on this device; none for a guest. It goes on without the backend, and finds back to it. */
export class AccountSessionNotifier extends AsyncNotifier<AccountSession | undefined> {
  private stopTimer?: () => void;
  private isReconnecting = false;
  private isSigningOut = false;
  /** While the backend is asked to delete the account. */
  private deletion?: { hasSessionEnded: boolean };

  async build(): Promise<AccountSession | undefined> {
    const { ref } = this;
    const auth = ref.watch(authRepositoryProvider);
    ref.onDispose(auth.sessionEnded.listen(() => this.clearLocalSession()));
    ref.onDispose(() => this.stopTimer?.());
    ref.read(leavingAccountProvider).resume();
    const session = await this.findSession().catch((error: unknown) => {
      if (isHostFailure(error, 'SECRETS_UNAVAILABLE')) this.buildAgainLater(ref);
      throw error;
    });
    if (session && ref.isCurrent) void this.resumeSignIn(session);
    return session;
  }

  async signIn(credentials: Credentials): Promise<void> {
    const { ref } = this;
    await ref.read(leavingAccountProvider).whenGone;
    const device = await readDeviceIdentity(ref);
    const auth = ref.read(authRepositoryProvider);
    await this.adoptSignIn(await auth.signInWithPassword(credentials, device));
  }

  /** Adopts the session of somebody who has an account, and ends when its data are there. */
  async adoptSignIn(session: AccountSession): Promise<void> {
    await this.adoptSession(session);
    await this.leadOn(session);
  }

  async register(credentials: Credentials): Promise<void> {
    const { ref } = this;
    await ref.read(leavingAccountProvider).whenGone;
    const device = await readDeviceIdentity(ref);
    const { legalAccepted } = await ref.read(appSettingsProvider.future);
    const legalVersion = legalAccepted ? LEGAL_VERSION : undefined;
    const auth = ref.read(authRepositoryProvider);
    const session = await auth.registerAccount(credentials, device, legalVersion);
    if (legalVersion) await storeReportedLegalVersion(ref, session.user.id);
    // First: whoever closes the app now goes on there, and no profile is chosen before it has a name.
    await enterOnboarding(ref, 'signUp');
    await this.adoptSession(session);
  }

  /** Makes a session that the backend just gave the present one. */
  async adoptSession(
    session: AccountSession,
    { copyGuestSources = true, requestSourceRefresh = true }: AdoptOptions = {},
  ): Promise<void> {
    const { ref } = this;
    await ref.read(leavingAccountProvider).whenGone;
    // Whoever is signed in until now has got them already: they are nothing for the next one.
    const isGuest = this.state.value === undefined;
    // Before the account's list is in use: what isn't in it loses all that was read of it.
    if (copyGuestSources && isGuest) await copyGuestSourcesToAccount(ref, session.user.id);
    void reportLegalAcceptance(ref, session.user.id);
    this.isSigningOut = false;
    this.cancelReconnect();
    ref.read(sessionExpiredProvider.notifier).clear();
    if (requestSourceRefresh) ref.read(sourceRefreshRequestProvider.notifier).add();
    ref.read(confirmedProfileProvider).doubt();
    ref.read(startupProfileSyncProvider.notifier).reset();
    // The profile in use would be one of somebody else's.
    if (this.state.value?.user.id !== session.user.id) {
      ref.read(profileSessionProvider.notifier).clear();
      ref.read(confirmedProfileProvider).breakOff();
    }
    this.state = AsyncValue.data(session);
  }

  /** For whoever finds that the backend is away while the app takes it for online. */
  markServerLost(): void {
    const session = this.state.value;
    if (!session || session.offline || this.isSigningOut) return;
    console.log('[Orvy][session] server lost, session kept offline');
    this.state = AsyncValue.data({ ...session, offline: true, restoredFromDevice: false });
    this.scheduleReconnect();
  }

  scheduleReconnect(): void {
    this.reconnectIn(this.ref.read(reconnectBackoffProvider).nextDelayMs());
  }

  cancelReconnect(): void {
    this.stopTimer?.();
    this.stopTimer = undefined;
    this.ref.read(reconnectBackoffProvider).reset();
  }

  /** Doesn't wait for the next attempt, if one is planned. */
  async reconnectNow(): Promise<void> {
    if (!this.stopTimer) return;
    this.stopTimer();
    await this.tryReconnect();
  }

  async tryReconnect(): Promise<void> {
    this.stopTimer = undefined;
    const { ref } = this;
    const { value: session } = this.state;
    if (!session?.offline || this.isReconnecting) return;
    this.isReconnecting = true;
    let restored: AccountSession | undefined;
    try {
      restored = await ref.read(authRepositoryProvider).restoreSession();
    } catch (error) {
      console.warn('[Orvy][session] still offline:', error);
      restored = session;
    } finally {
      this.isReconnecting = false;
    }
    // A sign-in, a sign-out or a refusal in the meantime wins.
    if (!ref.isCurrent || this.isSigningOut || this.state.value !== session) return;
    if (!restored) this.clearLocalSession();
    else if (restored.offline) this.stayOffline(session);
    else await this.comeBack(restored);
  }

  /** Opens the profile in use for the backend, which may know of no or another one. */
  async reselectLastProfile(): Promise<void> {
    const { ref } = this;
    const profileId = ref.read(selectedProfileIdProvider);
    const confirmed = ref.read(confirmedProfileProvider);
    if (profileId === undefined || confirmed.needsPin(profileId)) return;
    const pin = confirmed.pinOf(profileId);
    try {
      await ref
        .read(profileSessionProvider.notifier)
        .select(profileId, { pin, forceStartupSync: true });
    } catch (error) {
      if (!ref.isCurrent) return;
      console.warn('[Orvy][session] profile not selected again online:', error);
      const session = ref.read(profileSessionProvider).value;
      if (session) ref.read(startupProfileSyncProvider.notifier).markFailed(session, error);
    }
  }

  /** The backend ended the session: the user is to sign in again, and finds all data as they are. */
  clearLocalSession(): void {
    if (this.isSigningOut) return;
    if (this.deletion) {
      this.deletion.hasSessionEnded = true;
      return;
    }
    this.ref.read(sessionExpiredProvider.notifier).raise();
    this.becomeGuest();
    this.ref.invalidate(sourcesNotifierProvider);
  }

  /** Deletes the account at the backend, and then all of it on this device. Where the backend refuses, nothing changes. */
  async deleteAccount(password: string): Promise<void> {
    // Its end may show in other answers before this one is here: nobody signs in to it again.
    const deletion = { hasSessionEnded: false };
    this.deletion = deletion;
    try {
      await this.ref.read(credentialsApiProvider).deleteAccount(password);
    } catch (error) {
      this.deletion = undefined;
      if (deletion.hasSessionEnded) this.clearLocalSession();
      throw error;
    }
    const signedOut = this.signOut({ isAccountDeleted: true });
    this.deletion = undefined;
    await signedOut;
  }

  /** Ends when the backend knows; the device is signed out long before. */
  async signOut({ isAccountDeleted = false } = {}): Promise<void> {
    const { value: session } = this.state;
    if (!session || this.isSigningOut) return;
    this.isSigningOut = true;
    const { ref } = this;
    const leaving = ref.read(leavingAccountProvider);
    const traces = await leaving.findTraces(session.user.id, isAccountDeleted);
    const tokens = await this.forgetSession();
    ref.read(sessionExpiredProvider.notifier).clear();
    this.becomeGuest();
    await leaving.deleteTraces(traces);
    if (tokens && !isAccountDeleted) await ref.read(authRepositoryProvider).logout(tokens);
  }

  private async findSession(): Promise<AccountSession | undefined> {
    const { ref } = this;
    const auth = ref.read(authRepositoryProvider);
    const kept = await auth.offlineSession();
    if (kept && (await ref.read(accountApiProvider).readCachedBootstrap(kept.user.id))) {
      await this.catchUpSignIn(kept);
      this.reconnectIn(0);
      return { ...kept, restoredFromDevice: true };
    }
    const session = await auth.restoreSession();
    if (!session) return undefined;
    await this.catchUpSignIn(session);
    if (session.offline) this.scheduleReconnect();
    else void reportLegalAcceptance(ref, session.user.id);
    return session;
  }

  /** For an app that ended in the middle of a sign-in: it never had the account's newest data. */
  private async catchUpSignIn({ user }: AccountSession): Promise<void> {
    const { ref } = this;
    if (!(await ref.read(offlineAccountCacheProvider).isSignInUnfinished(user.id))) return;
    try {
      await copyGuestSourcesToAccount(ref, user.id);
    } catch (error) {
      reportHandledError(error, { message: "Failed to copy the guest's sources" });
    }
    // Or what the account has already would be there twice.
    ref.read(sourceRefreshRequestProvider.notifier).add();
  }

  private buildAgainLater(ref: Ref): void {
    const delayMs = ref.read(reconnectBackoffProvider).nextDelayMs();
    ref.onDispose(ref.read(timerProvider)(delayMs, () => ref.invalidateSelf()));
  }

  /** For an app that ended before it knew what comes after the sign-in. */
  private async resumeSignIn(session: AccountSession): Promise<void> {
    const onboarding = this.ref.read(onboardingProgressProvider.future);
    const { flowPath, completed } = await onboarding;
    if (flowPath === 'none' && !completed && this.ref.isCurrent) await this.leadOn(session);
  }

  /** Whether somebody still has to add sources is known when the account is. */
  private async leadOn({ user }: AccountSession): Promise<void> {
    // A refused account goes on with what this device knows.
    await this.ref.read(accountBootstrapProvider.future).catch(() => undefined);
    if (this.state.value?.user.id === user.id) await enterOnboarding(this.ref, 'signIn');
  }

  /** Before anything else, so that no later start finds the session again. */
  private async forgetSession(): Promise<AuthTokens | undefined> {
    try {
      return await this.ref.read(authRepositoryProvider).forgetSession();
    } catch (error) {
      reportHandledError(error, { message: 'Failed to forget a session' });
      return undefined;
    }
  }

  /** All in one turn: nothing may be stored or queued for an account that is gone. */
  private becomeGuest(): void {
    this.cancelReconnect();
    this.ref.read(forgetLeasesProvider)();
    this.state = AsyncValue.data(undefined);
    this.ref.read(profileSessionProvider.notifier).clear();
    void this.ref.read(onboardingProgressProvider.notifier).startOver();
  }

  private stayOffline(session: AccountSession): void {
    if (session.restoredFromDevice) {
      this.state = AsyncValue.data({ ...session, restoredFromDevice: false });
    }
    this.scheduleReconnect();
  }

  private async comeBack(session: AccountSession): Promise<void> {
    console.log('[Orvy][session] server back, session restored');
    await this.adoptSession(session, { copyGuestSources: false, requestSourceRefresh: false });
    await this.reselectLastProfile();
  }

  private reconnectIn(delayMs: number): void {
    this.stopTimer?.();
    this.stopTimer = this.ref.read(timerProvider)(delayMs, () => void this.tryReconnect());
  }
}

export const accountSessionProvider = asyncNotifierProvider(AccountSessionNotifier);
