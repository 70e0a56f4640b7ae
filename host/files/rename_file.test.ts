/*
 * Checks with real files that renameFile waits out a refusal on Windows only; its mocked rename
 * refuses just as often as the test queues it.
 */
import { readFile, rename, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { temporaryFolder } from '../../test/temporary_folder.ts';
import { renameFile } from './rename_file.ts';

vi.mock(import('node:fs/promises'), async (load) => {
  const real = await load();
  return { ...real, rename: vi.fn(real.rename) };
});

test('a file that a virus scanner holds for a moment is renamed on Windows', async () => {
  const folder = await temporaryFolder();
  const [path, newPath] = [join(folder, 'new'), join(folder, 'old')];
  await writeFile(path, 'text');
  const held = Object.assign(new Error('held'), { code: 'EBUSY' });
  vi.mocked(rename).mockRejectedValueOnce(held);
  // Without patience the first refusal comes out unchanged, and the file keeps its old name for
  // the next step.
  await expect(renameFile(path, newPath, 'linux')).rejects.toBe(held);
  vi.mocked(rename).mockRejectedValueOnce(held).mockRejectedValueOnce(held);
  await renameFile(path, newPath, 'win32');
  expect(await readFile(newPath, 'utf8')).toBe('text');
  await expect(renameFile(path, newPath, 'win32')).rejects.toMatchObject({ code: 'ENOENT' });
});
