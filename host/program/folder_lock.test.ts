import { expect, test, vi } from 'vitest';
import { FolderLock } from './folder_lock.ts';

/** As on Windows, where a missing disk has no parent that would be there. */
vi.mock(import('node:fs'), async (load) => ({ ...(await load()), existsSync: () => false }));
vi.mock(import('node:fs/promises'), async (load) => ({
  ...(await load()),
  mkdir: vi.fn().mockRejectedValue(Object.assign(new Error('missing'), { code: 'ENOENT' })),
}));

test('a folder on a disk that is not there is refused', async () => {
  await expect(FolderLock.take('/unplugged/orvy')).rejects.toMatchObject({ code: 'ENOENT' });
});
