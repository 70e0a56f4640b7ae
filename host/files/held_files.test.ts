/*
 * Checks that renaming and deleting are tried again on Windows and fail at once elsewhere. The
 * mocks do the real work except where a refusal is queued, and the system is passed in, so both
 * cases run on any platform.
 */
import { readFile, rename, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { temporaryFolder } from '../../test/temporary_folder.ts';
import { deleteFile, renameFile } from './held_files.ts';

vi.mock(import('node:fs/promises'), async (load) => {
  const real = await load();
  return { ...real, rename: vi.fn(real.rename), rm: vi.fn(real.rm) };
});

test('a file that a virus scanner holds for a moment is renamed and deleted on Windows', async () => {
  const folder = await temporaryFolder();
  const [path, newPath] = [join(folder, 'new'), join(folder, 'old')];
  await writeFile(path, 'text');
  const held = Object.assign(new Error('held'), { code: 'EBUSY' });
  vi.mocked(rename).mockRejectedValueOnce(held);
  await expect(renameFile(path, newPath, 'linux')).rejects.toBe(held);
  // Two refusals cost two pauses of 100 ms; the third try reaches the real rename.
  vi.mocked(rename).mockRejectedValueOnce(held).mockRejectedValueOnce(held);
  await renameFile(path, newPath, 'win32');
  expect(await readFile(newPath, 'utf8')).toBe('text');
  // A missing file is not a held one, so this fails without waiting.
  await expect(renameFile(path, newPath, 'win32')).rejects.toMatchObject({ code: 'ENOENT' });

  vi.mocked(rm).mockRejectedValueOnce(held);
  await expect(deleteFile(newPath, 'linux')).rejects.toBe(held);
  vi.mocked(rm).mockRejectedValueOnce(held);
  await deleteFile(newPath, 'win32');
  await expect(readFile(newPath)).rejects.toMatchObject({ code: 'ENOENT' });
});
