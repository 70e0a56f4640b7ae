import { execFileSync } from 'node:child_process';
import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, onTestFinished, type TestContext } from 'vitest';

/** Makes a folder a disk of 1 MB until the running test has ended; skips a test that may not do so. */
export function makeSmallDisk(folder: string, context: TestContext): { fill(): Promise<void> } {
  try {
    execFileSync('mount', ['-t', 'tmpfs', '-o', 'size=1m', 'tmpfs', folder], { stdio: 'ignore' });
  } catch {
    context.skip('only root can make a small disk');
  }
  // A program that was just killed may still have files there.
  onTestFinished(() => void execFileSync('umount', ['--lazy', folder]));
  return {
    async fill() {
      const film = writeFile(join(folder, 'film'), Buffer.alloc(2_000_000));
      await expect(film).rejects.toThrow();
    },
  };
}
