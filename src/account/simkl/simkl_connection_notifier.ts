import { OrvyApiException } from '../../core/backend/orvy_api_exception.ts';
import { clockProvider } from '../../core/environment/clock.ts';
import { timerProvider } from '../../core/environment/timer.ts';
import { signedInSessionProvider } from '../../core/session/account_session.ts';
import {
  AsyncNotifier,
  asyncNotifierProvider,
  AsyncValue,
  type Ref,
} from '../../platform/providers/providers.ts';
import { accountBootstrapProvider } from '../auth/account_bootstrap.ts';
import { type SimklApi, simklApiProvider } from './simkl_api.ts';
import { type SimklConnection, SimklFeature } from './simkl_connection.ts';
import type { SettledSimklState, SimklConnectionState } from './simkl_connection_state.ts';

const NOT_CONNECTED: SettledSimklState = { kind: 'notConnected' };

/** The account's link with Simkl, and the way to one by a PIN. */
export class SimklConnectionNotifier extends AsyncNotifier<SimklConnectionState> {
  private justConnected = false;
  private confirmedCode: string | undefined;

  async build(): Promise<SimklConnectionState> {
    const { ref } = this;
    this.keepPin(ref);
    try {
      if (!(await ref.watch(accountBootstrapProvider.future))) return NOT_CONNECTED;
      const found = settled(await this.api.connection());
      if (found.kind === 'connected') void this.checkForNews(ref);
      const { value: shown } = this.state;
      // Somebody may be typing the PIN elsewhere: a reload doesn't take it away.
      const isWaiting = shown?.kind === 'connecting' || shown?.kind === 'pinPending';
      return isWaiting ? { ...shown, savedState: found } : found;
    } catch (error) {
      console.log('[Orvy] Simkl connection check failed:', error);
      return this.state.value ?? NOT_CONNECTED;
    }
  }

  async startPin(): Promise<void> {
    this.show({ kind: 'connecting', savedState: this.savedState });
    let next: SimklConnectionState;
    try {
      const { userCode, verificationUrl, expiresInS } = await this.api.startPin();
      const expiresAt = new Date(this.ref.read(clockProvider)().getTime() + 1000 * expiresInS);
      const { savedState } = this;
      next = { kind: 'pinPending', savedState, userCode, verificationUrl, expiresAt };
    } catch (error) {
      next = { kind: 'error', savedState: this.savedState, error };
    }
    // Whoever signed out meanwhile has no use for it.
    if (this.state.value?.kind === 'connecting') this.show(next);
  }

  /** Asks once whether the PIN was confirmed. What fails is asked again by the next poll. */
  async pollPin(userCode: string): Promise<void> {
    try {
      await this.connectBy(userCode);
    } catch (error) {
      const isRefused = error instanceof OrvyApiException && error.status === 400;
      if (isRefused && this.isShowingPin(userCode)) {
        this.show({ kind: 'failed', savedState: this.savedState, error });
      }
    }
  }

  /** For a PIN whose time is over: it may have been confirmed since the last poll. */
  async endPin(userCode: string): Promise<void> {
    await this.connectBy(userCode).catch(() => undefined);
    if (this.isShowingPin(userCode)) this.cancelPin();
  }

  /** Gives the PIN up. */
  cancelPin(): void {
    this.show(this.savedState);
  }

  async setFeature(feature: SimklFeature, enabled: boolean): Promise<void> {
    await this.api.updateSettings({ [SimklFeature.textOf(feature)]: enabled });
    const { value: state } = this.state;
    if (state?.kind !== 'connected') return;
    const features = { ...state.connection.features, [feature]: enabled };
    this.show(settled({ ...state.connection, features }));
  }

  async disconnect(): Promise<void> {
    await this.api.disconnect();
    this.show(NOT_CONNECTED);
  }

  /** Whether a PIN has connected the account since this was last asked. */
  takeJustConnected(): boolean {
    const { justConnected } = this;
    this.justConnected = false;
    return justConnected;
  }

  isShowingPin(userCode: string): boolean {
    const { value: state } = this.state;
    return state?.kind === 'pinPending' && state.userCode === userCode;
  }

  private async connectBy(userCode: string): Promise<void> {
    const link = await this.api.pollPin(userCode);
    // Polls overtake each other: people connect only once.
    if (!link || this.confirmedCode === userCode) return;
    this.confirmedCode = userCode;
    const details = await this.api.connection().catch(() => undefined);
    this.justConnected = true;
    this.show(settled(details ?? link));
  }

  private get api(): SimklApi {
    return this.ref.read(simklApiProvider);
  }

  private get savedState(): SettledSimklState {
    const state = this.state.value ?? NOT_CONNECTED;
    return 'savedState' in state ? state.savedState : state;
  }

  private show(state: SimklConnectionState): void {
    this.state = AsyncValue.data(state);
  }

  /** A PIN may be confirmed after its page was left: until it has expired it stays, and who comes back hears of it. */
  private keepPin(ref: Ref): void {
    const ends: (() => void)[] = [];
    const letGo = (): void => {
      for (const end of ends.splice(0)) end();
    };
    ref.onCancel(() => {
      const { value: state } = this.state;
      if (state?.kind !== 'pinPending') return;
      const timeLeftMs = state.expiresAt.getTime() - ref.read(clockProvider)().getTime();
      ends.push(
        ref.keepAlive(),
        ref.read(timerProvider)(timeLeftMs, () => void this.endPin(state.userCode).then(letGo)),
        // It is nothing for whoever signs in next.
        ref.listenTo(signedInSessionProvider, ({ value }) => value?.user.id, letGo),
      );
    });
    ref.onResume(() => {
      letGo();
      const { value: state } = this.state;
      if (state?.kind === 'pinPending') void this.pollPin(state.userCode);
    });
    ref.onDispose(letGo);
  }

  /** What came from Simkl just now changes when it was last in step. */
  private async checkForNews(ref: Ref): Promise<void> {
    const imported = await this.api.syncCheck().catch(() => 0);
    if (imported > 0) ref.invalidateSelf();
  }
}

export const simklConnectionProvider = asyncNotifierProvider(SimklConnectionNotifier, {
  auto: true,
});

function settled(connection: SimklConnection | undefined): SettledSimklState {
  return connection ? { kind: 'connected', connection } : NOT_CONNECTED;
}
