import { execFileSync } from 'node:child_process';
import { rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, onTestFinished, type TestContext } from 'vitest';

/** Makes a folder a small disk until the running test has ended; skips a test that may not do so. */
export function makeSmallDisk(
  folder: string,
  context: TestContext,
  megabytes = 1,
): { fill(): Promise<void>; free(): Promise<void> } {
  const options = `size=${megabytes}m`;
  try {
    execFileSync('mount', ['-t', 'tmpfs', '-o', options, 'tmpfs', folder], { stdio: 'ignore' });
  } catch {
    context.skip('only root can make a small disk');
  }
  // A program that was just killed may still have files there.
  onTestFinished(() => void execFileSync('umount', ['--lazy', folder]));
  const path = join(folder, 'film');
  return {
    free: () => rm(path),
    async fill() {
      const film = writeFile(path, Buffer.alloc(megabytes * 2_000_000));
      await expect(film).rejects.toThrow();
    },
  };
}
