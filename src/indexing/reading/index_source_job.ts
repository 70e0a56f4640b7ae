/*
 * Reads a source into the title index and the live catalogue, and reports counts, skipped titles
 * and lists that could not be read. The job opens both databases, picks a reader by the kind of
 * the source and closes them whatever happens. A playlist is read once and feeds both databases; a
 * panel is read list by list. Both readers write through sinks that count into the shared totals,
 * and these in turn decide whether an empty list may lose its old rows. A second pass over the
 * languages follows once the titles are in place.
 */
import { languageSecondPass } from '../../catalog/search_index/maintenance/relabel_languages.ts';
import {
  SearchIndexRepository,
  type SearchIndexSink,
} from '../../catalog/search_index/search_index_repository.ts';
import { classifySourceError } from '../../core/errors/classify_source_error.ts';
import { guardStorageCall } from '../../core/storage/guard_storage_call.ts';
import type { SourceDatabaseAccess } from '../../core/storage/source_database/source_database.ts';
import { LiveCatalogDb, type LiveChannelSink } from '../../live/catalog/live_catalog_db.ts';
import type { Host } from '../../platform/host/host.ts';
import type { HostHttp } from '../../platform/host/http.ts';
import { defineJob } from '../../platform/jobs/job.ts';
import { jobsInPlace } from '../../platform/jobs/jobs_in_place.ts';
import { importM3uCatalog } from '../../sources/m3u/catalog/import_m3u_catalog.ts';
import type { IndexedList } from '../../sources/records/indexed_list.ts';
import type { SourceConfig } from '../../sources/records/source_config.ts';
import { SourceKind } from '../../sources/records/source_kind.ts';
import { xtreamJsonList } from '../../sources/xtream/client/read_list.ts';
import { XtreamCatalogReader } from '../../sources/xtream/xtream_catalog_reader.ts';
import { type IndexCounts, type IndexingProgressMessage, IndexTotals } from './index_totals.ts';
import { keepGroups } from './keep_groups.ts';
import { replaceLists, type SourceList, type UnreadLists } from './replace_lists.ts';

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
  /** See `SourceRecord.outdatedLists`. */
  readonly outdatedLists?: readonly IndexedList[];
}

export interface IndexJobResult extends IndexCounts, UnreadLists {
  /** Titles that nothing could be made of. */
  readonly skipped: number;
}

/**
 * What the readers and their helpers share during one job. The totals change while lists are read,
 * so areGone has to be asked after the reading and not ahead of it.
 */
interface IndexRun {
  readonly host: Host;
  readonly request: IndexJobRequest;
  readonly index: SearchIndexRepository;
  readonly catalog: LiveCatalogDb;
  readonly totals: IndexTotals;
  /** Whether the old rows of a list are gone of which the source has none now; else it has trouble. */
  readonly areGone: (list: IndexedList) => boolean;
}

/**
 * The counts are left out because the job takes them from the totals at the end.
 */
type Outcome = Omit<IndexJobResult, keyof IndexCounts>;

/** A source of any other kind holds nothing that could be indexed. */
const READERS: Readonly<Record<SourceKind, (run: IndexRun) => Promise<Outcome>>> = {
  [SourceKind.xtream]: indexXtreamSource,
  [SourceKind.m3u]: indexM3uSource,
};

/** Reads all that a source holds into the databases that people search and zap through. */
export const indexSourceJob = defineJob(
  'index-source',
  async (
    device: Host,
    request: IndexJobRequest,
    progress: (message: IndexingProgressMessage) => void,
  ): Promise<IndexJobResult> => {
    const host = givingWay(device);
    const access: SourceDatabaseAccess = {
      host,
      supportPath: async () => request.appSupportPath,
      whenDamaged: 'fail',
    };
    const index = new SearchIndexRepository(access);
    const catalog = new LiveCatalogDb(access);
    const totals = new IndexTotals(request.sourceId, progress);
    // The fallback is for a kind that the table lacks at run time: it writes nothing, so the
    // stored rows stay.
    const read = READERS[request.sourceKind] ?? (async () => ({ skipped: 0, unread: [] }));
    try {
      const { outdatedLists = [] } = request;
      // A list that is marked as outdated loses its old rows only if the source gave something in
      // this run. If films are marked but nothing at all was counted, the answer is false.
      const areGone = (list: IndexedList): boolean => outdatedLists.includes(list) && totals.hasAny;
      const run = { host, request, index, catalog, totals, areGone };
      const outcome = await guardStorageCall(() => read(run));
      return { ...totals.counts, ...outcome };
    } finally {
      // Both closes are waited for, and one that is rejected does not take the place of the result
      // or of the error from the reading.
      await Promise.allSettled([index.close(), catalog.close()]);
    }
  },
);

/** Where people wait for a source nothing plays, so that it comes at once. */
function givingWay(host: Host): Host {
  // The flag comes after the spread, so it holds whatever the request itself says.
  const send: HostHttp['send'] = (request, signal) =>
    host.http.send({ ...request, givesWay: true }, signal);
  return { ...host, http: { send } };
}

/** Both catalogues change only after the whole playlist was read. */
async function indexM3uSource(run: IndexRun): Promise<Outcome> {
  const { host, request, index, catalog, totals, areGone } = run;
  const { sourceId } = request;
  let skipped = 0;
  let unread: UnreadLists = { unread: [] };
  /** A playlist that lost all of its channels, or all titles, keeps the old ones; the rest is new. */
  const keepOld = (old: UnreadLists) => (error: unknown) => {
    // Only the one expected code is forgiven, and only if something was read. A playlist of films
    // without channels ends with NO_CHANNELS and goes on; one that holds neither fails as a whole,
    // as does any other error.
    if (!totals.hasAny || classifySourceError(error) !== old.partialErrorCode) throw error;
    unread = old;
  };
  // Takes the two sinks one after the other, because each database hands out its own within its
  // own replacement. So one pass over the playlist can fill both.
  const readAll = (writeEntries: SearchIndexSink) => async (writeChannels: LiveChannelSink) => {
    skipped = await importM3uCatalog(host.http, request.configValues, request, {
      onEntries: entryWriter(run, writeEntries),
      onChannels: channelWriter(run, writeChannels),
    });
  };
  // The missing channels are caught in here, inside the staging of the titles. Caught further out,
  // they would end that staging as well, and the new titles would be lost.
  const replaceChannels = (writeEntries: SearchIndexSink): Promise<void> =>
    catalog
      .replaceSourceChannels(readAll(writeEntries), sourceId, () => areGone('liveChannels'))
      .catch(keepOld({ unread: ['liveChannels'], partialErrorCode: 'NO_CHANNELS' }));
  // The titles of a playlist are staged together, without a part, so the mark on the movies
  // decides for the series too.
  await index
    .stageAndReplace(sourceId, replaceChannels, { areGone: () => areGone('movies') })
    .catch(keepOld({ unread: ['movies', 'series'], partialErrorCode: 'NO_TITLES' }));
  // Works on the stored titles, so it has to come after the replacement: a group without a mark
  // can get its language from the others.
  await languageSecondPass(index, sourceId);
  return { skipped, ...unread };
}

async function indexXtreamSource(run: IndexRun): Promise<Outcome> {
  const { host, request, index, catalog, totals, areGone } = run;
  const { sourceId, configValues } = request;
  // This job has its own place to run already, so the lists are parsed here and not in a further
  // job.
  const jobs = jobsInPlace(host, [xtreamJsonList]);
  const panel = new XtreamCatalogReader({ http: host.http, jobs }, configValues, request);
  let skipped = 0;
  const titleList = (
    name: string,
    count: 'movies' | 'series',
    read: (write: SearchIndexSink) => Promise<number>,
  ): SourceList => ({
    name,
    count,
    replace: (isKnown) =>
      index.stageAndReplace(
        sourceId,
        async (write) => {
          // Nothing is fetched for a list that is not known. The stage stays empty, and areGone
          // decides about the old rows.
          if (!isKnown) return;
          const isOutdated = request.outdatedLists?.includes(count);
          // The old sum is taken before the await, so it adds up only while the lists are read one
          // after another. An outdated list is written without keepGroups; the counting wraps both
          // ways alike.
          skipped += await read(entryWriter(run, isOutdated ? write : keepGroups(index, write)));
        },
        { part: count, areGone: () => areGone(count) },
      ),
  });
  const lists: SourceList[] = [
    titleList('Film', 'movies', (write) => panel.readFilms(write)),
    // Before the series: a panel may be silent about its titles alone.
    {
      name: 'Live',
      count: 'liveChannels',
      replace: (isKnown) =>
        catalog.replaceSourceChannels(
          async (write) => {
            if (!isKnown) return;
            // Asked before the first new channel is written, so the answer is about the rows of
            // the last reading.
            const before = await catalog.panelBefore(sourceId, panel.baseUrl);
            await panel.readChannels(channelWriter(run, write), before);
          },
          sourceId,
          () => areGone('liveChannels'),
        ),
    },
    titleList('Series', 'series', (write) => panel.readSeries(write)),
  ];
  // The order of the lists counts here, and what the panel did with one bears on the next.
  const unread = await replaceLists(sourceId, lists, {
    totals,
    // A function, not a value: the panel may fall silent while its lists are read.
    isSilent: () => panel.isSilent,
    accountRefusal: () => panel.accountRefusal(),
    // Rows in either database are enough; the catalogue is asked only if the index has none.
    isStored: async () =>
      (await index.hasEntries(sourceId)) || (await catalog.hasChannels([sourceId])),
  });
  await languageSecondPass(index, sourceId);
  return { skipped, ...unread };
}

function entryWriter({ totals }: IndexRun, write: SearchIndexSink): SearchIndexSink {
  return async (entries) => {
    // Counted before the write and reported after it, so the progress is sent once the sink has
    // taken the batch. If the write fails, the batch stays counted but no message follows.
    totals.countEntries(entries);
    await write(entries);
    totals.sendProgress();
  };
}

/**
 * The counterpart for channels, with the same order of steps. Both add to the same totals, so
 * channels alone are enough for hasAny.
 */
function channelWriter({ totals }: IndexRun, write: LiveChannelSink): LiveChannelSink {
  return async (channels) => {
    totals.countChannels(channels);
    await write(channels);
    totals.sendProgress();
  };
}
