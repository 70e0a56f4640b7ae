/*
 * Runs the indexing job on a playlist for tests, with fixed settings apart from the host, the
 * source and the address, and hands back the job's own result.
 */
import type { Host } from '../../../platform/host/host.ts';
import { runJob } from '../../../platform/jobs/run_job.ts';
import { indexSourceJob, type IndexJobResult } from '../index_source_job.ts';

export async function indexPlaylist(
  host: Host,
  sourceId: string,
  m3uUrl: string,
  onProgress?: () => void,
): Promise<IndexJobResult> {
  const request = {
    appSupportPath: (await host.files.folders()).support,
    sourceId,
    sourceName: sourceId,
    sourceKind: 'm3u',
    configValues: { m3uUrl },
    userAgent: 'test',
    timeoutMs: 10_000,
  };
  return runJob(host, indexSourceJob, request, { onProgress });
}
