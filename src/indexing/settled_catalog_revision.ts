import { Notifier, notifierProvider } from '../platform/providers/providers.ts';
import { catalogRevisionProvider } from '../sources/progress/catalog_revision.ts';
import { sourceIndexingCoordinatorProvider } from './source_indexing_coordinator.ts';

/** Rises once after a row of runs, for those to whom each single one would be too often. */
export class SettledCatalogRevision extends Notifier<number> {
  private generation = 0;

  build(): number {
    this.ref.listen(catalogRevisionProvider, () => void this.settle());
    return 0;
  }

  private async settle(): Promise<void> {
    const generation = ++this.generation;
    await this.ref.read(sourceIndexingCoordinatorProvider).idle();
    if (generation === this.generation) this.state++;
  }
}

export const settledCatalogRevisionProvider = notifierProvider(SettledCatalogRevision);
