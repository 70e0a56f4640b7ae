/*
 * Runs the file service on a real temporary folder and checks what lies on disk afterwards. Before
 * each test a fresh data folder gets an allowed folder, support, and beside it a file that the
 * service must neither read nor change. The tests go through the ordinary life of a file, paths
 * and links that lead outside, writes that overlap, and the clearing of damaged copies.
 */
import { mkdir, readdir, readFile, symlink, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { beforeEach, expect, test } from 'vitest';
import type { HostFiles } from '../../src/platform/host/files.ts';
import { temporaryFolder } from '../../test/temporary_folder.ts';
import { createFiles } from './files.ts';

let data: string;
let support: string;
let files: HostFiles;

beforeEach(async () => {
  data = await temporaryFolder();
  support = join(data, 'support');
  await mkdir(support);
  await mkdir(join(data, 'temporary'));
  // In neither of the two folders handed to createFiles, so each way to it has to be refused.
  await writeFile(join(data, 'secret'), 'of others');
  files = await createFiles({ support, temporary: join(data, 'temporary') });
});

test('what is written can be read, streamed, listed and deleted', async () => {
  const folder = join(support, 'guides', 'one');
  const path = join(folder, 'guide.xml');
  // More than two stream parts of 256 KiB: 262,144 bytes twice and 75,712 more. The pattern
  // repeats after 251 bytes, which doesn't divide the part size, so swapped or repeated parts
  // would show.
  const content = new Uint8Array(600_000).map((_, index) => index % 251);

  await files.createFolder(folder);
  await files.write(path, content);

  expect(await files.size(path)).toBe(600_000);
  expect(await files.list(folder)).toEqual(['guide.xml']);
  expect(Buffer.compare(await files.read(path), content)).toBe(0);
  const streamed = await new Response(await files.stream(path)).arrayBuffer();
  expect(Buffer.compare(new Uint8Array(streamed), content)).toBe(0);

  await files.delete(join(support, 'guides'));
  expect(await files.exists(path)).toBe(false);
  expect(await files.size(path)).toBeUndefined();
  expect(await files.list(folder)).toEqual([]);
  await expect(files.read(path)).rejects.toMatchObject({ code: 'FILE_MISSING' });
  await expect(files.stream(path)).rejects.toMatchObject({ code: 'FILE_MISSING' });
});

test('no path leads out of the folders of the app', async () => {
  await symlink(data, join(support, 'door'));
  await symlink(join(data, 'secret'), join(support, 'window'));

  // A neighbour, a climb with dots, ways through a linked folder, also to something that doesn't
  // exist yet, a linked file, a relative path, and a name that merely starts like the allowed
  // folder.
  const reads = [
    join(data, 'secret'),
    `${support}/../secret`,
    join(support, 'door', 'secret'),
    join(support, 'door', 'new', 'file'),
    join(support, 'window'),
    'secret',
    `${support}-other`,
  ];
  for (const path of reads) {
    const refused = { code: 'PATH_OUTSIDE' };
    await expect(files.read(path), path).rejects.toMatchObject(refused);
    await expect(files.exists(path), path).rejects.toMatchObject(refused);
    await expect(files.createFolder(path), path).rejects.toMatchObject(refused);
  }
  // Here the allowed folder itself is refused, too. The link to a file is left out, since writing
  // and deleting act on the link.
  for (const path of [support, join(support, 'door', 'secret'), `${support}/../secret`]) {
    await expect(files.write(path, ''), path).rejects.toMatchObject({ code: 'PATH_OUTSIDE' });
    await expect(files.delete(path), path).rejects.toMatchObject({ code: 'PATH_OUTSIDE' });
  }
});

test('writing or deleting a link leaves alone what it leads to', async () => {
  const link = join(support, 'link');
  await symlink(join(data, 'secret'), link);
  await files.write(link, 'ours');
  expect(await files.read(link)).toEqual(new TextEncoder().encode('ours'));

  await symlink(data, join(support, 'door'));
  await files.delete(join(support, 'door'));
  expect(await readFile(join(data, 'secret'), 'utf8')).toBe('of others');
});

test('writes of one file at the same time end with the last one whole', async () => {
  const path = join(support, 'state.json');
  // The last text has 9,300 characters and the first 10,000, so remains of an earlier write would
  // show.
  const contents = Array.from({ length: 20 }, (_, index) => `${index} `.repeat(5000 - index * 100));
  await Promise.all(contents.map((content) => files.write(path, content)));
  expect(await readFile(path, 'utf8')).toBe(contents.at(-1));
  // Read without the service, as its list would hide unfinished files.
  expect(await readdir(support)).toEqual(['state.json']);
});

test("only Orvy's own copies of damaged files are deleted, not what people keep beside them", async () => {
  // A digit has to follow the mark, and .db, .jsonl or .json has to precede it; an ending such as
  // -wal may come after.
  const copies = ['secrets.json.damaged-1790000000000', 'support/x.db.damaged-2026-09-01-wal'];
  const others = ['photo.damaged-corner.jpg', 'support/x.db', 'secret'];
  for (const name of [...copies, ...others]) await writeFile(join(data, name), '');
  await (
    await createFiles({ support, temporary: join(data, 'temporary') }, data)
  ).deleteDamagedCopies();
  const left = await readdir(data, { recursive: true });
  expect(left.toSorted()).toEqual([...others, 'support', 'temporary'].toSorted());
});
