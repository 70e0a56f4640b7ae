import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';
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

/** Has somebody let this device in on a phone, for as long as the code is good: people leave its page meanwhile. */
export class DeviceSignInNotifier extends Notifier<DeviceSignInState> {
  private stopTimer = (): void => undefined;
  /** Ends it with the page, once there is nothing to wait for. */
  private letGo = (): void => undefined;
  private backoff = new ReconnectBackoff();

  build(): DeviceSignInState {
    const { ref } = this;
    ref.onDispose(() => this.stopTimer());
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
    this.letGo = ref.keepAlive();
    // Whoever came in otherwise must not be replaced.
    ref.listenTo(accountSessionProvider, ({ value }) => value?.user.id, this.letGo);
    this.pollIn(authorization.intervalMs, ref, authorization);
  }

  /** To be called once the backend has answered. */
  private pollIn(waitMs: number, ref: Ref, authorization: DeviceAuthorization): void {
    this.backoff.reset();
    this.after(waitMs, ref, async () => {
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
        this.letGo();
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
        this.letGo();
      }
    }
  }
}

export const deviceSignInProvider = notifierProvider(DeviceSignInNotifier, { auto: true });
