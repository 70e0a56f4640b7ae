/*
 * Runs guide refreshes in turn, shares one that is already under way, and can cancel them.
 * `fetchGuide` finds or starts a refresh, `fetchAndStoreGuide` does the work when its turn comes,
 * and the outcome ends up in `epg_meta`. The set of running refreshes ties this together: sharing
 * looks into it and `cancel` empties it. The start time identifies a refresh in the database, so
 * the same value has to reach the job and the clean-up.
 */
import type { Clock } from '../../../core/environment/clock.ts';
import { errorText } from '../../../core/errors/error_text.ts';
import type { HostHttp } from '../../../platform/host/http.ts';
import { deleteGuideRows } from '../database/delete_guide_rows.ts';
import type { GuideFile } from '../database/guide_file.ts';
import type { EpgGuideTarget } from '../guides/epg_guide_target.ts';
import { downloadGuideStreaming } from './download_guide_streaming.ts';
import { fetchGuideDocument } from './fetch_guide_document.ts';
import type { GuideJobResult, GuideProgress } from './guide_job.ts';
import { parseGuideDocument } from './parse_guide_document.ts';
import { recordGuideTruncation } from './record_guide_truncation.ts';

export interface GuideRefreshRequest {
  readonly target: Pick<EpgGuideTarget, 'id' | 'url'>;
  readonly userAgent: string;
  readonly onProgress?: (progress: GuideProgress) => void;
}

interface GuideRefreshesOptions {
  readonly http: HostHttp;
  readonly clock: Clock;
  readonly file: GuideFile;
  readonly onStored: () => void;
  /** Starts the work when all that was asked for before has ended. */
  readonly runInTurn: (work: () => Promise<void>) => Promise<void>;
}

interface RunningGuide {
  readonly guideId: string;
  readonly address: string;
}

interface RunningRefresh extends RunningGuide {
  readonly ended: Promise<void>;
  readonly abort: AbortController;
}

/** Downloads guides into the database, one at a time. */
export class GuideRefreshes {
  /**
   * Holds refreshes from the moment they are asked for, so those still waiting for their turn can
   * be shared and cancelled too.
   */
  private readonly running = new Set<RunningRefresh>();

  constructor(private readonly options: GuideRefreshesOptions) {}

  async fetchGuide(request: GuideRefreshRequest): Promise<void> {
    const startedAt = this.options.clock();
    const { ended, abort } = this.runGuideRefresh(request, startedAt);
    try {
      await ended;
    } catch (error) {
      // A cancelled refresh isn't a failure of the guide and leaves no error in its row. Callers
      // who share a failed refresh each record it, with the time of their own request.
      if (!abort.signal.aborted) await this.recordGuideFailure(request.target.id, error, startedAt);
      throw error;
    }
  }

  /** Ends the refreshes that aren't wanted, which then leave nothing behind. */
  cancel(isWanted: (guide: RunningGuide) => boolean = () => false): void {
    for (const refresh of this.running) {
      if (isWanted(refresh)) continue;
      // Taken out before it has ended, so that a request made right after the cancelling starts
      // anew instead of joining a refresh that is bound to fail.
      this.running.delete(refresh);
      refresh.abort.abort();
    }
  }

  /** Whoever asks while a guide is being refreshed shares that refresh, if it asks the same address. */
  private runGuideRefresh(request: GuideRefreshRequest, startedAt: Date): RunningRefresh {
    const { id: guideId, url } = request.target;
    const address = String(url);
    for (const refresh of this.running) {
      // The same guide with a changed address gets a refresh of its own. Whoever joins here gets
      // the outcome, but the work goes on with the `userAgent` and `onProgress` of the first
      // request.
      if (refresh.guideId === guideId && refresh.address === address) return refresh;
    }
    const abort = new AbortController();
    const ended = this.options.runInTurn(() =>
      this.fetchAndStoreGuide(request, startedAt, abort.signal),
    );
    const started = { guideId, address, ended, abort };
    this.running.add(started);
    const forget = (): boolean => this.running.delete(started);
    // Handles both outcomes, so this side promise doesn't reject by itself; callers see the
    // failure through `ended`. It removes this very object, and so leaves a newer refresh of the
    // same guide alone.
    ended.then(forget, forget);
    return started;
  }

  private async fetchAndStoreGuide(
    request: GuideRefreshRequest,
    startedAt: Date,
    signal: AbortSignal,
  ): Promise<void> {
    // Cancelled while it waited: nothing has been fetched or stored, and being outside the `try`
    // it skips the clean-up.
    signal.throwIfAborted();
    const { file, onStored } = this.options;
    const guideId = request.target.id;
    try {
      const { droppedCount } = await this.runGuideJob(request, startedAt, signal);
      // The job can succeed although the signal was aborted meanwhile. Throwing here leads into
      // the clean-up below, and `onStored` isn't called.
      signal.throwIfAborted();
      recordGuideTruncation(guideId, droppedCount);
      onStored();
    } catch (error) {
      if (!signal.aborted) throw error;
      // It may have been stored before the job heard of its end.
      const database = await file.open();
      await database.transaction(async (transaction) => {
        const stored = await transaction.query(
          'SELECT 1 FROM epg_meta WHERE guide_id = ? AND last_attempt_at_utc = ?',
          [guideId, startedAt.toISOString()],
        );
        // Rows are deleted only if they carry the start time of this refresh. Data from an earlier
        // one has another time and stays.
        if (stored.length > 0) await deleteGuideRows(transaction, guideId);
      });
      // Callers get the reason of the cancelling, whatever error the job ended with.
      throw signal.reason;
    }
  }

  private async runGuideJob(
    { target, userAgent, onProgress }: GuideRefreshRequest,
    startedAt: Date,
    signal: AbortSignal,
  ): Promise<GuideJobResult> {
    const { http, file } = this.options;
    const address = String(target.url);
    const request = { guideId: target.id, address, fetchedAtMs: startedAt.getTime() };
    // Web addresses are fetched and parsed inside the job. Others are fetched here as a whole,
    // only their parsing is a job, and no progress is told.
    if (target.url.scheme === 'http' || target.url.scheme === 'https') {
      const download = { ...request, userAgent };
      return file.runJob(downloadGuideStreaming, download, { signal, onProgress });
    }
    const text = await fetchGuideDocument(http, address, userAgent, signal);
    return file.runJob(parseGuideDocument, { ...request, text }, { signal });
  }

  /** What is stored stays, with the time it is from. */
  private async recordGuideFailure(guideId: string, error: unknown, at: Date): Promise<void> {
    const database = await this.options.file.open();
    // A guide that was never stored gets a row with an empty `updated_at_utc`, which `emptySince`
    // in the storing job passes over. For a known guide only the two attempt columns change.
    await database.execute(
      `INSERT INTO epg_meta (guide_id, updated_at_utc, last_attempt_at_utc, last_error)
       VALUES (?, '', ?, ?)
       ON CONFLICT (guide_id) DO UPDATE SET
         last_attempt_at_utc = excluded.last_attempt_at_utc, last_error = excluded.last_error`,
      [guideId, at.toISOString(), errorText(error)],
    );
  }
}
