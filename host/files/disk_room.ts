import { statfsSync } from 'node:fs';
import type { DiskRoom } from '../../src/platform/host/files.ts';

/** Takes some microseconds; in turn with other files' work it would be a hundred times that. */
export function readDiskRoom(folder: string): DiskRoom | undefined {
  try {
    const { bavail, blocks, bsize } = statfsSync(folder);
    return blocks > 0 ? { freeBytes: bavail * bsize, totalBytes: blocks * bsize } : undefined;
  } catch {
    return undefined;
  }
}
