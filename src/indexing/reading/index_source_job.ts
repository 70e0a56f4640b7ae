import { languageSecondPass } from '../../catalog/search_index/maintenance/relabel_languages.ts';
import {
  SearchIndexRepository,
  type SearchIndexSink,
} from '../../catalog/search_index/search_index_repository.ts';
import { classifySourceError } from '../../core/errors/classify_source_error.ts';
import { guardStorageCall } from '../../core/storage/guard_storage_call.ts';
import type { SourceDatabaseAccess } from '../../core/storage/source_database/source_database.ts';
import { EmptyLiveIndexReplaceException } from '../../live/catalog/empty_live_index_replace_exception.ts';
import { LiveCatalogDb, type LiveChannelSink } from '../../live/catalog/live_catalog_db.ts';
import { isHostFailure } from '../../platform/host/errors.ts';
import type { Host } from '../../platform/host/host.ts';
import { defineJob } from '../../platform/jobs/job.ts';
import { jobsInPlace } from '../../platform/jobs/jobs_in_place.ts';
import { shortErrorText } from '../../sources/errors/short_error_text.ts';
import type { SourceConfig } from '../../sources/records/source_config.ts';
import { SourceKind } from '../../sources/records/source_kind.ts';
import { xtreamJsonList } from '../../sources/xtream/client/read_list.ts';
import { XtreamSourceAdapter } from '../../sources/xtream/xtream_source_adapter.ts';
import { importM3uCatalog } from './import_m3u_catalog.ts';
import { type IndexingProgressMessage, IndexTotals } from './index_totals.ts';

export interface IndexJobRequest {
  /** The folder of the databases. */
  readonly appSupportPath: string;
  readonly sourceId: string;
  readonly sourceName: string;
  readonly sourceKind: SourceKind;
  readonly configValues: SourceConfig;
  readonly userAgent: string;
  /** For each waiting step of a request. */
  readonly timeoutMs: number;
}

export interface IndexJobResult {
  /** All that was written of them, whatever the kind. */
  readonly titles: number;
  readonly movies: number;
  readonly series: number;
  /** Titles that nothing could be made of. */
  readonly skipped: number;
  readonly liveChannels: number;
  /** Why the live channels failed, while the titles are indexed. */
  readonly liveErrorCode?: string;
}

interface IndexRun {
  readonly host: Host;
  readonly request: IndexJobRequest;
  readonly index: SearchIndexRepository;
  readonly catalog: LiveCatalogDb;
  readonly totals: IndexTotals;
}

type Outcome = Pick<IndexJobResult, 'skipped' | 'liveErrorCode'>;

/** A source of any other kind holds nothing that could be indexed. */
const READERS: Readonly<Record<SourceKind, (run: IndexRun) => Promise<Outcome>>> = {
  [SourceKind.xtream]: indexXtreamSource,
  [SourceKind.m3u]: indexM3uSource,
};

/** Reads all that a source holds into the databases that people search and zap through. */
export const indexSourceJob = defineJob(
  'index-source',
  async (
    host: Host,
    request: IndexJobRequest,
    progress: (message: IndexingProgressMessage) => void,
  ): Promise<IndexJobResult> => {
    const access: SourceDatabaseAccess = {
      host,
      supportPath: async () => request.appSupportPath,
      whenDamaged: 'fail',
    };
    const index = new SearchIndexRepository(access);
    const catalog = new LiveCatalogDb(access);
    const totals = new IndexTotals(request.sourceId, progress);
    const read = READERS[request.sourceKind] ?? (async () => ({ skipped: 0 }));
    try {
      const run = { host, request, index, catalog, totals };
      const outcome = await guardStorageCall(() => read(run));
      const { titles, movies, series, liveChannels } = totals;
      return { titles, movies, series, liveChannels, ...outcome };
    } finally {
      await Promise.allSettled([index.close(), catalog.close()]);
    }
  },
);

/** Both catalogues change only after the whole playlist was read. */
async function indexM3uSource(run: IndexRun): Promise<Outcome> {
  const { host, request, index, catalog, totals } = run;
  const { sourceId } = request;
  let skipped = 0;
  let liveErrorCode: string | undefined;
  await index.stageAndReplace(sourceId, async (writeEntries) => {
    const replacing = catalog.replaceSourceChannels(async (writeChannels) => {
      skipped = await importM3uCatalog(host.http, request.configValues, request, {
        onEntries: entryWriter(run, writeEntries),
        onChannels: channelWriter(run, writeChannels),
      });
    }, sourceId);
    await replacing.catch((error: unknown) => {
      // Its titles are new all the same.
      if (!(error instanceof EmptyLiveIndexReplaceException) || totals.titles === 0) throw error;
      liveErrorCode = classifySourceError(error);
    });
  });
  await languageSecondPass(index, sourceId);
  return { skipped, liveErrorCode };
}

/** The titles stay when the live channels fail. */
async function indexXtreamSource(run: IndexRun): Promise<Outcome> {
  const { host, request, index, catalog } = run;
  const { sourceId, configValues } = request;
  const adapter = new XtreamSourceAdapter({
    http: host.http,
    jobs: jobsInPlace(host, [xtreamJsonList]),
  });
  const onProgress = (): void => undefined;
  let skipped = 0;
  await index.stageAndReplace(sourceId, async (write) => {
    const receiver = { onBatch: entryWriter(run, write), onProgress };
    skipped = await adapter.indexTitles(configValues, request, receiver, sourceId);
  });
  await languageSecondPass(index, sourceId);
  try {
    await catalog.replaceSourceChannels(
      (write) =>
        adapter.indexLiveCatalog(configValues, request, {
          onBatch: channelWriter(run, write),
          onProgress,
        }),
      sourceId,
    );
    return { skipped };
  } catch (error) {
    if (isHostFailure(error, 'DATABASE_DAMAGED')) throw error;
    const text = shortErrorText(error);
    console.log(`[Orvy] Live index failed for ${sourceId} in isolate: ${text}`);
    return { skipped, liveErrorCode: classifySourceError(error) };
  }
}

function entryWriter({ totals }: IndexRun, write: SearchIndexSink): SearchIndexSink {
  return async (entries) => {
    totals.countEntries(entries);
    await write(entries);
    totals.sendProgress();
  };
}

function channelWriter({ totals }: IndexRun, write: LiveChannelSink): LiveChannelSink {
  return async (channels) => {
    totals.liveChannels += channels.length;
    await write(channels);
    totals.sendProgress();
  };
}
