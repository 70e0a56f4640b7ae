/*
 * Fetches the document of one series through `askSource` and reduces it to its list of videos. A
 * status other than 200 ends the job with an error, which its runner has to catch.
 */
import { dropBody, readJson } from '../../../platform/http/read_body.ts';
import { defineJob } from '../../../platform/jobs/job.ts';
import { askSource, type SourceRequest } from '../../adapters/ask_source.ts';
import { readVideos } from './stremio_video.ts';

/** A job, since long series have documents of megabytes. */
export const stremioSeriesVideos = defineJob(
  'stremio-series-videos',
  async ({ http }, request: SourceRequest) => {
    const options = { totalMs: request.timeoutMs, ownConnection: true };
    const response = await askSource(http, request, options);
    if (response.status !== 200) {
      // The body has to go before the throw, because nobody reads it afterwards.
      await dropBody(response);
      throw new Error(`HTTP ${response.status}`);
    }
    return readVideos(await readJson(response, { lenient: true }));
  },
);
