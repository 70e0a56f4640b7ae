import { Worker } from 'node:worker_threads';
import { createBirpc } from 'birpc';
import { HostError, type HostErrorCode } from '../../src/platform/host/errors.ts';
import { builtProgram } from '../built_program.ts';
import type { DatabaseHandle } from './database_handle.ts';
import { closedError } from './sqlite_error.ts';

/** What comes back from the thread; an error loses its class and code on the way. */
export interface ThreadAnswer {
  readonly e?: { readonly code: HostErrorCode; readonly message: string };
}

/** Runs the statements of one opening in a thread of its own, so that it holds up nobody else. */
export function startDatabaseThread(path: string): DatabaseHandle {
  const worker = new Worker(builtProgram('database_worker'), { workerData: path });
  let ended = false;
  const remote = createBirpc<DatabaseHandle>(
    {},
    {
      timeout: -1,
      post(message) {
        if (ended) throw closedError(path);
        worker.postMessage(message);
      },
      on: (listener) => void worker.on('message', listener),
      deserialize: (answer: ThreadAnswer) =>
        answer.e ? { ...answer, e: new HostError(answer.e.code, answer.e.message) } : answer,
    },
  );
  let failure: unknown;
  worker.on('error', (error) => (failure = error));
  worker.on('exit', () => {
    ended = true;
    const error = closedError(path);
    error.cause = failure;
    void remote.$rejectPendingCalls(({ reject }) => reject(error));
  });

  return {
    open: remote.open,
    query: remote.query,
    execute: remote.execute,
    executeMany: remote.executeMany,
    batch: remote.batch,
    begin: remote.begin,
    commit: remote.commit,
    rollback: remote.rollback,
    async close() {
      try {
        if (!ended) await remote.close();
      } finally {
        await worker.terminate();
      }
    },
  };
}
