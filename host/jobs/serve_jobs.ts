import { parentPort, workerData } from 'node:worker_threads';
import type { MessagePort } from 'node:worker_threads';
import type { HostFolders } from '../../src/platform/host/files.ts';
import type { JobOptions } from '../../src/platform/host/jobs.ts';
import type { PlainData } from '../../src/platform/host/plain_data.ts';
import { hostOver } from '../../src/platform/host/wire/remote_host.ts';
import { Wire } from '../../src/platform/host/wire/wire.ts';
import type { AnyJob } from '../../src/platform/jobs/job.ts';
import { jobsInPlace } from '../../src/platform/jobs/jobs_in_place.ts';
import { createThreadDatabases } from '../databases/databases.ts';
import { createFiles } from '../files/files.ts';
import { createHttp } from '../http/http.ts';
import { portChannel } from './port_channel.ts';

/** What a job's thread is given at its start. */
export interface JobThreadData {
  readonly folders: HostFolders;
  /** Leads to the host, for all that the thread doesn't do itself. */
  readonly hostPort: MessagePort;
}

export type JobCall = readonly [name: string, request: PlainData, options: JobOptions];

/** Makes this thread run the job it is asked for. */
export function serveJobs(jobs: readonly AnyJob[]): Wire {
  if (!parentPort) throw new Error('Jobs run in a thread of the host');
  return new Wire(portChannel(parentPort), {
    answer: (_call, values) => runJob(jobs, values as JobCall),
  });
}

async function runJob(
  jobs: readonly AnyJob[],
  [name, request, options]: JobCall,
): Promise<PlainData> {
  const { folders, hostPort } = workerData as JobThreadData;
  // Big data stays in this thread: only the rest goes through the host.
  const remote = hostOver(portChannel(hostPort));
  const own = {
    files: await createFiles(folders),
    http: await createHttp(remote.media),
    databases: await createThreadDatabases(folders),
  };
  try {
    const host = { ...remote, ...own };
    return await jobsInPlace(host, jobs).run(name, request, options);
  } finally {
    await Promise.all(Object.values(own).map((service) => service.close()));
  }
}
