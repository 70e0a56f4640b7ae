/*
 * Gives the source page its actions as functions that return nothing to wait for. They hand their
 * promise to run, which shows a failure in the snack bar, so the page needn't catch anything
 * itself. From the record only the id and the name are taken; whether the source is still active
 * is read again from the store when a sync is asked for.
 */
import { useTexts } from '../../../core/texts/use_texts.ts';
import { switchSource } from '../../../indexing/editing/switch_source.ts';
import { setSingleDevicePlayback } from '../../../indexing/editing/update_source.ts';
import { guideRefreshCoordinatorProvider } from '../../../indexing/guides/guide_refresh_coordinator.ts';
import { deleteSource } from '../../../indexing/refresh/change_source.ts';
import { sourceIndexingCoordinatorProvider } from '../../../indexing/source_indexing_coordinator.ts';
import { askToConfirm } from '../../../orvy_design/dialogs/show_dialog.tsx';
import { useErrorSnackBar } from '../../../orvy_design/pages/use_error_snack_bar.ts';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import type { Reader } from '../../../platform/providers/providers.ts';
import { useProviders } from '../../../platform/providers/react.tsx';
import type { SourceRecord } from '../../../sources/records/source_record.ts';
import { sourcesNotifierProvider } from '../../../sources/store/sources_notifier.ts';
import { sourcesRepositoryProvider } from '../../../sources/store/sources_repository.ts';

/** What people do with a source on its page. What fails says so, as long as the page is there. */
export function useSourceDetailsActions({ id, name }: SourceRecord) {
  const { sourcePages: words } = useTexts();
  const router = useRouter();
  const providers = useProviders();
  const showErrorSnackBar = useErrorSnackBar();
  const run = (work: Promise<unknown>): void => void work.catch(showErrorSnackBar);

  const askAndDelete = async (): Promise<void> => {
    const isConfirmed = await askToConfirm(router, {
      title: words.deleteQuestion,
      message: words.deleteMessage(name),
      confirmLabel: words.delete,
      tone: 'destructive',
    });
    // Saying no is no failure: the promise ends normally and no snack bar appears.
    if (!isConfirmed) return;
    await deleteSource(providers, id);
    // Deleting takes time, and people may have moved on meanwhile. The router is asked after the
    // wait, so that they are led to the list only from a page that still belongs to this source.
    const isStillHere = router.state.pathParameters['id'] === id;
    if (isStillHere) router.go('/settings/sources');
  };
  return {
    setActive: (wanted: boolean) => run(switchSource(providers, id, wanted)),
    setSingleDevice: (wanted: boolean) => run(setSingleDevicePlayback(providers, id, wanted)),
    syncCatalog: () => run(syncCatalog(providers, id)),
    refreshGuide: () =>
      run(providers.read(guideRefreshCoordinatorProvider).refreshGuide(id, { force: true })),
    delete: () => run(askAndDelete()),
  };
}

/** Reads a source anew, unless it was switched off meanwhile. */
async function syncCatalog(providers: Reader, sourceId: string): Promise<void> {
  // The record that the page was drawn with may be out of date by the time of the tap.
  const source = await providers.read(sourcesRepositoryProvider).findById(sourceId);
  // Also ends here when the source has been deleted, since there is no record then.
  if (!source?.isActive) return;
  // The sync isn't awaited. The action ends once the list is reloaded, so run hears of a failed
  // reload but not, through this promise, of how the index went.
  providers.read(sourceIndexingCoordinatorProvider).scheduleSync(sourceId, { force: true });
  await providers.read(sourcesNotifierProvider.notifier).reloadList();
}
