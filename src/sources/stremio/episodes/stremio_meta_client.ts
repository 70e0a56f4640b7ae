import type { Clock } from '../../../app/environment/clock.ts';
import type { Host } from '../../../platform/host/host.ts';
import { runJob } from '../../../platform/jobs/run_job.ts';
import { stremioSeriesVideos } from './read_series_videos.ts';
import type { StremioVideo } from './stremio_video.ts';

const KEEP_MS = 12 * 60 * 60 * 1000;
const KEEP_FAILURE_MS = 5 * 60 * 1000;

type SeriesVideos = readonly StremioVideo[] | undefined;

interface KnownVideos {
  readonly videos: SeriesVideos;
  readonly expiresAtMs: number;
}

/** Asks the public catalogue for the episodes of series. */
export class StremioMetaClient {
  private readonly known = new Map<string, KnownVideos>();
  private readonly requests = new Map<string, Promise<SeriesVideos>>();

  constructor(
    /** Without the "/" at its end; when empty nobody is asked. */
    readonly baseUrl: string,
    private readonly host: Pick<Host, 'jobs'>,
    private readonly clock: Clock = () => new Date(),
  ) {}

  /** None when the catalogue can't be read; it isn't asked again for some minutes. */
  async videosFor(seriesId: string, userAgent: string): Promise<SeriesVideos> {
    if (this.baseUrl === '') return undefined;
    const known = this.known.get(seriesId);
    if (known && this.clock().getTime() < known.expiresAtMs) return known.videos;
    const running = this.requests.get(seriesId);
    if (running) return running;
    const request = this.ask(seriesId, userAgent);
    this.requests.set(seriesId, request);
    try {
      return await request;
    } finally {
      this.requests.delete(seriesId);
    }
  }

  private async ask(seriesId: string, userAgent: string): Promise<SeriesVideos> {
    const url = `${this.baseUrl}/meta/series/${encodeURIComponent(seriesId)}.json`;
    const videos = await runJob(this.host, stremioSeriesVideos, { url, userAgent }).catch(
      // Without it an episode keeps the numbers it has.
      () => undefined,
    );
    const keepMs = videos ? KEEP_MS : KEEP_FAILURE_MS;
    this.known.set(seriesId, { videos, expiresAtMs: this.clock().getTime() + keepMs });
    return videos;
  }
}
