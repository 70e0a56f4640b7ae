import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';
import { Notifier, notifierProvider } from '../../platform/providers/providers.ts';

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

export class StartupProfileSyncNotifier extends Notifier<StartupProfileSyncState> {
  build(): StartupProfileSyncState {
    return { status: 'idle' };
  }
}

export const startupProfileSyncProvider = notifierProvider(StartupProfileSyncNotifier);
