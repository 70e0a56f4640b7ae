import { OrvyApiException } from '../../core/backend/orvy_api_exception.ts';
import { clockProvider } from '../../core/environment/clock.ts';
import { repeatEvery } from '../../core/environment/repeat_every.ts';
import { timerProvider } from '../../core/environment/timer.ts';
import { signedInSessionProvider } from '../../core/session/account_session.ts';
import {
  AsyncNotifier,
  asyncNotifierProvider,
  AsyncValue,
  provider,
  type Ref,
} from '../../platform/providers/providers.ts';
import { accountBootstrapProvider } from '../auth/account_bootstrap.ts';
import { type SimklApi, simklApiProvider } from './simkl_api.ts';
import { type SimklConnection, SimklFeature } from './simkl_connection.ts';
import type { SettledSimklState, SimklConnectionState } from './simkl_connection_state.ts';

const POLL_EVERY_MS = 5000;
const NOT_CONNECTED: SettledSimklState = { kind: 'notConnected' };

/** The account's link with Simkl, and the way to one by a PIN. */
export class SimklConnectionNotifier extends AsyncNotifier<SimklConnectionState> {
  private confirmedCode: string | undefined;
  private letGo = (): void => undefined;

  async build(): Promise<SimklConnectionState> {
    const { ref } = this;
    ref.onDispose(() => this.letGo());
    // Whoever comes back may have typed the PIN just now.
    ref.onResume(() => {
      const { value: state } = this.state;
      if (state?.kind === 'pinPending') void this.pollPin(state.userCode);
    });
    const state = await this.readLink(ref);
    if (ref.isCurrent) this.follow(state);
    return state;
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
    return this.ref.read(justConnectedProvider).delete(this.userId);
  }

  isShowingPin(userCode: string): boolean {
    const { value: state } = this.state;
    return state?.kind === 'pinPending' && state.userCode === userCode;
  }

  private async readLink(ref: Ref): Promise<SimklConnectionState> {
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

  /** For a PIN whose time is over: it may have been confirmed since the last poll. */
  private async endPin(userCode: string): Promise<void> {
    await this.connectBy(userCode).catch(() => undefined);
    if (this.isShowingPin(userCode)) this.cancelPin();
  }

  private async connectBy(userCode: string): Promise<void> {
    const link = await this.api.pollPin(userCode);
    // Polls overtake each other: people connect only once.
    if (!link || this.confirmedCode === userCode) return;
    this.confirmedCode = userCode;
    const details = await this.api.connection().catch(() => undefined);
    this.ref.read(justConnectedProvider).add(this.userId);
    this.show(settled(details ?? link));
  }

  private get api(): SimklApi {
    return this.ref.read(simklApiProvider);
  }

  private get userId(): string {
    return this.ref.read(signedInSessionProvider).value?.user.id ?? '';
  }

  private get savedState(): SettledSimklState {
    const state = this.state.value ?? NOT_CONNECTED;
    return 'savedState' in state ? state.savedState : state;
  }

  private show(state: SimklConnectionState): void {
    this.state = AsyncValue.data(state);
    this.follow(state);
  }

  /** People type a PIN elsewhere, and leave its page meanwhile: it is asked after for as long as it is good. */
  private follow(state: SimklConnectionState): void {
    const { ref } = this;
    this.letGo();
    if (state.kind !== 'pinPending' || !ref.isCurrent) return;
    const { userCode, expiresAt } = state;
    const startTimer = ref.read(timerProvider);
    const timeLeftMs = (): number => expiresAt.getTime() - ref.read(clockProvider)().getTime();
    let poll: Promise<void> | undefined;
    const ask = (): void => {
      if (timeLeftMs() > 0) {
        poll ??= this.pollPin(userCode).finally(() => (poll = undefined));
      } else {
        stopPolls();
        void this.endPin(userCode);
      }
    };
    const stopPolls = repeatEvery(startTimer, POLL_EVERY_MS, ask);
    const ends = [
      ref.keepAlive(),
      stopPolls,
      startTimer(timeLeftMs(), ask),
      // It is nothing for whoever signs in next.
      ref.listenTo(
        signedInSessionProvider,
        ({ value }) => value?.user.id,
        () => this.letGo(),
      ),
    ];
    this.letGo = () => {
      for (const stop of ends.splice(0)) stop();
    };
  }

  /** What came from Simkl just now changes when it was last in step. */
  private async checkForNews(ref: Ref): Promise<void> {
    const imported = await this.api.syncCheck().catch(() => 0);
    if (imported > 0) ref.invalidateSelf();
  }
}

/** The ids of those whom a PIN has connected, and who haven't come back to its page since. */
const justConnectedProvider = provider(() => new Set<string>());

export const simklConnectionProvider = asyncNotifierProvider(SimklConnectionNotifier, {
  auto: true,
});

function settled(connection: SimklConnection | undefined): SettledSimklState {
  return connection ? { kind: 'connected', connection } : NOT_CONNECTED;
}
