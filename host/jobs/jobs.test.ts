/*
 * Runs sample jobs in real threads, with files, preferences and databases in a temporary folder.
 * The worker program is built once, while the host and its jobs are new for each test. The tests
 * follow a job through its possible ends: a result, an error of its own, an abort, a crash and the
 * end of the host. Some call `end` themselves, and `afterEach` calls it again, so closing must
 * work twice.
 */
import { mkdir } from 'node:fs/promises';
import { join } from 'node:path';
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import type { Host } from '../../src/platform/host/host.ts';
import { jobsInPlace } from '../../src/platform/jobs/jobs_in_place.ts';
import { runJob } from '../../src/platform/jobs/run_job.ts';
import { buildProgram } from '../../test/build_program.ts';
import { temporaryFolder } from '../../test/temporary_folder.ts';
import { createDatabases } from '../databases/databases.ts';
import { createFiles } from '../files/files.ts';
import { HostEventHub } from '../host_event_hub.ts';
import { createPreferences } from '../preferences/preferences.ts';
import { createJobs } from './jobs.ts';
import { crash, fail, hang, SampleError, waitForAbort, writeRows } from './testing/sample_jobs.ts';

let program: string;
let folder: string;
let host: Host;
let end: () => Promise<void>;

beforeAll(async () => {
  program = await buildProgram('host/jobs/testing/sample_job_worker.ts');
});

beforeEach(async () => {
  folder = await temporaryFolder();
  const folders = { support: join(folder, 'support'), temporary: join(folder, 'temporary') };
  await Promise.all(Object.values(folders).map((path) => mkdir(path)));
  const events = new HostEventHub();
  // The cast is needed because only the services that the sample jobs use are here.
  const services = {
    files: await createFiles(folders),
    preferences: await createPreferences(folder),
    databases: await createDatabases(folders),
    listen: events.listen.bind(events),
  } as unknown as Omit<Host, 'jobs'>;
  const jobs = await createJobs(services, program);
  host = { ...services, jobs };
  end = () => jobs.close();
});

afterEach(() => end());

// The table holds functions because `host` is not yet set when it is built.
test.each([
  ['in a thread', () => host.jobs],
  ['in place', () => jobsInPlace(host, [writeRows])],
])('a job works %s with its host, tells its progress and brings its result', async (_, jobsOf) => {
  const path = join(folder, 'support', 'numbers.db');
  const progress: number[] = [];
  const onProgress = ({ written }: { written: number }): number => progress.push(written);
  const result = await runJob({ jobs: jobsOf() }, writeRows, { path, count: 3 }, { onProgress });

  expect(result).toEqual({ written: 3, bytes: new Uint8Array([1, 2]) });
  expect(progress).toEqual([1, 2, 3]);
  expect(await host.preferences.readAll()).toEqual({ rows: 3 });
  // The test opens the database itself, to see that the rows written by the job are in the file.
  const database = await host.databases.open(path);
  const rows = await host.databases.query(database, { sql: 'SELECT value FROM numbers' });
  expect(rows.map((row) => row.value)).toEqual([1, 2, 3]);
  await host.databases.close(database);
});

test('a shared job runs once for all who ask meanwhile, and to its end also when the host ends', async () => {
  const path = join(folder, 'support', 'numbers.db');
  const rows = () => runJob(host, writeRows, { path, count: 3 }, { isShared: true });
  const results = Promise.all([rows(), rows()]);
  // Both calls have to be registered before this, since jobs asked for later are refused. The end
  // then waits for the shared job.
  await end();
  const [first, second] = await results;
  expect(first.written).toBe(3);
  // The very same object, so the second caller joined the first job and did not start one.
  expect(second).toBe(first);
});

test('an error comes back with its class, code, message and fields', async () => {
  // The error is made in the thread, and its class has to be restored on this side.
  const failure = runJob(host, fail, 'Too many requests');
  await expect(failure).rejects.toBeInstanceOf(SampleError);
  await expect(failure).rejects.toMatchObject({
    name: 'SampleError',
    code: 'LATER',
    message: 'Too many requests',
    retryAfterMs: 1500,
  });
});

test('an aborted job can end by itself', async () => {
  const abort = new AbortController();
  const states: string[] = [];
  const onProgress = (state: string): void => {
    states.push(state);
    if (state === 'started') abort.abort();
  };
  const job = runJob(host, waitForAbort, null, { signal: abort.signal, onProgress });
  await expect(job).rejects.toMatchObject({ name: 'AbortError' });
  // `told` comes after the abort, so the job was still running then and had time to finish its
  // work.
  expect(states).toEqual(['started', 'told']);

  // With a signal that has aborted beforehand, the job is refused at once.
  const late = runJob(host, waitForAbort, null, { signal: abort.signal });
  await expect(late).rejects.toMatchObject({ name: 'AbortError' });
});

test('an aborted job that hangs is ended, and its database is free again', async () => {
  const path = join(folder, 'support', 'locked.db');
  const abort = new AbortController();
  const onProgress = vi.fn(() => abort.abort(new Error('No longer wanted')));
  const job = runJob(host, hang, path, { signal: abort.signal, onProgress });
  // The job never reacts, so this takes the 2 seconds of grace. The rejection arrives only after
  // the thread has ended, which is why the database can be used right away.
  await expect(job).rejects.toThrow('No longer wanted');

  const database = await host.databases.open(path);
  // Writing fails if the lock of the ended job is still held.
  await host.databases.execute(database, { sql: 'CREATE TABLE free (value INTEGER)' });
  await host.databases.close(database);
});

test('a thread that breaks fails its own job and no other', async () => {
  const abort = new AbortController();
  // This job is running or starting in its own thread while the other one breaks.
  const other = runJob(host, waitForAbort, null, { signal: abort.signal });
  await expect(runJob(host, crash, 'A fault')).rejects.toMatchObject({
    code: 'JOB_CRASHED',
    cause: expect.objectContaining({ message: 'A fault' }) as unknown,
  });
  abort.abort(new Error('Still there'));
  // Had the crash reached this job as well, it would have failed with `JOB_CRASHED` and not with
  // the reason of its abort.
  await expect(other).rejects.toThrow('Still there');
});

test('a job that nobody knows is refused, and the end of the host ends all jobs for good', async () => {
  await expect(host.jobs.run('unknown', null)).rejects.toMatchObject({ code: 'JOB_UNKNOWN' });
  const onProgress = vi.fn();
  const job = runJob(host, waitForAbort, null, { onProgress });
  // The expectation is attached before the end, so that the rejection finds a handler when it
  // comes.
  const outcome = expect(job).rejects.toMatchObject({ code: 'JOB_CRASHED' });
  // The job has to be at work in its thread, or the end would not interrupt anything.
  await vi.waitFor(() => expect(onProgress).toHaveBeenCalled());
  await end();
  await outcome;
  // Both ways fail when they try to start a thread: the shared job for itself, the other for the
  // next spare.
  for (const isShared of [false, true]) {
    await expect(
      runJob(host, writeRows, { path: '', count: 0 }, { isShared }),
    ).rejects.toMatchObject({ code: 'HOST_LOST' });
  }
});
