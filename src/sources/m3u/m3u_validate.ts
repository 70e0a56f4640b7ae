/*
 * Reads a whole playlist in a job and reports its number of live channels, whether it holds
 * anything else, and its guide.
 */
import { defineJob } from '../../platform/jobs/job.ts';
import type { M3uJobRequest } from './m3u_job_request.ts';
import { m3uEntries } from './m3u_entries.ts';
import { M3uParseState } from './parse_m3u_line.ts';

/** Reads a playlist to its end only to tell what it holds. */
export const m3uValidate = defineJob(
  'm3u-validate',
  async (host, { config, options }: M3uJobRequest) => {
    // Shared with the reader, so `guideUrl` is taken from it only after the loop.
    const state = new M3uParseState();
    let channelCount = 0;
    let hasVod = false;
    for await (const entries of m3uEntries(host.http, config, options, state)) {
      const live = entries.filter(({ kind }) => kind === 'live').length;
      channelCount += live;
      // Three live entries among five set it, and later lists can't unset it.
      hasVod ||= live < entries.length;
    }
    return { channelCount, hasVod, guideUrl: state.guideUrl };
  },
);
