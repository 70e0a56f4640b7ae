import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';
import { cacheProviderFor } from '../../core/environment/cache_provider_for.ts';
import { timerProvider } from '../../core/environment/timer.ts';
import { Notifier, notifierProvider, type Ref } from '../../platform/providers/providers.ts';
import { leavingAccountProvider } from '../maintenance/leaving_account.ts';
import { accountSessionProvider } from './account_session.ts';
import { authRepositoryProvider } from './auth_repository.ts';
import type { DeviceAuthorization } from './device_authorization.ts';
import { readDeviceIdentity } from './device_identity.ts';
import { ReconnectBackoff } from './reconnect_backoff.ts';
import { isServerAwayError } from './server_errors.ts';

const SLOW_DOWN_MS = 5000;
/** For people who leave the code for a moment. */
const KEPT_MS = 5 * 60_000;

export const DeviceQrPhase = enumeration('DeviceQrPhase', [
  'loading',
  'waiting',
  'approved',
  'denied',
  'expired',
  'error',
]);
export type DeviceQrPhase = ValueOf<typeof DeviceQrPhase>;

export interface DeviceSignInState {
  readonly phase: DeviceQrPhase;
  /** Once there is a code to show. */
  readonly authorization?: DeviceAuthorization;
  /** The backend doesn't answer. It is asked again by and by. */
  readonly isOffline?: boolean;
  /** Why there is no code, or no answer to it. */
  readonly error?: unknown;
}

/**
 * Has somebody let this device in on a phone, for as long as the code is shown. Who left its page is let in when they
 * come back: a sign-in would close the film that they watch.
 */
export class DeviceSignInNotifier extends Notifier<DeviceSignInState> {
  private isShown = true;
  private stopTimer = (): void => undefined;
  /** Whoever comes back gets another one. */
  private forgetCode = (): void => undefined;
  private backoff = new ReconnectBackoff();

  build(): DeviceSignInState {
    const { ref } = this;
    ref.onDispose(() => this.stopTimer());
    this.isShown = true;
    ref.onCancel(() => (this.isShown = false));
    ref.onResume(() => (this.isShown = true));
    this.forgetCode = cacheProviderFor(ref, KEPT_MS);
    // Whoever came in otherwise must not be replaced.
    ref.listenTo(accountSessionProvider, ({ value }) => value?.user.id, this.forgetCode);
    this.backoff = new ReconnectBackoff();
    void this.attempt(ref, () => this.start(ref));
    return { phase: 'loading' };
  }

  /** Asks for another code. */
  restart(): void {
    this.ref.invalidateSelf();
  }

  private async start(ref: Ref): Promise<void> {
    const device = await readDeviceIdentity(ref);
    const authorization = await ref.read(authRepositoryProvider).startDeviceSignIn(device);
    if (!ref.isCurrent) return;
    this.state = { phase: 'waiting', authorization };
    this.pollIn(authorization.intervalMs, ref, authorization);
  }

  /** To be called once the backend has answered. */
  private pollIn(waitMs: number, ref: Ref, authorization: DeviceAuthorization): void {
    this.backoff.reset();
    this.after(waitMs, ref, async () => {
      if (!this.isShown) return this.pollIn(waitMs, ref, authorization);
      await ref.read(leavingAccountProvider).whenGone;
      if (!ref.isCurrent) return;
      const result = await ref
        .read(authRepositoryProvider)
        .pollDeviceSignIn(authorization.deviceCode);
      // The device is signed in already, also when the code is no longer shown.
      if (result.kind === 'approved') {
        this.state = { phase: 'approved', authorization };
        await ref.read(accountSessionProvider.notifier).adoptSignIn(result.session);
        return;
      }
      if (!ref.isCurrent) return;
      if (result.kind === 'denied' || result.kind === 'expired') {
        this.state = { phase: result.kind };
        this.forgetCode();
        return;
      }
      this.state = { phase: 'waiting', authorization };
      const intervalMs = authorization.intervalMs + (result.kind === 'slowDown' ? SLOW_DOWN_MS : 0);
      this.pollIn(intervalMs, ref, { ...authorization, intervalMs });
    });
  }

  private after(waitMs: number, ref: Ref, work: () => Promise<void>): void {
    this.stopTimer = ref.read(timerProvider)(waitMs, () => void this.attempt(ref, work));
  }

  /** While the backend is away, the same is tried again later. */
  private async attempt(ref: Ref, work: () => Promise<void>): Promise<void> {
    try {
      await work();
    } catch (error) {
      if (!ref.isCurrent) return;
      if (isServerAwayError(error)) {
        this.state = { ...this.state, isOffline: true };
        this.after(this.backoff.nextDelayMs(), ref, work);
      } else {
        this.state = { phase: 'error', error };
        this.forgetCode();
      }
    }
  }
}

export const deviceSignInProvider = notifierProvider(DeviceSignInNotifier, { auto: true });
