import type { StartupProfileSyncStatus } from '../../app/enumerations/app.ts';
import { Notifier, notifierProvider } from '../../platform/providers/providers.ts';

/** How far the active profile's data are brought up to date. */
export interface StartupProfileSyncState {
  readonly status: StartupProfileSyncStatus;
  /** The id of the profile that the run belongs to. */
  readonly profileKey?: string;
  readonly errorCode?: string;
}

export class StartupProfileSyncNotifier extends Notifier<StartupProfileSyncState> {
  build(): StartupProfileSyncState {
    return { status: 'idle' };
  }
}

export const startupProfileSyncProvider = notifierProvider(StartupProfileSyncNotifier);
