import { Notifier, notifierProvider } from '../../platform/providers/providers.ts';
import { catalogRevisionProvider } from './catalog_revision.ts';
import { pendingSyncsProvider } from './pending_syncs.ts';

/** Rises once after a row of runs, for those to whom each single one would be too often. */
export class SettledCatalogRevision extends Notifier<number> {
  private hasChanged = false;

  build(): number {
    this.ref.listen(catalogRevisionProvider, () => {
      this.hasChanged = true;
      this.settle();
    });
    // The revision rises while its run still counts as pending.
    this.ref.listen(pendingSyncsProvider, () => this.settle());
    return 0;
  }

  private settle(): void {
    if (!this.hasChanged || this.ref.read(pendingSyncsProvider).size > 0) return;
    this.hasChanged = false;
    this.state++;
  }
}

export const settledCatalogRevisionProvider = notifierProvider(SettledCatalogRevision);
