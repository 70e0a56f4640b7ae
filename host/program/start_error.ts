/*
 * Turns whatever ended a start into the text that the user reads. A StartError brings its own
 * words, and a HostError is traced to its cause if the data folder is to blame. Otherwise the
 * error's code picks a reason from the tables, and an unknown one is shown with its stack.
 */
import { accessSync, constants } from 'node:fs';
import { HostError } from '../../src/platform/host/errors.ts';

/** Why Orvy could not start, in words for the person who started it. */
export class StartError extends Error {
  override readonly name = 'StartError';
}

/** Whichever file it was that failed. */
const DISK_REASONS: Readonly<Record<string, string>> = {
  EROFS: 'it lies on a read-only disk',
  ENOSPC: 'the disk is full',
  EDQUOT: 'the disk is full',
  SQLITE_FULL: 'the disk is full',
};
const FOLDER_REASONS: Readonly<Record<string, string>> = {
  ...DISK_REASONS,
  EACCES: 'it may not be written',
  EPERM: 'it may not be written',
  SQLITE_CANTOPEN: 'it may not be written',
  SQLITE_READONLY: 'it may not be written',
  ENOTDIR: 'a part of its path is a file',
  EEXIST: 'there is a file of that name',
  ENOENT: 'its disk is missing',
};
const PORT_REASONS: Readonly<Record<string, string>> = {
  EADDRINUSE: 'another program uses it',
  EACCES: 'the system keeps it for itself',
};

/** One plain line for what people can mend themselves, all there is to know for the rest. */
export function explainFailure(error: unknown, dataFolder: string): string {
  if (error instanceof StartError) return error.message;
  if (error instanceof HostError) {
    const { code = '' } = (error.cause ?? {}) as NodeJS.ErrnoException;
    // A full or read-only disk always concerns the folder. The other codes count only if the
    // folder can't be written: EACCES on a single file in a writable folder keeps the message that
    // names this file.
    const isFolder = code in DISK_REASONS || (code in FOLDER_REASONS && !isWritable(dataFolder));
    return isFolder ? explainFailure(error.cause, dataFolder) : error.message;
  }
  const { code = '', syscall, port } = error as NodeJS.ErrnoException & { readonly port?: number };
  // Has to come before the folder's reasons, as EACCES stands in both tables.
  if (syscall === 'listen') {
    return `Orvy can't use the port ${port}: ${PORT_REASONS[code] ?? code}. Choose another one with --port N, or leave that out.`;
  }
  const reason = FOLDER_REASONS[code];
  if (reason !== undefined) {
    return `Orvy can't use the data folder ${dataFolder}: ${reason}. Choose another one with --data DIR.`;
  }
  return `Orvy could not start. ${(error as Error).stack ?? String(error)}`;
}

function isWritable(folder: string): boolean {
  try {
    accessSync(folder, constants.W_OK);
    return true;
  } catch {
    return false;
  }
}
