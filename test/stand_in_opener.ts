import { chmod, readFile, writeFile } from 'node:fs/promises';
import { delimiter, join } from 'node:path';
import { vi } from 'vitest';
import { temporaryFolder } from './temporary_folder.ts';

/** Stands first on the PATH in place of the system's own program that opens files and addresses. */
export async function standInOpener(): Promise<{ opened(): Promise<string[]> }> {
  const folder = await temporaryFolder();
  const log = join(folder, 'opened');
  const program = join(folder, 'xdg-open');
  await writeFile(log, '');
  await writeFile(program, `#!/bin/sh\necho "$1" >> '${log}'\n`);
  await chmod(program, 0o755);
  vi.stubEnv('PATH', folder + delimiter + (process.env.PATH ?? ''));
  return {
    async opened() {
      return (await readFile(log, 'utf8')).split('\n').filter((line) => line !== '');
    },
  };
}
