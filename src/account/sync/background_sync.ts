/*
 * Ties the sync engine to the app for as long as this provider lives. A sync trigger starts an
 * engine run, and the kinds that a run reports as changed are reloaded and then have their titles
 * completed. Titles are also completed once the startup profile sync is ready and when the settled
 * catalog revision changes.
 */
import { syncTriggerProvider } from '../../core/outbox/queue_sync_op.ts';
import { SyncEntity } from '../../core/outbox/sync_entity.ts';
import { reportHandledError } from '../../core/reporting/report_handled_error.ts';
import { appLocaleProvider } from '../../core/texts/app_locale.ts';
import { provider } from '../../platform/providers/providers.ts';
import { settledCatalogRevisionProvider } from '../../sources/progress/settled_catalog_revision.ts';
import { onRemoteKindsApplied } from '../watching/enrich_snapshots.ts';
import { followTitlesLanguage } from '../watching/titles_language.ts';
import { reloadSyncedState } from './reload_synced_state.ts';
import { startupProfileSyncProvider } from './startup_profile_sync.ts';
import { syncEngineProvider } from './sync_engine_provider.ts';

/** Sends each change soon after it was made, and has the app show what other devices changed. */
export const backgroundSyncProvider = provider((ref) => {
  const engine = ref.watch(syncEngineProvider);
  // Nobody waits for this, and a failure is dropped: the next event that calls it tries again.
  const completeTitles = (kinds: ReadonlySet<SyncEntity>) =>
    void onRemoteKindsApplied(ref, kinds).catch(() => undefined);
  // Names both kinds as if they had just changed, since no engine run reported them here.
  const completeAllTitles = () => completeTitles(new Set(['favorite', 'progress']));
  const followLanguage = () => void followTitlesLanguage(ref).catch(() => undefined);
  // The titles' language is followed at each change of this state, even a failed one, but titles
  // are completed only at ready.
  ref.listen(startupProfileSyncProvider, ({ status }) => {
    if (status === 'ready') completeAllTitles();
    followLanguage();
  });
  ref.listen(appLocaleProvider, followLanguage);
  // Some titles only a source can name, and this device may only now have read it.
  ref.listen(settledCatalogRevisionProvider, completeAllTitles);
  const ends = [
    ref.watch(syncTriggerProvider).listen(() => void engine.run({ force: false })),
    engine.changedKinds.listen((kinds) => {
      reloadSyncedState(ref, kinds);
      completeTitles(kinds);
    }),
    engine.rejectedOps.listen(({ entity, action }) =>
      reportHandledError(new Error(`sync op rejected: ${SyncEntity.textOf(entity)}/${action}`), {
        message: 'Sync operation quarantined',
      }),
    ),
  ];
  // The engine and the trigger know nothing of this provider's life. Without this, a rebuild would
  // leave the old listeners beside the new ones, and one trigger would start two runs.
  ref.onDispose(() => {
    for (const end of ends) end();
  });
});
