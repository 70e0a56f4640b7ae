import type { Host } from '../host/host.ts';
import type { PlainData } from '../host/plain_data.ts';
import type { Job } from './job.ts';

export interface RunJobOptions<Progress> {
  readonly signal?: AbortSignal;
  readonly onProgress?: (value: Progress) => void;
  readonly isShared?: boolean;
}

/** Runs a job away from the app's event loop, in a thread of the host. */
export async function runJob<Request, Progress, Result>(
  host: Pick<Host, 'jobs'>,
  job: Job<Request, Progress, Result>,
  request: Request,
  { signal, onProgress, isShared }: RunJobOptions<Progress> = {},
): Promise<Result> {
  // The host runs the function of this very job, so what comes back has the types it declares.
  const result = await host.jobs.run(job.name, request as PlainData, {
    signal,
    isShared,
    onProgress: onProgress && ((value) => onProgress(value as Progress)),
  });
  return result as Result;
}
