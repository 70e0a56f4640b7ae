import { access } from 'node:fs/promises';
import { deleteFile, renameFile } from '../files/held_files.ts';
import { reserveOf } from '../files/reserve.ts';

/** What SQLite keeps beside a file. The file itself goes first: without it the others mean nothing. */
const SIDE_FILES = ['-wal', '-shm', '-journal'];

export async function fileExists(path: string): Promise<boolean> {
  return access(path).then(
    () => true,
    () => false,
  );
}

export async function deleteDatabaseFiles(path: string): Promise<void> {
  await deleteFile(path);
  for (const ending of SIDE_FILES) await deleteFile(path + ending);
  await deleteFile(reserveOf(path));
}

export async function renameDatabaseFiles(path: string, newPath: string): Promise<void> {
  await renameFile(path, newPath);
  for (const ending of SIDE_FILES) {
    if (await fileExists(path + ending)) await renameFile(path + ending, newPath + ending);
  }
}
