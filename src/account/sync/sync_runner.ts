import { Notifier, notifierProvider, provider } from '../../platform/providers/providers.ts';

export interface SyncRunOptions {
  /** Also while the engine waits after a failure. */
  readonly force: boolean;
}

export type RunSyncEngine = (options: SyncRunOptions) => Promise<void>;

/** Without an engine there is nothing to bring up to date. */
export const syncEngineRunProvider = provider<RunSyncEngine>(() => async () => undefined);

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
