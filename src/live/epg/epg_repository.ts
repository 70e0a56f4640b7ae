import { httpClientProvider } from '../../core/backend/http_client.ts';
import { clockProvider } from '../../core/environment/clock.ts';
import { hostProvider } from '../../core/environment/host_provider.ts';
import { applicationSupportPathProvider } from '../../core/storage/application_support_path.ts';
import { forgetDeletedRows } from '../../core/storage/forget_deleted_rows.ts';
import { createWorkQueue } from '../../core/storage/work_queue.ts';
import type { Database } from '../../platform/database/database.ts';
import { placeholders } from '../../platform/database/placeholders.ts';
import { readText } from '../../platform/database/row_readers.ts';
import type { HostHttp } from '../../platform/host/http.ts';
import { provider } from '../../platform/providers/providers.ts';
import type { Broadcast } from '../../platform/streams/broadcast.ts';
import { deleteGuideRows, deleteProgrammes } from './database/delete_guide_rows.ts';
import { GuideFile, type GuideFileOptions } from './database/guide_file.ts';
import type { EpgChannelRef } from './epg_channel_ref.ts';
import type { EpgNowNext } from './epg_now_next.ts';
import type { EpgProgramme } from './epg_programme.ts';
import type { EpgGuideTarget } from './guides/epg_guide_target.ts';
import { GuideRefreshes, type GuideRefreshRequest } from './import/guide_refreshes.ts';
import { type EpgMatchStats, readEpgMatchStats } from './matching/epg_match_stats.ts';
import { GuideMatching, type GuideMatchingOptions } from './matching/guide_matching.ts';
import { presentBindingsProvider } from './matching/present_bindings.ts';
import type {
  GuideChannelOption,
  SearchGuideChannelsQuery,
} from './matching/search_guide_channels.ts';
import type { AskedGuide } from './matching/stored_guide.ts';
import { type GuideStatus, guideStatusFromRow } from './reading/guide_status.ts';
import { readFirstFound } from './reading/read_first_found.ts';
import { readNowNext } from './reading/read_now_next.ts';
import { readProgrammesInWindow, type TimeWindow } from './reading/read_programmes_in_window.ts';

interface EpgRepositoryOptions extends GuideFileOptions, GuideMatchingOptions {
  readonly http: HostHttp;
}

/** The one owner of the guides' database. */
export class EpgRepository {
  private readonly file: GuideFile;
  private readonly refreshes: GuideRefreshes;
  private readonly matching: GuideMatching;
  /** For long work on the file. */
  private readonly runInTurn = createWorkQueue();
  private totalChannels = 0;

  constructor(private readonly options: EpgRepositoryOptions) {
    this.file = new GuideFile(options);
    this.file.restarts.listen(() => this.matching.forget());
    this.matching = new GuideMatching(this.file, options);
    this.refreshes = new GuideRefreshes({
      ...options,
      file: this.file,
      onStored: () => this.matching.forget(),
      runInTurn: this.runInTurn,
    });
  }

  /** Tells that all guides were lost, and must be downloaded again. */
  get losses(): Broadcast {
    return this.file.restarts;
  }

  /** The open database: every use of the file asks for it anew. */
  database(): Promise<Database> {
    return this.file.open();
  }

  /** Replaces what is stored of a guide by what its server has now. A failure is recorded with the guide. */
  fetchGuide(request: GuideRefreshRequest): Promise<void> {
    return this.refreshes.fetchGuide(request);
  }

  async deleteGuide(guideId: string): Promise<void> {
    // It would bring the guide back.
    this.refreshes.cancel((running) => running.guideId !== guideId);
    const database = await this.database();
    // After a kill it is downloaded again if somebody wants it, and doesn't stay half empty.
    await database.execute(`UPDATE epg_meta SET updated_at_utc = '' WHERE guide_id = ?`, [guideId]);
    await deleteProgrammes(database, guideId, () => forgetDeletedRows(database));
    await database.transaction(async (transaction) => {
      await deleteGuideRows(transaction, guideId);
      // The guide of a source has its id. What its channels found in others is gone with them.
      await transaction.execute('DELETE FROM epg_channel_match WHERE source_id = ?', [guideId]);
    });
    this.matching.forget();
  }

  /** Nobody must wait for the end of a guide that is not wanted any more, or not from there. */
  cancelRefreshesExcept(guides: readonly EpgGuideTarget[]): void {
    this.refreshes.cancel(({ guideId, address }) =>
      guides.some(({ id, url }) => id === guideId && String(url) === address),
    );
  }

  async deleteGuidesExcept(guideIds: ReadonlySet<string>): Promise<void> {
    const database = await this.database();
    const rows = await database.query('SELECT guide_id FROM epg_meta');
    for (const row of rows) {
      const guideId = readText(row, 'guide_id');
      if (guideId !== undefined && !guideIds.has(guideId)) await this.deleteGuide(guideId);
    }
  }

  /** In the order of the guides. */
  async guideStatuses(
    guides: readonly Pick<EpgGuideTarget, 'id' | 'url'>[],
  ): Promise<readonly GuideStatus[]> {
    if (guides.length === 0) return [];
    const database = await this.database();
    const rows = await database.query(
      `SELECT * FROM epg_meta WHERE guide_id IN (${placeholders(guides)})`,
      guides.map(({ id }) => id),
    );
    const now = this.options.clock();
    return guides.map((guide) => {
      const row = rows.find((each) => each['guide_id'] === guide.id);
      return guideStatusFromRow(guide, row, now);
    });
  }

  /** By live channel; those without programmes are left out. */
  async nowNextForChannels(
    channels: readonly EpgChannelRef[],
    guides: readonly AskedGuide[],
    now = this.options.clock(),
  ): Promise<ReadonlyMap<string, EpgNowNext>> {
    if (channels.length === 0 || guides.length === 0) return new Map();
    const database = await this.database();
    const candidates = await this.matching.candidates(guides, channels);
    return readFirstFound(candidates, (found) => readNowNext(database, found, now));
  }

  /** By live channel; those without programmes are left out. */
  async programmesInWindow(
    channels: readonly EpgChannelRef[],
    guides: readonly AskedGuide[],
    window: TimeWindow,
  ): Promise<ReadonlyMap<string, readonly EpgProgramme[]>> {
    if (channels.length === 0 || guides.length === 0 || window.to <= window.from) return new Map();
    const database = await this.database();
    const candidates = await this.matching.candidates(guides, channels);
    return readFirstFound(candidates, (found) => readProgrammesInWindow(database, found, window));
  }

  /** Finds the guide channels of all live channels of these sources anew. */
  matchChannels(
    guides: readonly AskedGuide[],
    sourceIds: readonly string[],
  ): Promise<EpgMatchStats> {
    return this.runInTurn(async () => {
      this.totalChannels = await this.matching.matchAll(guides, sourceIds);
      return this.matchStats();
    });
  }

  async matchStats(): Promise<EpgMatchStats> {
    return readEpgMatchStats(await this.database(), this.totalChannels);
  }

  /** For those who look for a channel's guide by hand. */
  searchGuideChannels(query: SearchGuideChannelsQuery): Promise<readonly GuideChannelOption[]> {
    return this.matching.search(query);
  }

  /** Deletes all guides with their file; the next use begins a new one. */
  reset(): Promise<void> {
    this.refreshes.cancel();
    return this.runInTurn(async () => {
      this.matching.forget();
      await this.file.delete();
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
      bindings: ref.watch(presentBindingsProvider),
    }),
);
