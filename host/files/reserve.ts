import { randomBytes } from 'node:crypto';
import { constants, statSync } from 'node:fs';
import { rm, writeFile } from 'node:fs/promises';
import { isHostFailure } from '../../src/platform/host/errors.ts';

/**
 * Does what a file needs also on a full disk: the room that is kept beside it is given up then, and taken
 * back as soon as there is some. Each file has its own, or one would use up that of all others.
 */
export async function withReserve<Result>(
  file: string,
  bytes: number | (() => number),
  work: () => Promise<Result>,
): Promise<Result> {
  const reserve = reserveOf(file);
  try {
    return await work().catch(async (error: unknown) => {
      if (!isHostFailure(error, 'DISK_FULL')) throw error;
      await rm(reserve, { force: true, maxRetries: 5 });
      return work();
    });
  } finally {
    await refill(reserve, typeof bytes === 'number' ? bytes : bytes());
  }
}

export function reserveOf(file: string): string {
  return `${file}.reserve`;
}

async function refill(reserve: string, bytes: number): Promise<void> {
  if ((statSync(reserve, { throwIfNoEntry: false })?.size ?? 0) >= bytes) return;
  // Random, or some file systems would keep no room for it.
  await writeFile(reserve, randomBytes(bytes), {
    mode: 0o600,
    // Not emptied first: others would take what it has.
    flag: constants.O_WRONLY | constants.O_CREAT,
  }).catch(() => undefined); // a part of it helps, too
}
