import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';
import { errorText } from '../../core/errors/error_text.ts';
import { reportHandledError } from '../../core/reporting/report_handled_error.ts';
import { userScopeReaderProvider } from '../../core/session/user_scope.ts';
import { Notifier, notifierProvider } from '../../platform/providers/providers.ts';
import type { ProfileSession } from '../profiles/read_profile_session.ts';
import { applyProfileSession } from './apply_profile_session.ts';
import { queueForgottenOpsProvider } from './queue_unsent_ops.ts';
import { requeueLegacyWritesProvider } from './requeue_legacy_writes.ts';
import { syncEngineRunProvider } from './sync_runner.ts';

export const StartupProfileSyncStatus = enumeration('StartupProfileSyncStatus', [
  'idle',
  'syncing',
  'ready',
  'failedUsable',
]);
export type StartupProfileSyncStatus = ValueOf<typeof StartupProfileSyncStatus>;

/** How far the active profile's data are brought up to date. */
export interface StartupProfileSyncState {
  readonly status: StartupProfileSyncStatus;
  /** The id of the profile that the run belongs to. */
  readonly profileKey?: string;
  readonly errorCode?: string;
}

interface Run {
  readonly profileId: string;
  readonly end: Promise<void>;
}

/** Brings a profile up to date when it comes into use. The app opens when this has ended, well or not. */
export class StartupProfileSyncNotifier extends Notifier<StartupProfileSyncState> {
  private running?: Run;
  private lastRun = 0;

  build(): StartupProfileSyncState {
    return { status: 'idle' };
  }

  /** Once for each profile unless forced; a run that is under way is joined. It never fails. */
  async run(session: ProfileSession, { force = false } = {}): Promise<void> {
    const { profile } = session;
    const { status, profileKey } = this.state;
    const hasEnded = status === 'ready' || status === 'failedUsable';
    if (!force && profileKey === profile.id && hasEnded) return;
    if (this.running?.profileId !== profile.id) {
      this.forgetRun();
      this.state = { status: 'syncing', profileKey: profile.id };
      this.running = { profileId: profile.id, end: this.sync(session, this.lastRun) };
    }
    await this.running.end;
  }

  markFailed({ profile }: ProfileSession, error: unknown): void {
    this.forgetRun();
    this.state = failed(profile.id, error);
  }

  reset(): void {
    this.forgetRun();
    this.state = { status: 'idle' };
  }

  private async sync(session: ProfileSession, run: number): Promise<void> {
    const profileId = session.profile.id;
    let end: StartupProfileSyncState = { status: 'ready', profileKey: profileId };
    try {
      await this.takeSteps(session, () => run === this.lastRun);
    } catch (error) {
      end = failed(profileId, error);
      reportHandledError(new Error(end.errorCode), {
        message: 'Startup profile sync failed',
        tags: { error_origin: 'startup_profile_sync', profile_id: profileId },
      });
    }
    // The end of an older run must not hide how far the newer one is.
    if (run !== this.lastRun) return;
    this.running = undefined;
    this.state = end;
  }

  private async takeSteps(session: ProfileSession, isWanted: () => boolean): Promise<void> {
    const { ref } = this;
    const scope = await ref.read(userScopeReaderProvider)();
    if (!scope || scope.profileId !== session.profile.id) return;
    // First: what the backend never heard of must not give way to what it sent.
    await ref.read(requeueLegacyWritesProvider)(scope);
    await applyProfileSession(ref, { session, scope, isWanted });
    ref.invalidate(queueForgottenOpsProvider);
    if (isWanted()) await ref.read(syncEngineRunProvider)({ force: true });
  }

  private forgetRun(): void {
    this.lastRun++;
    this.running = undefined;
  }
}

export const startupProfileSyncProvider = notifierProvider(StartupProfileSyncNotifier);

function failed(profileId: string, error: unknown): StartupProfileSyncState {
  const errorCode = errorText(error).trim() || 'unknown_startup_sync_error';
  return { status: 'failedUsable', profileKey: profileId, errorCode };
}
