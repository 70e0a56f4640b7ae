import { rename, rm } from 'node:fs/promises';
import { setTimeout as pause } from 'node:timers/promises';

const HELD = new Set(['EPERM', 'EACCES', 'EBUSY']);
const PATIENCE_MS = 5000;
const PAUSE_MS = 100;

export function renameFile(
  path: string,
  newPath: string,
  system = process.platform,
): Promise<void> {
  return onceFree(() => rename(path, newPath), system);
}

/** Nothing happens when it is missing. */
export function deleteFile(path: string, system = process.platform): Promise<void> {
  return onceFree(() => rm(path, { force: true }), system);
}

/**
 * On Windows nobody renames or deletes a file that somebody else has open, like a virus scanner for a
 * moment; elsewhere such a refusal stays one.
 */
export async function onceFree(
  work: () => Promise<void>,
  system = process.platform,
): Promise<void> {
  const endsAt = performance.now() + (system === 'win32' ? PATIENCE_MS : 0);
  for (;;) {
    try {
      return await work();
    } catch (error) {
      const isHeld = HELD.has((error as NodeJS.ErrnoException).code ?? '');
      if (!isHeld || performance.now() >= endsAt) throw error;
    }
    await pause(PAUSE_MS);
  }
}
