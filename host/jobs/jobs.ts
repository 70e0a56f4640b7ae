import type { Host } from '../../src/platform/host/host.ts';
import type { HostJobs } from '../../src/platform/host/jobs.ts';
import { builtProgram } from '../built_program.ts';
import type { Running } from '../service.ts';
import { JobThread } from './job_thread.ts';

export async function createJobs(
  services: Omit<Host, 'jobs'>,
  program = builtProgram('job_worker'),
): Promise<Running<HostJobs>> {
  const folders = await services.files.folders();
  const threads = new Set<JobThread>();
  let spare: JobThread | undefined;

  function start(): JobThread {
    const thread = new JobThread(program, host, folders);
    threads.add(thread);
    return thread;
  }

  const jobs: Running<HostJobs> = {
    async run(name, request, options = {}) {
      options.signal?.throwIfAborted();
      const thread = spare ?? start();
      // Where there is one job, the next is near; it finds its thread already running.
      spare = start();
      try {
        return await thread.run(name, request, options);
      } finally {
        await thread.end();
        threads.delete(thread);
      }
    },
    async close() {
      await Promise.all([...threads].map((thread) => thread.end()));
    },
  };
  // A job may start others.
  const host: Host = { ...services, jobs };
  return jobs;
}
