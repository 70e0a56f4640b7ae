import { basename } from 'node:path';
import Sqlite from 'better-sqlite3';
import { HostError, type HostErrorCode } from '../../src/platform/host/errors.ts';

interface Refusal {
  /** The start of SQLite's own codes; the first that fits holds. */
  readonly sqlite: string;
  readonly code: HostErrorCode;
  readonly text: string;
}

const REFUSALS: readonly Refusal[] = [
  // A virtual table can be rebuilt: the file around it is sound.
  { sqlite: 'SQLITE_CORRUPT_VTAB', code: 'DATABASE_FAILED', text: 'has a damaged index' },
  { sqlite: 'SQLITE_CORRUPT', code: 'DATABASE_DAMAGED', text: 'is damaged' },
  { sqlite: 'SQLITE_NOTADB', code: 'DATABASE_DAMAGED', text: 'is damaged' },
  { sqlite: 'SQLITE_FULL', code: 'DISK_FULL', text: "can't grow, the disk is full" },
  // The memory that the handles of a file share lies on the disk, too.
  { sqlite: 'SQLITE_IOERR_SHMSIZE', code: 'DISK_FULL', text: "can't be opened, the disk is full" },
  { sqlite: 'SQLITE_BUSY', code: 'DATABASE_BUSY', text: 'is in use' },
  { sqlite: 'SQLITE_LOCKED', code: 'DATABASE_BUSY', text: 'is in use' },
  { sqlite: 'SQLITE_CANTOPEN', code: 'FOLDER_NOT_WRITABLE', text: "can't be opened" },
  { sqlite: 'SQLITE_READONLY', code: 'FOLDER_NOT_WRITABLE', text: "can't be written" },
  { sqlite: 'SQLITE_PERM', code: 'FOLDER_NOT_WRITABLE', text: "can't be written" },
];

/** Turns what SQLite or its binding threw into an error the app can act on. */
export function databaseError(error: unknown, path: string): HostError {
  if (error instanceof HostError) return error;
  const sqliteCode = error instanceof Sqlite.SqliteError ? error.code : '';
  const refusal = REFUSALS.find(({ sqlite }) => sqliteCode.startsWith(sqlite));
  const reason = error instanceof Error ? error.message : String(error);
  return new HostError(
    refusal?.code ?? 'DATABASE_FAILED',
    `The database ${basename(path)} ${refusal?.text ?? 'refused'}: ${reason}`,
    { cause: error },
  );
}

export function closedError(path: string): HostError {
  return new HostError('DATABASE_CLOSED', `The database ${basename(path)} is closed`);
}
