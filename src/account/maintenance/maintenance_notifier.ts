import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';
import { reportHandledError } from '../../core/reporting/report_handled_error.ts';
import { Notifier, notifierProvider, type Reader } from '../../platform/providers/providers.ts';

export const MaintenanceOutcome = enumeration('MaintenanceOutcome', [
  'success',
  /** The local data are reset; the account's come back when the backend does. */
  'offline',
  'failed',
]);
export type MaintenanceOutcome = ValueOf<typeof MaintenanceOutcome>;

type Work = (providers: Reader) => Promise<MaintenanceOutcome>;

/** Whether local data are being reset or rebuilt: one at a time. */
export class MaintenanceNotifier extends Notifier<boolean> {
  build(): boolean {
    return false;
  }

  /** Deletes what this device keeps, then reads the account's data and the catalogues anew. */
  resetLocalData(): Promise<MaintenanceOutcome> {
    return this.runAlone('maintenance_reset', 'Reset local data failed', async (providers) => {
      const { resetLocalData } = await import('./reset_local_data.ts');
      return resetLocalData(providers);
    });
  }

  /** Reads all sources anew. */
  rebuildCatalogue(): Promise<MaintenanceOutcome> {
    const message = 'Rebuild catalogue & search index failed';
    return this.runAlone('maintenance_rebuild', message, async (providers) => {
      const { rebuildCatalogue } = await import('./rebuild_catalogue.ts');
      await rebuildCatalogue(providers);
      return 'success';
    });
  }

  private async runAlone(origin: string, message: string, work: Work): Promise<MaintenanceOutcome> {
    if (this.state) return 'failed';
    this.state = true;
    try {
      return await work(this.ref);
    } catch (error) {
      reportHandledError(error, { message, tags: { error_origin: origin } });
      return 'failed';
    } finally {
      this.state = false;
    }
  }
}

export const maintenanceProvider = notifierProvider(MaintenanceNotifier);
