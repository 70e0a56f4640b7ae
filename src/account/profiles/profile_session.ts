import { timerProvider } from '../../core/environment/timer.ts';
import { ServerUnreachableAtLaunch } from '../../core/errors/server_unreachable_at_launch.ts';
import { syncTriggerProvider } from '../../core/outbox/queue_sync_op.ts';
import { signedInSessionProvider } from '../../core/session/account_session.ts';
import { selectedProfileIdProvider } from '../../core/session/selected_profile_id.ts';
import type { UserScope } from '../../core/session/user_scope.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { localSettingsStoreProvider } from '../../core/settings/local_settings_store.ts';
import { createWorkQueue } from '../../core/storage/work_queue.ts';
import { clearSavedScrollOffsets } from '../../orvy_design/layout/saved_scroll_offsets.ts';
import {
  AsyncNotifier,
  asyncNotifierProvider,
  AsyncValue,
  provider,
  type Reader,
} from '../../platform/providers/providers.ts';
import { accountBootstrapProvider } from '../auth/account_bootstrap.ts';
import { sourceRefreshRequestProvider } from '../auth/source_refresh_request.ts';
import { runPausedProvider } from '../sync/run_paused.ts';
import { startupProfileSyncProvider } from '../sync/startup_profile_sync.ts';
import { confirmedProfileProvider, isProfileRefusal } from './confirmed_profile.ts';
import { endPlaybackProvider } from './end_playback.ts';
import { fetchProfileBootstrap, selectRemoteProfile } from './fetch_profile_bootstrap.ts';
import type { Profile } from './profile.ts';
import { profileListProvider } from './profile_list.ts';
import { localProfileSession, type ProfileSession } from './read_profile_session.ts';
import { rememberedProfileStoreProvider } from './remembered_profile_store.ts';

const PATIENCE_MS = 5000;

/** A profile that is to be used, and why the backend didn't open it, if so. */
interface Loaded {
  readonly session: ProfileSession;
  readonly error?: unknown;
}

export interface SelectProfileOptions {
  readonly pin?: string;
  /** Brings the profile up to date also when that was done before. */
  readonly forceStartupSync?: boolean;
  /** Keeps the profile in use where the new one isn't there yet. */
  readonly signal?: AbortSignal;
}

/** The profile that the app runs for. Its changes come one after the other, or the backend would run for another. */
export class ProfileSessionNotifier extends AsyncNotifier<ProfileSession | undefined> {
  private readonly runInTurn = createWorkQueue();
  /** Aborted when the account's session ends. */
  private life = new AbortController();

  build(): ProfileSession | undefined {
    const { refusedProfiles } = this.ref.watch(confirmedProfileProvider);
    this.ref.onDispose(refusedProfiles.listen((profileId) => this.closeRefused(profileId)));
    return undefined;
  }

  /** Ends when the profile is in use. Fails when neither the backend nor this device can open it. */
  select(profileId: string, options: SelectProfileOptions = {}): Promise<void> {
    const { signal } = this.life;
    return this.runInTurn(async () => {
      const runPaused = this.ref.read(runPausedProvider);
      const { session, error } = await runPaused(() => this.open(profileId, options, signal));
      const startupSync = this.ref.read(startupProfileSyncProvider.notifier);
      if (error !== undefined) startupSync.markFailed(session, error);
      else void startupSync.run(session, { force: options.forceStartupSync });
    });
  }

  /** Loads the data of the profile in use anew. */
  refreshBootstrap(): Promise<void> {
    const { signal } = this.life;
    return this.runInTurn(async () => {
      const { ref } = this;
      const startupSync = ref.read(startupProfileSyncProvider.notifier);
      const profileId = ref.read(selectedProfileIdProvider);
      if (profileId === undefined) {
        this.state = AsyncValue.data(undefined);
        startupSync.reset();
        return;
      }
      const { session, error } = await this.load(profileId, signal, () =>
        this.fetchData(profileId, signal),
      );
      this.state = AsyncValue.data(session);
      if (error !== undefined) startupSync.markFailed(session, error);
      else void startupSync.run(session, { force: true });
    });
  }

  /** The same where this device lost them: ends when they are here again, and fails without the backend. */
  async restoreData(): Promise<void> {
    const { signal } = this.life;
    const sync = await this.runInTurn(async () => {
      const { ref } = this;
      const profileId = ref.read(selectedProfileIdProvider);
      if (profileId === undefined) return undefined;
      const session = await this.fetchData(profileId, signal);
      signal.throwIfAborted();
      this.state = AsyncValue.data(session);
      // Whoever chooses another profile doesn't wait for its end.
      return { end: ref.read(startupProfileSyncProvider.notifier).run(session, { force: true }) };
    });
    await sync?.end;
  }

  /** For the end of the account's session. */
  clear(): void {
    this.life.abort(new Error('The session ended'));
    this.life = new AbortController();
    this.ref.read(confirmedProfileProvider).forget();
    this.close();
  }

  private close(): void {
    this.ref.read(selectedProfileIdProvider.notifier).select(undefined);
    this.state = AsyncValue.data(undefined);
    this.ref.read(startupProfileSyncProvider.notifier).reset();
  }

  /** Only the backend knows the PINs, so what this device opened alone was a guess. */
  private closeRefused(profileId: string): void {
    const { ref } = this;
    const isInUse = this.state.value?.profile.id === profileId;
    if (!isInUse || ref.read(confirmedProfileProvider).hasAccepted(profileId)) return;
    ref.read(endPlaybackProvider)();
    // The list that this device has is older than the refusal.
    ref.invalidate(accountBootstrapProvider);
    this.close();
  }

  private async open(
    profileId: string,
    { pin, signal: wish }: SelectProfileOptions,
    signal: AbortSignal,
  ): Promise<Loaded> {
    const { ref } = this;
    const { value: account } = ref.read(signedInSessionProvider);
    const isAway = account?.offline && !(account.restoredFromDevice && pin?.trim());
    const wanted = wish ? AbortSignal.any([signal, wish]) : signal;
    const loaded = await this.load(profileId, wanted, async () => {
      if (isAway) throw new ServerUnreachableAtLaunch();
      return this.openRemotely(profileId, pin, wanted);
    });
    if (isProfileRefusal(loaded.error)) throw loaded.error;
    if (account?.user.id) await prepareDevice(ref, { accountId: account.user.id, profileId });
    signal.throwIfAborted();
    clearSavedScrollOffsets();
    const lastId = ref.read(selectedProfileIdProvider);
    if (lastId !== undefined && lastId !== profileId) {
      // Its own lease ends, and nobody goes on with what may be hidden from them.
      ref.read(endPlaybackProvider)();
      if (loaded.error !== undefined) ref.read(confirmedProfileProvider).forgetAccepted();
    }
    // In one turn, and the session first: the app must not open before its start-up sync.
    this.state = AsyncValue.data(loaded.session);
    ref.read(selectedProfileIdProvider.notifier).select(profileId);
    return loaded;
  }

  private async openRemotely(
    profileId: string,
    pin: string | undefined,
    signal: AbortSignal,
  ): Promise<ProfileSession> {
    const { ref } = this;
    const silence = new AbortController();
    // What the last profile sent has had its time already. The choice goes on by itself.
    const isSilent = ref.read(confirmedProfileProvider).isAwaitingWrites(profileId);
    // Whoever went on after a sign-in without the account's answer needn't wait for that of a known profile.
    const isImpatient =
      (isSilent || ref.read(sourceRefreshRequestProvider) > 0) &&
      this.openLocally(profileId) !== undefined;
    const stopTimer = isImpatient
      ? ref.read(timerProvider)(isSilent ? 0 : PATIENCE_MS, () => silence.abort())
      : undefined;
    try {
      const end = AbortSignal.any([signal, silence.signal]);
      return await selectRemoteProfile(ref, profileId, { pin, signal: end });
    } finally {
      stopTimer?.();
    }
  }

  /** What the backend sends, or else what this device knows beside the reason. */
  private async load(
    profileId: string,
    signal: AbortSignal,
    ask: () => Promise<ProfileSession>,
  ): Promise<Loaded> {
    try {
      signal.throwIfAborted();
      return { session: await ask() };
    } catch (error) {
      signal.throwIfAborted();
      const session = this.openLocally(profileId);
      if (!session) throw error;
      return { session, error };
    }
  }

  /** What is changed meanwhile waits: data that are older than its answer would undo it. */
  private async fetchData(profileId: string, signal: AbortSignal): Promise<ProfileSession> {
    const { ref } = this;
    try {
      return await ref.read(runPausedProvider)(() => fetchProfileBootstrap(ref, profileId, signal));
    } catch (error) {
      // No sync follows that would take it along.
      ref.read(syncTriggerProvider).send();
      throw error;
    }
  }

  private openLocally(profileId: string): ProfileSession | undefined {
    const current = this.state.value;
    if (current?.profile.id === profileId) return current;
    const profile = this.ref.read(profileListProvider).find(({ id }) => id === profileId);
    const isOpen = profile?.isProtected === false;
    const mayOpen = isOpen && !this.ref.read(confirmedProfileProvider).needsPin(profileId);
    return mayOpen ? localProfileSession(profile) : undefined;
  }
}

export const profileSessionProvider = asyncNotifierProvider(ProfileSessionNotifier);

/** The profile in use as it is shown: its data and when it was selected are no news here. */
export const activeProfileProvider = provider<Profile | undefined>((ref) =>
  ref.watch(
    profileSessionProvider,
    ({ value }) => value && { ...value.profile, lastSelectedAt: undefined },
  ),
);

/** What this device keeps for each profile, before the profile comes into use. */
async function prepareDevice(providers: Reader, scope: UserScope): Promise<void> {
  const { accountId, profileId } = scope;
  await providers.read(rememberedProfileStoreProvider).saveLast(accountId, profileId);
  if (!(await providers.read(localSettingsStoreProvider).changeProfile(scope))) return;
  providers.invalidate(appSettingsProvider);
  await providers.read(appSettingsProvider.future);
}
