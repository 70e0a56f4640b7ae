/*
 * Serves one database handle to the thread that started this worker: calls come in over the parent
 * port, run on the handle, and are answered the same way.
 */
import { parentPort, workerData } from 'node:worker_threads';
import { createBirpc } from 'birpc';
import { type DatabaseHandle, LocalDatabaseHandle } from './database_handle.ts';
import type { ThreadAnswer } from './database_thread.ts';
import { databaseError } from './sqlite_error.ts';

const path = String(workerData);

createBirpc<object, DatabaseHandle>(new LocalDatabaseHandle(path), {
  bind: 'functions',
  timeout: -1,
  post: (message) => parentPort?.postMessage(message),
  on: (listener) => void parentPort?.on('message', listener),
  serialize({ e: error, ...answer }: { readonly e?: unknown }): ThreadAnswer {
    // Only failures are rewritten, to the code and message from which the other side builds a
    // `HostError`.
    if (error === undefined) return answer;
    const { code, message } = databaseError(error, path);
    return { ...answer, e: { code, message } };
  },
});
