/*
 * Builds the one engine that syncs the profile in use, and puts the order of work into its steps.
 * A cycle first makes sure that the backend serves the right profile and queues what is still
 * unsent, then pushes and pulls, and sends sources last. `confirmed` ties it together: `prepare`
 * asks it, failures cast doubt on it, and its late answers start another cycle.
 */
import { OrvyApiException } from '../../core/backend/orvy_api_exception.ts';
import { clockProvider } from '../../core/environment/clock.ts';
import { timerProvider } from '../../core/environment/timer.ts';
import { SyncServerFailure } from '../../core/errors/sync_failure.ts';
import { syncQueueStoreProvider } from '../../core/outbox/sync_queue_store.ts';
import { provider, sameValue } from '../../platform/providers/providers.ts';
import { sourceStorageProvider } from '../../sources/store/source_storage.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { accountBootstrapProvider } from '../auth/account_bootstrap.ts';
import { confirmedProfileProvider } from '../profiles/confirmed_profile.ts';
import { profileSettingsCopyProvider } from '../profiles/profile_settings_copy.ts';
import { syncKindHandlersProvider } from './handlers/sync_kind_handlers.ts';
import { queueForgottenOpsProvider } from './queue_unsent_ops.ts';
import { requeueLegacyWritesProvider } from './requeue_legacy_writes.ts';
import { SourceOutbox } from './source_outbox.ts';
import { syncApiProvider } from './sync_api.ts';
import { SyncBackoff } from './sync_backoff.ts';
import { syncChangeApplierProvider } from './sync_change_applier.ts';
import { SyncCycle } from './sync_cycle.ts';
import { SyncEngine } from './sync_engine.ts';
import { SyncPuller } from './sync_puller.ts';
import { SyncPusher } from './sync_pusher.ts';
import { syncScopeProvider } from './sync_scope.ts';

export const syncEngineProvider = provider((ref) => {
  const api = ref.watch(syncApiProvider);
  const queue = ref.watch(syncQueueStoreProvider);
  const clock = ref.watch(clockProvider);
  const confirmed = ref.watch(confirmedProfileProvider);
  const requeueLegacyWrites = ref.watch(requeueLegacyWritesProvider);
  const handlers = ref.watch(syncKindHandlersProvider);
  const storage = ref.watch(sourceStorageProvider);
  const sources = ref.watch(sourcesRepositoryProvider);
  const settingsCopy = ref.watch(profileSettingsCopyProvider);
  const sourceOutbox = new SourceOutbox({ queue, storage, sources, clock });
  const pusher = new SyncPusher({ api, confirmed, queue, handlers, sourceOutbox, clock });
  const puller = new SyncPuller(api, queue, ref.watch(syncChangeApplierProvider));
  const engine = new SyncEngine({
    steps: {
      // The scope is read anew for each cycle and not watched, so a change of profile doesn't by
      // itself replace the engine. Without a scope there is no cycle.
      begin() {
        const scope = ref.read(syncScopeProvider);
        // Compares by value with the scope the cycle began with, so the cycle can tell when
        // another profile has come into use.
        const isInUse = () => sameValue(ref.read(syncScopeProvider), scope);
        return scope && new SyncCycle(scope, queue, isInUse);
      },
      // Ending the cycle isn't a failure here: push and pull are then refused by the cycle itself,
      // and as it is no longer current, the engine neither lengthens the backoff nor calls
      // `onFailure`.
      async prepare(cycle) {
        const { scope, signal } = cycle;
        // The next one begins with the answer to the older choice.
        if (!(await confirmed.ensure(scope.profileId, signal))) return cycle.end();
        // Before anything is read: it would take the place of what the backend never heard of.
        await requeueLegacyWrites(scope);
        await queue.takeOverAccountOps(scope);
        await settingsCopy.noteWaiting(scope);
      },
      // Asked only now, after `prepare` has let `settingsCopy` note what is waiting.
      push: (cycle) => pusher.push(cycle, settingsCopy.isOnItsWay ? ['setting'] : []),
      pull: (cycle, options) => puller.pull(cycle, options),
      async pushLast(cycle) {
        // First: what another device changes until then would be undone.
        await settingsCopy.send(cycle);
        // Comes before `pushSources`, whose result alone goes back to the engine and decides
        // whether it pulls again. If this or the copy fails, the sources aren't sent in this
        // round.
        await ref.read(queueForgottenOpsProvider)(cycle.scope);
        return pusher.pushSources(cycle);
      },
    },
    backoff: new SyncBackoff(clock),
    startTimer: ref.watch(timerProvider),
    onFailure(failure) {
      // A `SyncServerFailure` only wraps what went wrong, so its cause is what gets judged.
      // Failures that don't come from the backend's API change nothing here.
      const error = failure instanceof SyncServerFailure ? failure.cause : failure;
      if (!(error instanceof OrvyApiException)) return;
      // A backend that refuses may have forgotten which profile it serves,
      confirmed.doubt();
      // or have been told by another device to delete it.
      if (error.status && error.status < 500) ref.invalidate(accountBootstrapProvider);
    },
  });
  // Forced, because the failures before such an answer may have left the engine waiting, and an
  // unforced request would then do nothing.
  ref.onDispose(confirmed.lateAnswers.listen(() => void engine.run({ force: true })));
  // Ends and aborts a cycle that is still on its way; later requests to this engine return at
  // once.
  ref.onDispose(() => engine.dispose());
  return engine;
});
