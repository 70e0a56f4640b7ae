import { sourceIndexingCoordinatorProvider } from '../../indexing/source_indexing_coordinator.ts';
import { provider, type Reader } from '../../platform/providers/providers.ts';
import type { SourceRecord } from '../../sources/records/source_record.ts';
import { mergeRemoteSources } from '../../sources/store/merge_remote_sources.ts';
import { sourcesNotifierProvider } from '../../sources/store/sources_notifier.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { sourceRefreshRequestProvider } from './source_refresh_request.ts';

/** Gives guide pins without a source the one that their channel's id names. */
export type RunPinSourceBackfill = () => Promise<void>;

/** Silent by itself: the TV guide puts its own here. */
export const runPinSourceBackfillProvider = provider<RunPinSourceBackfill>(
  () => async () => undefined,
);

/** Makes the device's list follow the account's, which was asked for at that time. */
export async function adoptAccountSources(
  providers: Reader,
  accountId: string,
  remote: readonly SourceRecord[],
  askedAt: Date,
): Promise<void> {
  const sources = providers.read(sourcesRepositoryProvider);
  const isNewSignIn = providers.read(sourceRefreshRequestProvider.notifier).consume();
  // An empty list may be one that was left out. Where all were deleted, the next sync tells it.
  if (remote.length > 0) {
    await sources.replaceRecords(accountId, (stored) =>
      mergeRemoteSources(stored, remote, askedAt),
    );
  }
  await providers.read(runPinSourceBackfillProvider)();
  if (isNewSignIn) {
    const coordinator = providers.read(sourceIndexingCoordinatorProvider);
    for (const { id, isActive } of await sources.listSources()) {
      if (isActive) coordinator.scheduleSync(id, { force: true });
    }
  }
  providers.invalidate(sourcesNotifierProvider);
}
