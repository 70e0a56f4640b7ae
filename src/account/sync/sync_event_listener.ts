/*
 * Keeps an event stream open while a profile is in use, and asks the engine for an unforced cycle
 * at each bump, so a bump during the pause after a failure starts none.
 */
import { timerProvider } from '../../core/environment/timer.ts';
import { provider } from '../../platform/providers/providers.ts';
import { syncApiProvider } from './sync_api.ts';
import { syncEngineProvider } from './sync_engine_provider.ts';
import { SyncEventStream } from './sync_event_stream.ts';
import { syncScopeProvider } from './sync_scope.ts';

/** Brings the profile in use up to date as soon as another device changed something. */
export const syncEventListenerProvider = provider((ref) => {
  if (!ref.watch(syncScopeProvider)) return;
  const engine = ref.watch(syncEngineProvider);
  const stream = new SyncEventStream({
    api: ref.watch(syncApiProvider),
    startTimer: ref.watch(timerProvider),
  });
  // Aborting closes the connection or cuts short the wait for the next one; otherwise the old loop
  // would go on beside its successor.
  const life = new AbortController();
  ref.onDispose(() => life.abort());
  void stream.listen(() => void engine.run({ force: false }), life.signal);
});
