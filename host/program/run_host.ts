import type { StartOptions } from './arguments.ts';
import type { FolderLock } from './folder_lock.ts';
import { Program } from './program.ts';
import { explainFailure } from './start_error.ts';

const END_LIMIT_MS = 10_000;

/** Runs until the window was closed or the system asks it to end. */
export async function runHost(options: StartOptions, lock: FolderLock): Promise<void> {
  const program = new Program(options, lock, () => void endProcess(program, 0));
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) {
    process.on(signal, () => void endProcess(program, 0));
  }
  // A failure that nobody waited for must not end a film.
  process.on('unhandledRejection', (reason) => console.error(reason));
  try {
    await program.start();
  } catch (error) {
    console.error(explainFailure(error, options.dataFolder));
    await endProcess(program, 1);
  }
}

async function endProcess(program: Program, exitCode: number): Promise<void> {
  // A part that hangs must not keep the program alive.
  setTimeout(() => process.exit(1), END_LIMIT_MS).unref();
  try {
    await program.end();
    process.exit(exitCode);
  } catch (error) {
    console.error(error);
    process.exit(1);
  }
}
