/*
 * Gives each job a thread of its own and ends that thread with the job. An ordinary job takes the
 * spare thread and has the next one started, while a shared job is joined by all who ask for the
 * same thing while it runs. The set of threads includes the spare, so that closing reaches them
 * all.
 */
import { setTimeout as wait } from 'node:timers/promises';
import { HostError } from '../../src/platform/host/errors.ts';
import type { Host } from '../../src/platform/host/host.ts';
import type { HostJobs } from '../../src/platform/host/jobs.ts';
import type { PlainData } from '../../src/platform/host/plain_data.ts';
import { builtProgram } from '../built_program.ts';
import type { Running } from '../service.ts';
import { JobThread } from './job_thread.ts';
import type { JobCall } from './serve_jobs.ts';

/** How long the end of the host waits for jobs that outlive their page. */
const SHARED_LIMIT_MS = 5000;

export async function createJobs(
  services: Omit<Host, 'jobs'>,
  program = builtProgram('job_worker'),
): Promise<Running<HostJobs>> {
  const folders = await services.files.folders();
  const threads = new Set<JobThread>();
  /** By what they were asked for. */
  const shared = new Map<string, Promise<PlainData>>();
  let spare: JobThread | undefined;
  let hasEnded = false;

  function start(): JobThread {
    // Nobody would end the thread.
    if (hasEnded) throw new HostError('HOST_LOST', 'The host has ended');
    // `host` is declared further down, which works because no thread starts before `createJobs`
    // has returned.
    const thread = new JobThread(program, host, folders);
    threads.add(thread);
    return thread;
  }

  async function runOn(thread: JobThread, ...call: JobCall): Promise<PlainData> {
    try {
      return await thread.run(...call);
    } finally {
      await thread.end();
      threads.delete(thread);
    }
  }

  function join(name: string, request: PlainData): Promise<PlainData> {
    // Requests with the same fields in another order count as different.
    const key = JSON.stringify([name, request]);
    const running = shared.get(key);
    if (running) return running;
    // The caller's options are left out, so one caller's abort can't end the job for the others. A
    // failed job is forgotten too, and the next call starts afresh.
    const job = runOn(start(), name, request, {}).finally(() => shared.delete(key));
    shared.set(key, job);
    return job;
  }

  const jobs: Running<HostJobs> = {
    async run(name, request, options = {}) {
      if (options.isShared) return join(name, request);
      options.signal?.throwIfAborted();
      const thread = spare ?? start();
      // Where there is one job, the next is near; it finds its thread already running.
      spare = start();
      return runOn(thread, name, request, options);
    },
    async close() {
      // Comes first, so that no thread can start during the wait and be missed below.
      hasEnded = true;
      const limit = wait(SHARED_LIMIT_MS, undefined, { ref: false });
      await Promise.race([Promise.allSettled(shared.values()), limit]);
      await Promise.all([...threads].map((thread) => thread.end()));
    },
  };
  // A job may start others.
  const host: Host = { ...services, jobs };
  return jobs;
}
