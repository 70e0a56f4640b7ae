import { Notifier, notifierProvider, provider } from '../../platform/providers/providers.ts';
import type { SyncRunOptions } from './sync_engine.ts';
import { syncEngineProvider } from './sync_engine_provider.ts';

export type RunSyncEngine = (options: SyncRunOptions) => Promise<void>;

/** Ends with the cycle that brings everything up to date, well or not. */
export const syncEngineRunProvider = provider<RunSyncEngine>(
  (ref) => (options) => ref.read(syncEngineProvider).run(options),
);

/** Whether a synchronisation that the app asked for is running. */
export class SyncRunnerNotifier extends Notifier<boolean> {
  build(): boolean {
    return false;
  }

  /** Does nothing while a run is on its way. It never fails. */
  async runNow(options: SyncRunOptions): Promise<void> {
    if (this.state) return;
    this.state = true;
    try {
      await this.ref.read(syncEngineRunProvider)(options);
    } catch (error) {
      console.error('[Orvy][sync] run failed:', error);
    } finally {
      this.state = false;
    }
  }
}

export const syncRunnerProvider = notifierProvider(SyncRunnerNotifier);
