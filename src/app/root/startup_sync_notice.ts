import { accountSessionProvider } from '../../account/auth/account_session.ts';
import {
  startupProfileSyncProvider,
  type StartupProfileSyncState,
} from '../../account/sync/startup_profile_sync.ts';
import { appNotificationsProvider } from '../../core/notifications/app_notification_queue.ts';
import { provider } from '../../platform/providers/providers.ts';

const SHOWN_MS = 7000;

/** Tells people that a profile could not be brought up to date: once for each reason, until it works again. */
export const startupSyncNoticeProvider = provider<void>((ref) => {
  let lastFailure: string | undefined;
  const tell = (state: StartupProfileSyncState): void => {
    const { status, profileKey, errorCode = 'unknown' } = state;
    if (status === 'idle' || status === 'ready') lastFailure = undefined;
    if (status !== 'failedUsable' || profileKey === undefined) return;
    const failure = `${profileKey}:${errorCode}`;
    if (failure === lastFailure || ref.read(accountSessionProvider).value?.offline) return;
    lastFailure = failure;
    ref.read(appNotificationsProvider.notifier).show({
      id: 'startup-profile-sync-failed',
      kind: 'error',
      durationMs: SHOWN_MS,
      titleBuilder: ({ activity }) => activity.accountSyncUnavailable,
      messageBuilder: ({ activity }) => activity.accountSyncUnavailableMessage,
    });
  };
  // It may have failed before the tasks of the start were there to listen.
  ref.listen(startupProfileSyncProvider, tell, { immediate: true });
});
