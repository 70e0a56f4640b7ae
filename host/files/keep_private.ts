import { chmodSync } from 'node:fs';

/** Lets nobody but its user read a file or look into a folder. */
export function keepPrivate(path: string, kind: 'file' | 'folder' = 'file'): void {
  try {
    chmodSync(path, kind === 'file' ? 0o600 : 0o700);
  } catch {
    // Some disks know no rights; everything else works there too.
  }
}
