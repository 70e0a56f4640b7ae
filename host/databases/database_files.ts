import { access, rm } from 'node:fs/promises';
import { HostError } from '../../src/platform/host/errors.ts';
import { renameFile } from '../files/rename_file.ts';
import type { DatabaseHandle } from './database_handle.ts';

/** What SQLite keeps beside a file. The file itself goes first: without it the others mean nothing. */
const SIDE_FILES = ['-wal', '-shm', '-journal'];

export async function fileExists(path: string): Promise<boolean> {
  return access(path).then(
    () => true,
    () => false,
  );
}

export async function deleteDatabaseFiles(path: string): Promise<void> {
  await rm(path, { force: true });
  for (const ending of SIDE_FILES) await rm(path + ending, { force: true });
}

export async function renameDatabaseFiles(path: string, newPath: string): Promise<void> {
  await renameFile(path, newPath);
  for (const ending of SIDE_FILES) {
    if (await fileExists(path + ending)) await renameFile(path + ending, newPath + ending);
  }
}

export async function isDamaged(database: DatabaseHandle): Promise<boolean> {
  try {
    await database.open();
    // The quick check doesn't see an index that differs from its table, which fails later writes.
    const [row] = await database.query({ sql: 'PRAGMA integrity_check(1)' });
    return row?.integrity_check !== 'ok';
  } catch (error) {
    if (error instanceof HostError && error.code === 'DATABASE_DAMAGED') return true;
    throw error;
  } finally {
    await database.close();
  }
}
