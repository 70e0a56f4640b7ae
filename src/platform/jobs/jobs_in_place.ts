import { HostError } from '../host/errors.ts';
import type { Host } from '../host/host.ts';
import type { HostJobs } from '../host/jobs.ts';
import type { PlainData } from '../host/plain_data.ts';
import type { AnyJob } from './job.ts';

/** Runs these jobs on the event loop it is called on. */
export function jobsInPlace(host: Host, jobs: readonly AnyJob[]): HostJobs {
  return {
    async run(name, request, { signal = new AbortController().signal, onProgress } = {}) {
      const job = jobs.find((candidate) => candidate.name === name);
      if (!job) throw new HostError('JOB_UNKNOWN', `There is no job ${name}`);
      signal.throwIfAborted();
      // `runJob` has checked the types against this very job.
      const progress = (value: unknown): void => onProgress?.(value as PlainData);
      return (await job.run(host, request as never, progress, signal)) as PlainData;
    },
  };
}
