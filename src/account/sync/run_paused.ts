import { provider } from '../../platform/providers/providers.ts';
import { syncEngineProvider } from './sync_engine_provider.ts';

/**
 * Does the work while no sync cycle runs: what a cycle before it still brings is dropped. For changes
 * of who is signed in or which profile is selected.
 */
export type RunPaused = <T>(work: () => Promise<T>) => Promise<T>;

export const runPausedProvider = provider<RunPaused>(
  (ref) => (work) => ref.read(syncEngineProvider).runPaused(work),
);
