import { HostError } from '../../platform/host/errors.ts';
import type { HostFiles } from '../../platform/host/files.ts';

const KEPT_BYTES = 20_000_000;
/** Of a small disk. */
const KEPT_SHARE = 0.1;
/** SQLite's log of changes, whose pages take as much again before it is emptied. */
const LOG_BYTES = 4_200_000;

/** For databases that grow without end: fails like a full disk while there is still room for everything else. */
export async function ensureRoom(files: HostFiles, neededBytes = 0): Promise<void> {
  const room = await files.room();
  if (!room) return;
  const kept = Math.min(KEPT_BYTES, room.totalBytes * KEPT_SHARE);
  if (room.freeBytes < kept + LOG_BYTES + neededBytes) {
    throw new HostError('DISK_FULL', 'The disk is nearly full');
  }
}
