/*
 * Runs one set of tests on real SQLite files twice, with handles in worker threads and in the
 * calling thread, so both must queue, fail and close alike. Each of those tests starts with a new
 * file in WAL mode and an empty table, reached through the shared `path` and `handle`. A test that
 * reopens its file stores the new handle there, so that the cleanup closes it. The last two tests
 * use `createDatabases` alone, for closing and for work side by side.
 */
import {
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, test } from 'vitest';
import type { HostDatabases } from '../../src/platform/host/databases.ts';
import { makeSmallDisk } from '../../test/small_disk.ts';
import type { Running } from '../service.ts';
import { createDatabases, createThreadDatabases } from './databases.ts';

const folder = mkdtempSync(join(tmpdir(), 'orvy_databases_'));
afterAll(() => rmSync(folder, { recursive: true }));

let fileCount = 0;
/**
 * Counts on across both runs, `1.db`, `2.db` and so forth, so no test meets the file of another.
 */
const newPath = (): string => join(folder, `${++fileCount}.db`);

const folders = { support: folder, temporary: folder };

describe.each([
  ['in threads of their own', createDatabases],
  ['in the calling thread', createThreadDatabases],
])('databases %s', (_, create) => {
  let databases: Running<HostDatabases>;
  beforeAll(async () => void (databases = await create(folders)));
  afterAll(() => databases.close());

  let path: string;
  let handle: number;
  beforeEach(async () => {
    path = newPath();
    handle = await databases.open(path);
    // WAL lets others read while one handle writes, and keeps the `-wal` and `-shm` files that
    // later tests look for.
    await databases.query(handle, { sql: 'PRAGMA journal_mode = WAL' });
    await databases.execute(handle, { sql: 'CREATE TABLE titles (id INTEGER PRIMARY KEY, name)' });
  });
  // Some tests have closed or deleted their file by now, so closing a closed handle must not fail.
  afterEach(() => databases.close(handle));

  const insert = (name: string, transaction?: number) =>
    databases.execute(
      handle,
      { sql: 'INSERT INTO titles (name) VALUES (?)', values: [name] },
      transaction,
    );
  const names = async (from = handle) => {
    const rows = await databases.query(from, { sql: 'SELECT name FROM titles ORDER BY id' });
    return rows.map((row) => row.name);
  };

  test('a statement of others waits for the end of the transaction', async () => {
    const transaction = await databases.begin(handle);
    // Not awaited here: it can't finish before the commit, so waiting for it would hang the test.
    const outside = insert('outside');
    const second = databases.begin(handle);
    await insert('inside', transaction);
    await databases.commit(handle, transaction);
    // The commit empties the queue in order: first this insert, then the second `begin`, which
    // holds up whatever comes behind it.
    await outside;
    await insert('second', await second);
    await databases.rollback(handle, await second);
    expect(await names()).toEqual(['inside', 'outside']);
  });

  test('an ended transaction takes no more statements', async () => {
    const transaction = await databases.begin(handle);
    await databases.rollback(handle, transaction);
    // Rolling back an ended transaction does nothing, so cleanup code may do it twice. A late
    // commit is an error, as checked below.
    await databases.rollback(handle, transaction);
    await expect(insert('late', transaction)).rejects.toMatchObject({ code: 'TRANSACTION_ENDED' });
    await expect(databases.commit(handle, transaction)).rejects.toMatchObject({
      code: 'TRANSACTION_ENDED',
    });
    expect(await names()).toEqual([]);
  });

  test('closing drops the open transaction and keeps the writes that waited behind it', async () => {
    await insert('inside', await databases.begin(handle));
    const waiting = insert('waiting');
    // The expectation is attached before the close, so the rejection has a handler when it comes.
    // This `begin` fails, yet the insert queued behind it still runs.
    const neverBegun = expect(databases.begin(handle)).rejects.toMatchObject({
      code: 'DATABASE_CLOSED',
    });
    const last = insert('last');
    await Promise.all([databases.close(handle), waiting, neverBegun, last]);
    await databases.close(handle);
    await expect(insert('late')).rejects.toMatchObject({ code: 'DATABASE_CLOSED' });

    handle = await databases.open(path);
    expect(await names()).toEqual(['waiting', 'last']);
  });

  test('a batch that fails leaves nothing, and its transaction goes on', async () => {
    // The second row repeats the id 7, so the batch fails after its first row was written. Only
    // undoing that row as well leaves nothing.
    const broken = [
      { sql: "INSERT INTO titles (id, name) VALUES (7, 'first')" },
      { sql: "INSERT INTO titles (id, name) VALUES (7, 'again')" },
    ];
    await expect(databases.batch(handle, broken)).rejects.toThrow('UNIQUE');
    const transaction = await databases.begin(handle);
    await insert('kept', transaction);
    await expect(databases.batch(handle, broken, transaction)).rejects.toThrow('UNIQUE');
    const rows = [[7], [7]];
    const sql = 'INSERT INTO titles (id) VALUES (?)';
    await expect(databases.executeMany(handle, sql, rows, transaction)).rejects.toThrow('UNIQUE');
    await databases.commit(handle, transaction);
    expect(await names()).toEqual(['kept']);
  });

  test('whole numbers stay whole, whatever the column', async () => {
    // Joining with an empty text shows how the number was bound: a 5 passed as a floating-point
    // value would come out as `5.0`.
    await databases.executeMany(handle, "INSERT INTO titles (name) VALUES (? || '')", [[5], [2.5]]);
    expect(await names()).toEqual(['5', '2.5']);
  });

  test('a full disk is told, and the handle is free again', async () => {
    const [size] = await databases.query(handle, { sql: 'PRAGMA page_count' });
    // With the limit at the present size, the small row still fits in a page that exists, while
    // 100,000 characters need new ones and fail as on a full disk.
    await databases.query(handle, { sql: `PRAGMA max_page_count = ${size!.page_count}` });
    const transaction = await databases.begin(handle);
    await insert('small', transaction);
    await expect(insert('x'.repeat(100_000), transaction)).rejects.toMatchObject({
      code: 'DISK_FULL',
    });
    // SQLite may have ended the transaction by itself; then this does nothing.
    await databases.rollback(handle, transaction);
    expect(await names()).toEqual([]);
  });

  test('a file can be read on a disk without a free byte, again and again', async (context) => {
    const full = mkdtempSync(join(folder, 'full-'));
    const disk = makeSmallDisk(full, context);
    const fullPath = join(full, 'a.db');
    const read = async () => {
      const opened = await databases.open(fullPath);
      await databases.query(opened, { sql: 'PRAGMA journal_mode = WAL' });
      const rows = await databases.query(opened, { sql: 'PRAGMA user_version' });
      await databases.close(opened);
      return rows;
    };
    // Runs while there is room, so that the file and its reserve exist before the disk fills up.
    await read();
    await disk.fill();
    for (let time = 0; time < 3; time++) expect(await read()).toEqual([{ user_version: 0 }]);
    // Takes the reserve away and fills the bytes this frees, so nothing is left to give up for the
    // shared memory.
    rmSync(`${fullPath}.reserve`);
    await disk.fill();
    await expect(read()).rejects.toMatchObject({ code: 'DISK_FULL' });
  });

  test('a file another handle writes is busy, and readable', async () => {
    const other = await databases.open(path);
    // Keeps the wait for the lock at 20 milliseconds, so the refused `begin` below comes quickly.
    await databases.query(other, { sql: 'PRAGMA busy_timeout = 20' });
    await insert('before');
    const transaction = await databases.begin(handle);
    await insert('unfinished', transaction);
    expect(await names(other)).toEqual(['before']);
    // The refusal comes at `begin`, not at the first write, so a transaction that has begun holds
    // the write lock already.
    await expect(databases.begin(other)).rejects.toMatchObject({ code: 'DATABASE_BUSY' });
    await databases.commit(handle, transaction);
    await databases.commit(other, await databases.begin(other));
    await databases.close(other);
  });

  test('a file outside of the folders of the app is neither opened, renamed nor deleted', async () => {
    const other = mkdtempSync(join(tmpdir(), 'orvy_others_'));
    const foreign = join(other, 'mail.db');
    writeFileSync(foreign, 'no database at all'.repeat(100));
    // By its text the path through this link lies inside the folder, and only following the link
    // shows that it leads out.
    symlinkSync(other, join(folder, 'link'));
    for (const way of [foreign, join(folder, 'link', 'mail.db')]) {
      for (const call of ['open', 'exists', 'delete', 'setAside'] as const) {
        await expect(databases[call](way)).rejects.toMatchObject({ code: 'PATH_OUTSIDE' });
      }
    }
    expect(readdirSync(other)).toEqual(['mail.db']);
    rmSync(join(folder, 'link'));
    rmSync(other, { recursive: true });
  });

  test('only its user can read a file and what lies beside it', async () => {
    await insert('secret');
    for (const file of [path, `${path}-wal`, `${path}-shm`]) {
      // The mask picks the bits of group and others: 0o600 gives 0, while 0o644 would give 0o044.
      expect(statSync(file).mode & 0o077).toBe(0);
    }
  });

  test('deleting closes the handles and leaves no file', async () => {
    await insert('old');
    expect(await databases.exists(path)).toBe(true);
    await databases.delete(path);
    // Deleting what is gone already must succeed.
    await databases.delete(path);
    // The path as a prefix also catches the files named after it, such as `-wal` and `.reserve`.
    expect(readdirSync(folder).filter((name) => join(folder, name).startsWith(path))).toEqual([]);
    await expect(names()).rejects.toMatchObject({ code: 'DATABASE_CLOSED' });
  });

  test('a damaged file is refused, and moved away only when it is damaged', async () => {
    // A healthy file stays where it is, which the missing answer tells, and its open handle goes
    // on working.
    expect(await databases.setAside(path)).toBeUndefined();
    expect(await names()).toEqual([]);

    const damagedPath = newPath();
    writeFileSync(damagedPath, 'no database at all'.repeat(100));
    await expect(databases.open(damagedPath)).rejects.toMatchObject({ code: 'DATABASE_DAMAGED' });
    const aside = await databases.setAside(damagedPath);
    expect(readFileSync(aside!, 'utf8')).toContain('no database at all');
    expect(await databases.exists(damagedPath)).toBe(false);
  });

  test('damage that only a later query meets is recognised too', async () => {
    // About 38,000 characters in all, so the table spreads over more than nine pages of 4096
    // bytes.
    const rows = Array.from({ length: 500 }, (__, number) => [`${number} `.repeat(20)]);
    await databases.executeMany(handle, 'INSERT INTO titles (name) VALUES (?)', rows);
    // Closing the last handle moves the WAL into the file itself, which is read and changed next.
    await databases.close(handle);
    const content = readFileSync(path);
    // Spares the first 8192 bytes, so the file still opens and the damage shows only when the
    // query reaches the later rows.
    writeFileSync(path, content.fill(0xff, 2 * 4096));

    handle = await databases.open(path);
    const count = databases.query(handle, { sql: 'SELECT sum(length(name)) FROM titles' });
    await expect(count).rejects.toMatchObject({ code: 'DATABASE_DAMAGED' });
    expect(await databases.setAside(path)).toContain('.damaged-');
    expect(await databases.exists(path)).toBe(false);
  });

  test('an index that differs from its table is damage, though each can be read', async () => {
    await insert('Dark');
    await databases.execute(handle, { sql: 'CREATE INDEX names ON titles (name)' });
    await databases.close(handle);
    const content = readFileSync(path);
    // The name is stored twice, in the table and in the index. Changing one copy to a word of
    // equal length keeps both readable but makes them disagree.
    content.write('Bark', content.lastIndexOf('Dark'));
    writeFileSync(path, content);

    handle = await databases.open(path);
    // Deleting the row has to find its index entry by the name, and no entry matches any more.
    const deletion = databases.execute(handle, { sql: 'DELETE FROM titles WHERE id = 1' });
    await expect(deletion).rejects.toMatchObject({ code: 'DATABASE_DAMAGED' });
    expect(await databases.setAside(path)).toContain('.damaged-');
  });

  test('a folder that is missing gives an error', async () => {
    await expect(databases.open(join(folder, 'missing', 'a.db'))).rejects.toMatchObject({
      code: 'DATABASE_FAILED',
    });
  });
});

test('what has closed opens no file any more, and waits for what it had begun', async () => {
  const path = newPath();
  writeFileSync(path, 'no database at all'.repeat(100));
  const databases = await createDatabases(folders);
  const begun = [databases.setAside(path), databases.open(newPath()), databases.delete(newPath())];
  // Takes either result, since what had begun may succeed or be refused, and handles rejections
  // that come during the close.
  const outcome = Promise.allSettled(begun);
  await databases.close();
  // Listed right after the close. Work still going on would change the folder later and break the
  // last comparison.
  const files = readdirSync(folder);
  await outcome;
  for (const call of ['open', 'setAside', 'delete'] as const) {
    await expect(databases[call](newPath())).rejects.toMatchObject({ code: 'DATABASE_CLOSED' });
  }
  expect(readdirSync(folder)).toEqual(files);
});

test('a long write holds up neither another file nor a reader of the same one', async () => {
  const databases = await createDatabases(folders);
  try {
    const path = newPath();
    const [writer, reader, other] = await Promise.all([
      databases.open(path),
      databases.open(path),
      databases.open(newPath()),
    ]);
    // The mode is kept in the file, so it holds for `reader` too, though only `writer` sets it.
    await databases.query(writer, { sql: 'PRAGMA journal_mode = WAL' });
    await databases.execute(writer, { sql: 'CREATE TABLE numbers (n)' });
    let written = false;
    // Left running on purpose; three million rows keep its thread busy while the other two handles
    // are used.
    const long = databases
      .execute(writer, {
        sql: `WITH RECURSIVE up(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM up WHERE n < 3000000)
              INSERT INTO numbers SELECT n FROM up`,
      })
      .then(() => (written = true));
    const count = { sql: 'SELECT count(*) AS count FROM numbers' };
    // The table is there but its rows aren't committed, so the reader counts 0 instead of waiting.
    expect(await databases.query(reader, count)).toEqual([{ count: 0 }]);
    await databases.execute(other, { sql: 'CREATE TABLE other (n)' });
    // Still false only if both calls above were answered before the write ended.
    expect(written).toBe(false);
    await long;
  } finally {
    await databases.close();
  }
});
