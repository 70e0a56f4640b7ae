import { provider } from '../../platform/providers/providers.ts';
import { profileSettingsCopyProvider } from '../profiles/profile_settings_copy.ts';
import { syncEngineProvider } from './sync_engine_provider.ts';

/**
 * Does the work while no sync cycle runs and nothing is on its way: what a cycle before it still brings
 * is dropped. For changes of who is signed in or which profile is selected, and for reading its data anew.
 */
export type RunPaused = <T>(work: () => Promise<T>) => Promise<T>;

export const runPausedProvider = provider<RunPaused>(
  (ref) => (work) =>
    ref.read(syncEngineProvider).runPaused(async () => {
      await ref.read(profileSettingsCopyProvider).endSending();
      return work();
    }),
);
