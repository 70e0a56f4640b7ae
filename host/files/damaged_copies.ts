import { readdir } from 'node:fs/promises';
import { join } from 'node:path';
import { unlessMissing } from './file_error.ts';
import { deleteFile } from './held_files.ts';

const MARK = '.damaged-';
/** With a time behind it: files of the user may lie in the data folder, too. */
const COPY = /\.(db|jsonl|json)\.damaged-\d/;

/** Where a file that can't be read is kept, for whoever can still save something of it. */
export function damagedCopyOf(path: string): string {
  return `${path}${MARK}${new Date().toISOString().replaceAll(':', '-')}`;
}

/** Deletes all of them in a folder, and what a crash left of one. */
export async function deleteDamagedCopies(folder: string, recursive = false): Promise<void> {
  const names = (await unlessMissing(folder, () => readdir(folder, { recursive }))) ?? [];
  const copies = names.filter((name) => COPY.test(name));
  await Promise.all(copies.map((name) => deleteFile(join(folder, name))));
}
