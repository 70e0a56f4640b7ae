import type { Clock } from '../../../core/environment/clock.ts';
import type { Host } from '../../../platform/host/host.ts';
import { runJob } from '../../../platform/jobs/run_job.ts';
import { RecentAnswers } from '../../adapters/recent_answers.ts';
import { stremioSeriesVideos } from './read_series_videos.ts';
import type { StremioVideo } from './stremio_video.ts';

const TIMEOUT_MS = 3_000;
const KEEP_MS = 12 * 60 * 60 * 1000;
const KEEP_FAILURE_MS = 5 * 60 * 1000;

type SeriesVideos = readonly StremioVideo[] | undefined;

/** Asks the public catalogue for the episodes of series. */
export class StremioMetaClient {
  private readonly answers: RecentAnswers;

  constructor(
    /** Without the "/" at its end; when empty nobody is asked. */
    readonly baseUrl: string,
    private readonly host: Pick<Host, 'jobs'>,
    clock?: Clock,
  ) {
    this.answers = new RecentAnswers(clock);
  }

  /** None when the catalogue can't be read; it isn't asked again for some minutes. */
  async videosFor(seriesId: string, userAgent: string): Promise<SeriesVideos> {
    if (this.baseUrl === '') return undefined;
    return this.answers.get(
      seriesId,
      () => this.ask(seriesId, userAgent),
      (videos) => (videos ? KEEP_MS : KEEP_FAILURE_MS),
    );
  }

  private async ask(seriesId: string, userAgent: string): Promise<SeriesVideos> {
    const url = `${this.baseUrl}/meta/series/${encodeURIComponent(seriesId)}.json`;
    const request = { url, userAgent, timeoutMs: TIMEOUT_MS };
    try {
      return await runJob(this.host, stremioSeriesVideos, request);
    } catch {
      // Without it an episode keeps the numbers it has.
      return undefined;
    }
  }
}
