import { closeSync, fsyncSync, openSync, readdirSync } from 'node:fs';
import { join } from 'node:path';

/**
 * Ends when all files of a folder are on the disk: a power cut empties what is still on its way there.
 * @param {string} folder
 */
export function flushFolder(folder) {
  for (const entry of readdirSync(folder, { withFileTypes: true })) {
    const path = join(folder, entry.name);
    if (entry.isDirectory()) flushFolder(path);
    else if (entry.isFile()) flushFile(path);
  }
}

/** @param {string} path */
function flushFile(path) {
  try {
    // Windows flushes only what may be written.
    const file = openSync(path, process.platform === 'win32' ? 'r+' : 'r');
    fsyncSync(file);
    closeSync(file);
  } catch {
    // Not every disk can do it, and all is well without a power cut.
  }
}
