import { searchIndexRepositoryProvider } from '../catalog/search_index/search_index_providers.ts';
import { reportHandledError } from '../core/reporting/report_handled_error.ts';
import { liveCatalogDbProvider } from '../live/catalog/live_catalog_db_provider.ts';
import type { Reader } from '../platform/providers/providers.ts';
import { tellIndexChanged } from './source_index_state.ts';

/**
 * The search index and the live catalogue hold only what can be read again, so a damaged file is begun
 * anew. That must not happen while a run writes to it.
 */
export class DamagedCatalogues {
  private isSuspected = false;
  private readonly ends: readonly (() => void)[];

  constructor(
    private readonly providers: Reader,
    private readonly readAgain: () => void,
  ) {
    this.ends = this.files().map(({ damages }) =>
      damages.listen(() => {
        this.isSuspected = true;
        readAgain();
      }),
    );
  }

  /** To be awaited before each run: it renames the files in which somebody met damage since the last one. */
  async settle(): Promise<void> {
    if (this.isSuspected) await this.beginAnew();
  }

  /** Answers whether a file was damaged. Then all sources are read again. */
  async beginAnew(): Promise<boolean> {
    this.isSuspected = false;
    const areDamaged = await Promise.all(this.files().map((file) => file.setAside()));
    if (!areDamaged.includes(true)) return false;
    reportHandledError(new Error('A damaged catalogue was begun anew'));
    tellIndexChanged(this.providers);
    this.readAgain();
    return true;
  }

  /** Whether a file was begun anew since the source was indexed. */
  async haveLost(sourceId: string): Promise<boolean> {
    const knowing = await Promise.allSettled(this.files().map((file) => file.hasIndexed(sourceId)));
    return knowing.some((answer) => answer.status === 'rejected' || !answer.value);
  }

  dispose(): void {
    for (const end of this.ends) end();
  }

  private files() {
    return [
      this.providers.read(searchIndexRepositoryProvider),
      this.providers.read(liveCatalogDbProvider),
    ];
  }
}
