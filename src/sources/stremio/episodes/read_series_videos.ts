import { dropBody, readJson } from '../../../platform/http/read_body.ts';
import { defineJob } from '../../../platform/jobs/job.ts';
import { readVideos } from './stremio_video.ts';

const TIMEOUT_MS = 3_000;

/** Plain data for a job. */
export type SeriesRequest = {
  readonly url: string;
  readonly userAgent: string;
};

/** A job, since long series have documents of megabytes. */
export const stremioSeriesVideos = defineJob(
  'stremio-series-videos',
  async ({ http }, { url, userAgent }: SeriesRequest) => {
    const limits = {
      connectMs: TIMEOUT_MS,
      headMs: TIMEOUT_MS,
      chunkMs: TIMEOUT_MS,
      totalMs: TIMEOUT_MS,
    };
    const headers = { 'User-Agent': userAgent };
    const response = await http.send({ url, headers, limits, gzip: true, ownConnection: true });
    if (response.status !== 200) {
      await dropBody(response);
      throw new Error(`HTTP ${response.status}`);
    }
    return readVideos(await readJson(response, { lenient: true }));
  },
);
