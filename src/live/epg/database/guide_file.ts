import { SharedDatabase } from '../../../core/storage/shared_database.ts';
import type { Database } from '../../../platform/database/database.ts';
import { isHostFailure } from '../../../platform/host/errors.ts';
import type { Host } from '../../../platform/host/host.ts';
import type { Job } from '../../../platform/jobs/job.ts';
import { runJob, type RunJobOptions } from '../../../platform/jobs/run_job.ts';
import { Broadcast } from '../../../platform/streams/broadcast.ts';
import {
  guideDatabasePath,
  guideFolder,
  type GuideStorage,
  openGuideDatabase,
} from './guide_database.ts';

export interface GuideFileOptions extends GuideStorage {
  readonly host: Pick<Host, 'databases' | 'files' | 'jobs'>;
}

/** The file with all guides. The app has one handle on it, and each job one of its own. */
export class GuideFile {
  /** Tells that a damaged file was begun anew: all guides are to be downloaded again. */
  readonly restarts = new Broadcast();
  private readonly shared: SharedDatabase;
  private isMending = false;

  constructor(private readonly options: GuideFileOptions) {
    this.shared = new SharedDatabase(() => openGuideDatabase(options, () => void this.mend()));
  }

  /** Every use of the file asks for it anew. */
  open(): Promise<Database> {
    return this.shared.open();
  }

  async runJob<Request, Progress, Result>(
    job: Job<Request & { readonly databasePath: string }, Progress, Result>,
    request: Request,
    options?: RunJobOptions<Progress>,
  ): Promise<Result> {
    // It makes the file where there is none.
    await this.open();
    const databasePath = guideDatabasePath(await guideFolder(this.options));
    try {
      return await runJob(this.options.host, job, { ...request, databasePath }, options);
    } catch (error) {
      if (isHostFailure(error, 'DATABASE_DAMAGED')) void this.mend();
      throw error;
    }
  }

  /** With its folder; the next use begins a new one. */
  async delete(): Promise<void> {
    await this.shared.close();
    const folder = await guideFolder(this.options);
    await this.options.host.databases.delete(guideDatabasePath(folder));
    await this.options.host.files.delete(folder);
  }

  /** A little damage would fail every refresh for ever. */
  private async mend(): Promise<void> {
    if (this.isMending) return;
    this.isMending = true;
    try {
      const path = guideDatabasePath(await guideFolder(this.options));
      if ((await this.options.host.databases.setAside(path)) === undefined) return;
      await this.shared.close();
      this.restarts.send();
    } finally {
      this.isMending = false;
    }
  }
}
