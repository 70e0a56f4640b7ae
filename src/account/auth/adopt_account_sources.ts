import { clockProvider } from '../../core/environment/clock.ts';
import { syncQueueStoreProvider } from '../../core/outbox/sync_queue_store.ts';
import { signedInSessionProvider } from '../../core/session/account_session.ts';
import { userScopeReaderProvider } from '../../core/session/user_scope.ts';
import { sourceIndexingCoordinatorProvider } from '../../indexing/source_indexing_coordinator.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import type { SourceRecord } from '../../sources/records/source_record.ts';
import { mergeRemoteSources } from '../../sources/store/merge_remote_sources.ts';
import { sourcesNotifierProvider } from '../../sources/store/sources_notifier.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { runPinSourceBackfill } from '../../watch_state/run_pin_source_backfill.ts';
import { queueDeletionsOfWaiting } from '../sync/queue_unsent_ops.ts';
import { sourceRefreshRequestProvider } from './source_refresh_request.ts';

/**
 * Makes the device's list follow the account's, which was asked for at that time. Answers whether it does: of an
 * account that was left meanwhile nothing comes back here, and a sync that ended meanwhile knows more.
 */
export async function adoptAccountSources(
  providers: Reader,
  accountId: string,
  remote: readonly SourceRecord[],
  askedAt: Date,
): Promise<boolean> {
  const sources = providers.read(sourcesRepositoryProvider);
  const isSignedIn = () => providers.read(signedInSessionProvider).value?.user.id === accountId;
  const isOvertaken = await hasSyncedSince(providers, askedAt);
  const isNewSignIn = providers.read(sourceRefreshRequestProvider) > 0;
  // An empty list may be one that was left out. Where all were deleted, the next sync tells it.
  if (remote.length > 0 && !isOvertaken) {
    // The next profile in use takes them over.
    await queueDeletionsOfWaiting(providers, { accountId, profileId: '' });
    await sources.replaceRecords(accountId, (stored) =>
      isSignedIn()
        ? mergeRemoteSources(stored, remote, { askedAt, isNewSignIn })
        : { records: stored, changes: [] },
    );
  }
  if (!isSignedIn()) return false;
  if (isNewSignIn && !isOvertaken) {
    providers.read(sourceRefreshRequestProvider.notifier).consume();
    const coordinator = providers.read(sourceIndexingCoordinatorProvider);
    for (const { id, isActive } of await sources.listSources()) {
      // Those that are new here are being read already.
      if (isActive) coordinator.scheduleSync(id, { force: true, once: true });
    }
  }
  await runPinSourceBackfill(providers);
  providers.invalidate(sourcesNotifierProvider);
  return !isOvertaken;
}

/** Then this device knows of changes that the list may not have. */
async function hasSyncedSince(providers: Reader, time: Date): Promise<boolean> {
  const scope = await providers.read(userScopeReaderProvider)();
  const syncedAt = scope && (await providers.read(syncQueueStoreProvider).lastSyncTime(scope));
  // A clock that was ahead once leaves a time that is still to come.
  const now = providers.read(clockProvider)();
  return syncedAt !== undefined && syncedAt > time && syncedAt <= now;
}
