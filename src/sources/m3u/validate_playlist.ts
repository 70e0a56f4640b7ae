/*
 * Checks a playlist by reading it as a job and counting what it holds. validatePlaylist turns away
 * a config without an address, runs the job, and makes a result of its counts or of the error it
 * threw. The job shares one parse state with m3uEntries, through which the guide address comes
 * back beside the entries.
 */
import { defineJob } from '../../platform/jobs/job.ts';
import { runJob } from '../../platform/jobs/run_job.ts';
import type { AdapterHost } from '../adapters/source_adapter.ts';
import type { SourceRequestOptions } from '../adapters/source_request_options.ts';
import type { SourceValidationResult } from '../adapters/source_validation_result.ts';
import { shortErrorText } from '../errors/short_error_text.ts';
import { sourceErrorCodeFor } from '../errors/source_error_code_for.ts';
import type { SourceConfig } from '../records/source_config.ts';
import { SourceKind } from '../records/source_kind.ts';
import { m3uEntries } from './client/m3u_entries.ts';
import { M3uParseState } from './client/parse_m3u_line.ts';
import type { M3uJobRequest } from './m3u_job_request.ts';

/** Somebody waits for the answer, and some playlists have no end. */
const ENOUGH_MS = 60_000;

/** Reads a playlist only to tell what it holds: after a minute that is what has come. */
export const m3uValidate = defineJob(
  'm3u-validate',
  async (host, { config, options }: M3uJobRequest) => {
    const state = new M3uParseState();
    const startedAt = performance.now();
    let channelCount = 0;
    let hasVod = false;
    for await (const entries of m3uEntries(host.http, config, options, state)) {
      // Whatever isn't live counts as video on demand: a batch of 5 with 3 live entries adds 3 to
      // the count and sets hasVod, which then stays true.
      const live = entries.filter(({ kind }) => kind === 'live').length;
      channelCount += live;
      hasVod ||= live < entries.length;
      // Looked at between batches only, so the batch that passes the limit is still counted.
      if (performance.now() - startedAt > ENOUGH_MS) break;
    }
    return { channelCount, hasVod, guideUrl: state.guideUrl };
  },
);

/** Whether the playlist has anything to play, and the guide that it names. */
export async function validatePlaylist(
  config: SourceConfig,
  options: SourceRequestOptions,
  host: AdapterHost,
  signal?: AbortSignal,
): Promise<SourceValidationResult> {
  if (!config['m3uUrl']?.trim()) {
    return { ok: false, message: 'Missing `m3uUrl`.', errorCode: 'INVALID_SOURCE' };
  }
  try {
    const found = await runJob(host, m3uValidate, { config, options }, { signal });
    // A playlist of films alone is accepted too, though its channelCount is 0.
    if (found.channelCount > 0 || found.hasVod) return { ok: true, ...found };
    return { ok: false, message: 'Empty playlist.', errorCode: 'EMPTY_PLAYLIST', ...found };
  } catch (error) {
    const errorCode = sourceErrorCodeFor(error, SourceKind.m3u);
    return { ok: false, message: shortErrorText(error), errorCode };
  }
}
