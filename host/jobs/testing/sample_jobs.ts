/*
 * Jobs that take the running of jobs through its different ends: a result with progress on the
 * way, an error with fields of its own, an abort, a thread that blocks and an error nobody
 * catches. Each one is independent of the others, and the list at the end is what a thread serves.
 */
import { registerErrorClass } from '../../../src/platform/host/wire/wire_errors.ts';
import { defineJob } from '../../../src/platform/jobs/job.ts';

export class SampleError extends Error {
  override readonly name = 'SampleError';

  constructor(
    readonly code: string,
    message: string,
    readonly retryAfterMs: number,
  ) {
    super(message);
  }
}

// Runs on import, so it is done before a job can fail.
registerErrorClass('SampleError', SampleError);

interface Rows {
  readonly path: string;
  readonly count: number;
}

type Tell = (value: { readonly written: number }) => void;

/** Uses services of the thread itself and, for the preferences, of the host. */
export const writeRows = defineJob('write-rows', async (host, rows: Rows, progress: Tell) => {
  const database = await host.databases.open(rows.path);
  await host.databases.execute(database, { sql: 'CREATE TABLE numbers (value INTEGER)' });
  for (let value = 1; value <= rows.count; value++) {
    const sql = 'INSERT INTO numbers VALUES (?)';
    await host.databases.execute(database, { sql, values: [value] });
    // Told after the insert, so the number counts rows that are already in.
    progress({ written: value });
  }
  await host.preferences.write('rows', rows.count);
  return { written: rows.count, bytes: new Uint8Array([1, 2]) };
});

export const fail = defineJob('fail', async (_host, message: string): Promise<void> => {
  throw new SampleError('LATER', message, 1500);
});

/** Ends as soon as it is told to. */
export const waitForAbort = defineJob(
  'wait-for-abort',
  (_host, _request: null, progress: (state: string) => void, signal): Promise<void> =>
    new Promise((_resolve, reject) => {
      // Listens before it tells "started", so that whoever aborts on hearing that can't be too
      // early.
      signal.addEventListener('abort', () => {
        progress('told');
        reject(signal.reason);
      });
      progress('started');
    }),
);

/** Holds the write lock of a database and never looks up again. */
export const hang = defineJob(
  'hang',
  async (host, path: string, progress: (state: string) => void): Promise<void> => {
    const database = await host.databases.open(path);
    await host.databases.begin(database);
    progress('locked');
    // Blocks the event loop of the thread: no message gets in any more, and the transaction stays
    // open.
    for (;;);
  },
);

export const crash = defineJob('crash', (_host, message: string): Promise<void> => {
  // Thrown from a callback, the error bypasses the promise of the job, which never settles, and is
  // uncaught in the thread.
  setImmediate(() => {
    throw new Error(message);
  });
  return new Promise(() => undefined);
});

export const sampleJobs = [writeRows, fail, waitForAbort, hang, crash];
