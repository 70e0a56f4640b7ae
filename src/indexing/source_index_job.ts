/*
 * Takes a source through one indexing run and turns the outcome into a record state, a retry and
 * sometimes a notice. The record is marked as syncing, a worker reads the source, and then a
 * result goes to `end`, an error to `fail`, and an abort to a short clean-up. All three save
 * through `saveIfWanted`, which looks at the stored record and not at the copy the run began with,
 * as the source may have been removed meanwhile. Catalogue listeners are told before the record is
 * saved.
 */
import { searchIndexRepositoryProvider } from '../catalog/search_index/search_index_providers.ts';
import { AnalyticsEvent } from '../core/analytics/analytics_event.ts';
import { analyticsServiceProvider } from '../core/analytics/analytics_service.ts';
import { clockProvider } from '../core/environment/clock.ts';
import { appSurfaceOf } from '../core/environment/surface_detection.ts';
import { appNotificationsProvider } from '../core/notifications/app_notification_queue.ts';
import { applicationSupportPathProvider } from '../core/storage/application_support_path.ts';
import { nameKeptChannels } from '../live/channels/name_kept_channels.ts';
import { isHostFailure } from '../platform/host/errors.ts';
import type { Reader } from '../platform/providers/providers.ts';
import type { SourceRequestOptions } from '../sources/adapters/source_request_options.ts';
import { reportSourceFailure } from '../sources/errors/report_source_failure.ts';
import { shortErrorText } from '../sources/errors/short_error_text.ts';
import { showSourceErrorNotification } from '../sources/errors/show_source_error_notification.ts';
import { sourceErrorCodeFor } from '../sources/errors/source_error_code_for.ts';
import { sourceIssueSeenProvider } from '../sources/problems/source_issue_seen.ts';
import { indexingProgressProvider } from '../sources/progress/indexing_progress.ts';
import type { SourceIndexState } from '../sources/records/source_index_state.ts';
import { SourceKind } from '../sources/records/source_kind.ts';
import { SourceRecord } from '../sources/records/source_record.ts';
import type { DamagedCatalogues } from './damaged_catalogues.ts';
import { indexingWorkerRunnerProvider } from './indexing_worker_runner.ts';
import type { IndexJobResult } from './reading/index_source_job.ts';
import { forgetSourceIndex, saveSourceState, tellIndexChanged } from './source_index_state.ts';
import type { SyncRetries } from './sync_retries.ts';

/** Reads one source in the background, and keeps on its record what came of it. */
export class SourceIndexJob {
  constructor(
    private readonly providers: Reader,
    private readonly retries: SyncRetries,
    private readonly damagedCatalogues: Pick<DamagedCatalogues, 'beginAnew'>,
  ) {}

  /** Fails when the source failed and nothing of it can be searched. An aborted run leaves no verdict. */
  async run(
    source: SourceRecord,
    options: SourceRequestOptions,
    signal: AbortSignal,
  ): Promise<void> {
    // Also wipes the error of the run before. This stands outside the `try`, so a failed save goes
    // straight to the caller, with no verdict and no retry.
    await saveSourceState(this.providers, source.id, (record) =>
      withIndexState(record, 'syncing', undefined),
    );
    try {
      await nameKeptChannels(this.providers, source.id);
      const result = await this.readSource(source, options, signal);
      // What it brought may be of an account that was changed meanwhile.
      signal.throwIfAborted();
      await this.end(source, result);
    } catch (error) {
      if (signal.aborted) {
        // It may have written something before it heard of its end.
        tellIndexChanged(this.providers);
        // The edit changes nothing, so a source that is still active keeps its 'syncing' state.
        // The call is made for its other half: a removed source loses what this run wrote.
        await this.saveIfWanted(source.id, (record) => record);
      }
      // After an abort the caller gets the reason of the signal, not the error that came of it.
      // Without an abort this line does nothing and `fail` decides.
      signal.throwIfAborted();
      await this.fail(source, error);
    }
  }

  private async readSource(
    source: SourceRecord,
    { userAgent, timeoutMs }: SourceRequestOptions,
    signal: AbortSignal,
  ): Promise<IndexJobResult> {
    const { id, name, type, configValues } = source;
    const progress = this.providers.read(indexingProgressProvider.notifier);
    const runWorker = this.providers.read(indexingWorkerRunnerProvider);
    const request = {
      appSupportPath: await this.providers.read(applicationSupportPathProvider)(),
      sourceId: id,
      sourceName: name,
      sourceKind: type,
      configValues,
      userAgent,
      timeoutMs,
      outdatedLists: SourceRecord.outdatedLists(source),
    };
    const read = (): Promise<IndexJobResult> =>
      runWorker(
        request,
        ({ liveChannels, titles }) => progress.set(id, { channels: liveChannels, titles }),
        signal,
      );
    try {
      // The `await` is needed: with a bare `return` a rejection would pass by the `catch`, and
      // `finally` would clear the progress while the worker still reads.
      return await read();
    } catch (error) {
      const isDamage = isHostFailure(error, 'DATABASE_DAMAGED');
      // Damage is answered with one more read, and only if the catalogues could be begun anew. The
      // second read is outside the `try` block, so damage met again ends the run as a failure.
      if (!isDamage || !(await this.damagedCatalogues.beginAnew())) throw error;
      return await read();
    } finally {
      progress.clearSource(id);
    }
  }

  private async end({ id, type }: SourceRecord, result: IndexJobResult): Promise<void> {
    const { titles, movies, series, liveChannels, unread, partialErrorCode } = result;
    tellIndexChanged(this.providers);
    this.providers.read(analyticsServiceProvider).trackEvent(indexCompleted(type, result));
    // A list that was not read gets no count, which keeps it apart from one that was read and is
    // empty. With `unread` holding 'liveChannels', `liveCount` is undefined although
    // `liveChannels` may be 0.
    const outcome = {
      time: this.providers.read(clockProvider)().toISOString(),
      isEmpty: titles + liveChannels === 0,
      liveCount: unread.includes('liveChannels') ? undefined : liveChannels,
      movieCount: unread.includes('movies') ? undefined : movies,
      seriesCount: unread.includes('series') ? undefined : series,
      partialError: partialErrorCode,
    };
    const isWanted = await this.saveIfWanted(id, (record) =>
      SourceRecord.afterIndexSuccess(record, outcome),
    );
    if (!isWanted) return;
    // A partial result is saved like a success but still gets a retry; only a full one ends the
    // row of retries.
    if (partialErrorCode === undefined) this.retries.clear(id);
    else this.retries.schedule(id, partialErrorCode);
  }

  private async fail(source: SourceRecord, error: unknown): Promise<void> {
    const { id, name, type } = source;
    const index = this.providers.read(searchIndexRepositoryProvider);
    // An index that can't be asked counts as empty. The state is then 'error' and the failure
    // reaches the caller, instead of being passed over as 'stale'.
    const hasEntries = await index.hasEntries(id).catch(() => false);
    const code = sourceErrorCodeFor(error, type);
    reportSourceFailure({ operation: 'index', kind: type, code, detail: shortErrorText(error) });
    const isWanted = await this.saveIfWanted(id, (record) =>
      withIndexState(record, hasEntries ? 'stale' : 'error', code),
    );
    if (!isWanted) return;
    // The retry is planned before the early return, so a source with old entries is tried again
    // too, though its failure stays quiet.
    const isNews = this.retries.schedule(id, code);
    if (hasEntries) return;
    // The seen issues are read only if `schedule` called this news. A TV gets no notice, but the
    // error is thrown there as well.
    if (isNews && !(await this.isSeen(source, code)) && appSurfaceOf(this.providers) !== 'tv') {
      const notices = this.providers.read(appNotificationsProvider.notifier);
      showSourceErrorNotification(notices, { code, sourceId: id, sourceName: name });
    }
    throw error;
  }

  /** A source that was deleted or switched off during the run must not come back. */
  private async saveIfWanted(
    sourceId: string,
    edit: (record: SourceRecord) => SourceRecord,
  ): Promise<boolean> {
    const saved = await saveSourceState(this.providers, sourceId, (record) =>
      record.isActive ? edit(record) : record,
    );
    // `saved` is undefined for a deleted source and inactive for one switched off; both lose their
    // retries and their rows.
    if (saved?.isActive) return true;
    this.retries.clear(sourceId);
    await forgetSourceIndex(this.providers, sourceId);
    return false;
  }

  private async isSeen(source: SourceRecord, code: string): Promise<boolean> {
    const seen = await this.providers.read(sourceIssueSeenProvider.future);
    // Builds the record this failure would leave, so that its key can be compared with the one
    // kept when the issue was seen. A failure with another key counts as unseen.
    const failed = withIndexState(source, 'error', code);
    return seen.get(source.id) === SourceRecord.indexFailureKey(failed);
  }
}

/** The episodes of an Xtream source have a state of their own. */
function withIndexState(
  record: SourceRecord,
  indexState: SourceIndexState,
  error: string | undefined,
): SourceRecord {
  const changed = { ...record, indexState, lastIndexError: error };
  if (record.type !== SourceKind.xtream) return changed;
  // Both states move together, from 'syncing' to 'stale' or 'error'. The time of the last episode
  // index goes only when a run begins; for other states the spread of `false` adds nothing.
  return {
    ...changed,
    episodeIndexState: indexState,
    lastEpisodeIndexError: error,
    ...(indexState === 'syncing' && { lastEpisodeIndexedAt: undefined }),
  };
}

function indexCompleted(
  kind: SourceKind,
  { titles, liveChannels }: IndexJobResult,
): AnalyticsEvent {
  // With 5 titles the detail is empty, with 0 titles and 11 channels it is ':live_only', and with
  // neither ':empty'. Channels beside titles are not mentioned.
  const detail = titles > 0 ? '' : liveChannels > 0 ? ':live_only' : ':empty';
  return new AnalyticsEvent('source', 'index_completed', kind + detail, titles);
}
