import { open, rm } from 'node:fs/promises';
import { basename, dirname, join } from 'node:path';
import { threadId } from 'node:worker_threads';
import { renameFile } from './held_files.ts';

const UNFINISHED = /^\..+\.\d+\.unfinished$/;

const writing = new Map<string, Promise<void>>();

/** Writes a file whole: whoever reads it, also after a crash, finds the old or the new content. */
export async function replaceFile(path: string, content: Uint8Array | string): Promise<void> {
  const before = writing.get(path) ?? Promise.resolve();
  const write = before.catch(() => undefined).then(() => writeAside(path, content));
  writing.set(path, write);
  try {
    await write;
  } finally {
    if (writing.get(path) === write) writing.delete(path);
  }
}

/** Whether a file is what a crash left of a write. */
export function isUnfinished(name: string): boolean {
  return UNFINISHED.test(name);
}

async function writeAside(path: string, content: Uint8Array | string): Promise<void> {
  // Always the same name, so that the next write uses up what a crash left.
  const aside = join(dirname(path), `.${basename(path)}.${threadId}.unfinished`);
  try {
    const file = await open(aside, 'w', 0o600);
    try {
      await file.writeFile(content);
      await file.sync();
    } finally {
      await file.close();
    }
    await renameFile(aside, path);
  } catch (error) {
    await rm(aside, { force: true });
    throw error;
  }
}
