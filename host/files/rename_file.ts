import { rename } from 'node:fs/promises';
import { setTimeout as pause } from 'node:timers/promises';

const HELD = new Set(['EPERM', 'EACCES', 'EBUSY']);
const PATIENCE_MS = 5000;
const PAUSE_MS = 100;

/** On Windows a virus scanner holds new files for a moment; elsewhere such a refusal stays one. */
export async function renameFile(
  path: string,
  newPath: string,
  system: NodeJS.Platform = process.platform,
): Promise<void> {
  const endsAt = performance.now() + (system === 'win32' ? PATIENCE_MS : 0);
  for (;;) {
    try {
      return await rename(path, newPath);
    } catch (error) {
      const isHeld = HELD.has((error as NodeJS.ErrnoException).code ?? '');
      if (!isHeld || performance.now() >= endsAt) throw error;
    }
    await pause(PAUSE_MS);
  }
}
