/*
 * Checks with fake timers how rarely the index is written during steady use, and that closing it
 * saves what still waits.
 */
import { join } from 'node:path';
import { afterEach, expect, test, vi } from 'vitest';
import { temporaryFolder } from '../../test/temporary_folder.ts';
import { replaceFile } from '../files/replace_file.ts';
import { ImageIndex } from './image_index.ts';

vi.mock(import('../files/replace_file.ts'), { spy: true });

afterEach(() => {
  vi.useRealTimers();
});

test('an evening of pictures hardly writes to the disk, and an ordinary end loses none', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const path = join(await temporaryFolder(), 'images.json');
  const index = await ImageIndex.open(path);
  const names = Array.from({ length: 60 }, (_, second) => `picture ${second}`);
  for (const name of names) {
    index.set(name, { fetchedAt: 1, usedAt: 1 });
    vi.advanceTimersByTime(1000);
  }
  // The timer set at second 0 writes at second 30, and the one set then writes at second 60. The
  // entry added next is still waiting when `close` writes it.
  expect(vi.mocked(replaceFile).mock.calls.length).toBeLessThanOrEqual(2);
  index.set('the last', { fetchedAt: 1, usedAt: 1 });
  await index.close();
  expect((await ImageIndex.open(path)).names).toEqual([...names, 'the last']);
});
