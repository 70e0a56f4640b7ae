import { httpClientProvider } from '../../core/backend/http_client.ts';
import { type Clock, clockProvider } from '../../core/environment/clock.ts';
import { hostProvider } from '../../core/environment/host_provider.ts';
import { applicationSupportPathProvider } from '../../core/storage/application_support_path.ts';
import { SharedDatabase } from '../../core/storage/shared_database.ts';
import type { Database } from '../../platform/database/database.ts';
import { readText } from '../../platform/database/row_readers.ts';
import type { Host } from '../../platform/host/host.ts';
import type { HostHttp } from '../../platform/host/http.ts';
import { provider } from '../../platform/providers/providers.ts';
import { deleteGuideRows } from './database/delete_guide_rows.ts';
import {
  guideDatabasePath,
  guideFolder,
  type GuideStorage,
  openGuideDatabase,
} from './database/guide_database.ts';
import { GuideCaches } from './guide_caches.ts';
import { GuideRefreshes, type GuideRefreshRequest } from './import/guide_refreshes.ts';

interface EpgRepositoryOptions extends GuideStorage {
  readonly host: Pick<Host, 'databases' | 'files' | 'jobs'>;
  readonly http: HostHttp;
  readonly clock: Clock;
}

/** The one owner of the guides' database. */
export class EpgRepository {
  private readonly file: SharedDatabase;
  private readonly caches = new GuideCaches();
  private readonly refreshes: GuideRefreshes;
  private lastWork: Promise<unknown> = Promise.resolve();

  constructor(private readonly options: EpgRepositoryOptions) {
    this.file = new SharedDatabase(() => openGuideDatabase(options));
    this.refreshes = new GuideRefreshes({
      ...options,
      file: this.file,
      folder: () => guideFolder(options),
      caches: this.caches,
      runInTurn: (work) => this.runInTurn(work),
    });
  }

  /** The open database: every use of the file asks for it anew. */
  database(): Promise<Database> {
    return this.file.open();
  }

  /** Replaces what is stored of a guide by what its server has now. A failure is recorded with the guide. */
  fetchGuide(request: GuideRefreshRequest): Promise<void> {
    return this.refreshes.fetchGuide(request);
  }

  /** For long work on the file: each waits for all before it, whether they succeed or not. */
  runInTurn<Result>(work: () => Promise<Result>): Promise<Result> {
    const result = this.lastWork.then(work);
    this.lastWork = result.catch(() => undefined);
    return result;
  }

  async deleteGuide(guideId: string): Promise<void> {
    // It would bring the guide back.
    this.refreshes.cancel(guideId);
    this.forgetGuideCaches(guideId);
    const database = await this.database();
    await database.transaction((transaction) => deleteGuideRows(transaction, guideId));
  }

  async deleteGuidesExcept(guideIds: ReadonlySet<string>): Promise<void> {
    const database = await this.database();
    const rows = await database.query('SELECT guide_id FROM epg_meta');
    for (const row of rows) {
      const guideId = readText(row, 'guide_id');
      if (guideId !== undefined && !guideIds.has(guideId)) await this.deleteGuide(guideId);
    }
  }

  forgetGuideCaches(guideId: string): void {
    this.caches.forget(guideId);
  }

  /** Deletes all guides with their file; the next use begins a new one. */
  reset(): Promise<void> {
    this.refreshes.cancelAll();
    return this.runInTurn(async () => {
      this.caches.clear();
      await this.file.close();
      const folder = await guideFolder(this.options);
      await this.options.host.databases.delete(guideDatabasePath(folder));
      await this.options.host.files.delete(folder);
    });
  }
}

export const epgRepositoryProvider = provider(
  (ref) =>
    new EpgRepository({
      host: ref.watch(hostProvider),
      http: ref.watch(httpClientProvider),
      supportPath: ref.watch(applicationSupportPathProvider),
      clock: ref.watch(clockProvider),
    }),
);
