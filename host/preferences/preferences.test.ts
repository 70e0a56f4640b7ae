/*
 * Runs the preferences on real files, in a folder made for each test. What one instance has
 * written, and in some tests was then cut or spoilt, is opened by a second instance on the same
 * folder, which shows what a next start would find. The file system module is wrapped so that
 * files open for appending refuse to be cut through their handle. One test fakes the timers to
 * reach the tidying without waiting, and two use a disk small enough to fill.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdir, readdir, readFile, rm, truncate, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { beforeEach, expect, test, vi } from 'vitest';
import { buildProgram } from '../../test/build_program.ts';
import { makeSmallDisk } from '../../test/small_disk.ts';
import { temporaryFolder } from '../../test/temporary_folder.ts';
import { isUnfinished } from '../files/replace_file.ts';
import { createPreferences } from './preferences.ts';

/** As on Windows, where nobody may cut a file that is open for appending. */
vi.mock(import('node:fs/promises'), async (load) => {
  const real = await load();
  const openLikeWindows: typeof real.open = async (path, flags, mode) => {
    const file = await real.open(path, flags, mode);
    // Flags come as text or as a number. A text such as "w" turns into NaN, and NaN & O_APPEND is
    // 0, so such a file keeps its real truncate.
    const isAppending = flags === 'a' || (Number(flags) & real.constants.O_APPEND) !== 0;
    if (isAppending) {
      // Only the handle refuses; cutting by path still works.
      file.truncate = async () => {
        throw Object.assign(new Error('EPERM: operation not permitted'), { code: 'EPERM' });
      };
    }
    return file;
  };
  return { ...real, open: openLikeWindows };
});

let folder: string;

beforeEach(async () => {
  folder = await temporaryFolder();
});

/**
 * A function, since the folder is another one for each test.
 */
const file = (): string => join(folder, 'preferences.jsonl');

test('the next start finds texts, whole numbers and booleans, and no removed key', async () => {
  const preferences = await createPreferences(folder);
  // The line break and the quotes in the text must be escaped, or one value would spread over two
  // lines of the file.
  const values = { text: 'Été\n"1"', number: -12, yes: true, no: false, empty: '' };
  await preferences.write('gone', 'soon');
  // All are asked for in one go, so they share one write of the log.
  await Promise.all(Object.entries(values).map(([key, value]) => preferences.write(key, value)));
  await preferences.remove('gone');
  await preferences.remove('never there');
  await expect(preferences.write('number', 0.5)).rejects.toThrow(TypeError);

  expect(await preferences.readAll()).toEqual(values);
  // Nothing was closed before: a write that has been awaited is in the file already.
  expect(await (await createPreferences(folder)).readAll()).toEqual(values);
});

test('a finished write survives a kill at any moment', async () => {
  // A process of its own, since SIGKILL gives it no chance to finish or clean up anything.
  const program = await buildProgram('host/preferences/testing/endless_writer.ts');
  let finished = 0;
  for (let kill = 0; kill < 12; kill++) {
    const writer = spawn(process.execPath, [program, folder], {
      stdio: ['ignore', 'pipe', 'inherit'],
    });
    let said = '';
    writer.stdout.on('data', (text: Buffer) => (said += text.toString()));
    // At least one round is done by then, so there is a number to compare with.
    await once(writer.stdout, 'data');
    // From 0 to 77 ms after the first output, so that the kills hit different moments of a round.
    setTimeout(() => writer.kill('SIGKILL'), kill * 7);
    await once(writer, 'close');

    const before = finished;
    // "4\n5\n" splits into "4", "5" and an empty rest, and at(-2) is 5. If the kill cut the output
    // to "4\n5", it is 4, the last number said in full.
    finished = Number(said.split('\n').at(-2));
    // Each writer goes on from the number that it finds in the file.
    expect(finished).toBeGreaterThan(before);

    const preferences = await createPreferences(folder);
    const values = await preferences.readAll();
    await preferences.close();
    // It may be higher: the kill can fall between a write and the line that tells of it.
    expect(values.small).toBeGreaterThanOrEqual(finished);
    const [round, rest] = String(values.large).split(' ');
    expect(Number(round)).toBeGreaterThanOrEqual(finished);
    expect(rest).toHaveLength(300_000);
    // Keys repeat after 100 rounds, so a later round can have replaced this one only with a higher
    // number.
    expect(Number(values[`key ${finished % 100}`])).toBeGreaterThanOrEqual(finished);
  }
  // A kill may leave what the next rewriting uses up, but never a copy said to be damaged.
  const names = (await readdir(folder)).filter((name) => !isUnfinished(name));
  expect(names).toEqual(['', '.copy', '.reserve'].map((ending) => `preferences.jsonl${ending}`));
}, 60_000);

test('a line that a crash broke off is left out, and the next write takes its place', async () => {
  await writeFile(file(), '["a",1]\n["b","half a val');
  // The whole lines end after 8 bytes. The write cuts the file there and then adds its own line,
  // so the half line can't run into it.
  await (await createPreferences(folder)).write('c', 3);
  expect(await (await createPreferences(folder)).readAll()).toEqual({ a: 1, c: 3 });
  expect((await readdir(folder)).join()).not.toContain('damaged');
});

test('what was removed or replaced is soon gone from the file, also after a kill', async () => {
  // Only these two are faked; the file operations still run in real time.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  try {
    const preferences = await createPreferences(folder);
    await preferences.write('kept', 'value');
    await preferences.write('sources', '[hunter2, rest]');
    await preferences.write('sources', '[rest]');
    // The first instance is left without closing, as after a kill, and its timer never fires. This
    // start finds three lines for two keys and tidies at once.
    const next = await createPreferences(folder);
    await next.write('new', 1);
    // The write had to queue behind the tidying, so the file is already rewritten here.
    expect(await readFile(file(), 'utf8')).toBe(
      '["kept","value"]\n["sources","[rest]"]\n["new",1]\n',
    );

    await next.remove('sources');
    // This only puts the rewriting into the queue; awaiting the next write makes sure that it is
    // done.
    vi.advanceTimersByTime(5000);
    await next.write('last', 2);
    expect(await readFile(file(), 'utf8')).toBe('["kept","value"]\n["new",1]\n["last",2]\n');
    expect(await readFile(`${file()}.copy`, 'utf8')).not.toContain('rest');
  } finally {
    vi.useRealTimers();
  }
});

test.each([
  ['a broken line', '["a",1]\n["b",2\n["c",3]\n', { a: 1, c: 3 }],
  ['a value that is none', '["a",1]\n["b",{}]\n', { a: 1 }],
  ['something else at the end', '["a",1]\n\0\0\0\0', { a: 1 }],
  ['nothing of ours', 'PK\x03\x04', {}],
])('a damaged file is kept aside and its good values are used: %s', async (_, content, values) => {
  // Keeps the message out of the test's output and counts it.
  const message = vi.spyOn(console, 'error').mockReturnValue();
  await writeFile(file(), content);
  const preferences = await createPreferences(folder);
  expect(await preferences.readAll()).toEqual(values);
  await preferences.write('new', 'value');

  const kept = (await readdir(folder)).find((name) => name.includes('damaged')) ?? '';
  // The copy kept aside has the content as it was found, not the values that could be read.
  expect(await readFile(join(folder, kept), 'utf8')).toBe(content);
  expect(message).toHaveBeenCalledExactlyOnceWith(expect.stringContaining(kept));

  expect(await (await createPreferences(folder)).readAll()).toEqual({ ...values, new: 'value' });
  // The first start has mended the file, so the second has nothing to report.
  expect(message).toHaveBeenCalledOnce();
  message.mockRestore();
});

test('what a damaged file lost comes from the last good copy, and nothing that was removed since', async () => {
  const message = vi.spyOn(console, 'error').mockReturnValue();
  const preferences = await createPreferences(folder);
  for (const key of ['a', 'b', 'c']) await preferences.write(key, 1);
  await preferences.close();
  // A start that finds values but no copy writes one, here with a, b and c at 1. The two changes
  // after it are in the file alone.
  const next = await createPreferences(folder);
  await next.write('a', 2);
  await next.remove('c');
  const content = await readFile(file(), 'utf8');
  await writeFile(file(), content.replace('["b",1]', '\0\0\0'));
  // b comes from the copy. The whole lines of the file are read on top of it, so a becomes 2 and
  // the removal of c still counts.
  expect(await (await createPreferences(folder)).readAll()).toEqual({ a: 2, b: 1 });
  message.mockRestore();
});

test.each<[string, (length: number) => Promise<void>]>([
  ['cut within a line', (length) => truncate(file(), length - 3)],
  ['cut between lines', () => truncate(file(), '["a",1]\n'.length)],
  ['emptied', () => truncate(file(), 0)],
  ['gone', () => rm(file())],
])('a file that is %s loses nothing that the copy holds, and people are told', async (_, cut) => {
  const message = vi.spyOn(console, 'error').mockReturnValue();
  const preferences = await createPreferences(folder);
  for (const key of ['a', 'sources', 'b', 'sources']) await preferences.write(key, 1);
  await preferences.remove('sources');
  // Five lines hold two values, so closing rewrites the copy and the file to the same 16 bytes.
  await preferences.close();
  // Each cut leaves the file shorter than its copy, which gives it away. At 13 bytes its end alone
  // would pass for a line that a crash broke off.
  await cut((await readFile(file())).length);
  // The first start mends the file and tells of it; the second finds it whole.
  for (const isNews of [true, false]) {
    const next = await createPreferences(folder);
    expect(await next.readAll()).toEqual({ a: 1, b: 1 });
    expect(await next.takeDamage()).toBe(isNews);
    await next.close();
  }
  expect(message).toHaveBeenCalledOnce();
  message.mockRestore();
});

test('a copy that can not be replaced takes nothing from the file', async () => {
  await mkdir(`${file()}.copy`);
  const preferences = await createPreferences(folder);
  for (const value of ['long '.repeat(100), 'old']) await preferences.write('key', value);
  // Two lines for one key make this rewrite the file. A copy that fails is removed then, and the
  // rewriting goes on without it.
  await preferences.close();
  await preferences.write('other', 'new');
  expect(await readFile(file(), 'utf8')).toBe('["key","old"]\n["other","new"]\n');
  expect(await (await createPreferences(folder)).readAll()).toEqual({ key: 'old', other: 'new' });
});

test('a file that was cut short on a full disk loses nothing, however much is added before it is mended', async (context) => {
  const disk = makeSmallDisk(folder, context);
  const message = vi.spyOn(console, 'error').mockReturnValue();
  const preferences = await createPreferences(folder);
  await preferences.write('a', 1);
  await preferences.write('sources', 'x'.repeat(300));
  await preferences.close();
  // This start writes the copy, which the first instance had no reason to do.
  await (await createPreferences(folder)).close();
  await truncate(file(), '["a",1]\n'.length);
  await rm(`${file()}.reserve`);
  await disk.fill();
  const damaged = await createPreferences(folder);
  // The last block of the file has room for it.
  await damaged.write('b', 'y'.repeat(500));
  // The file has grown to 8 + 1 + 509 = 518 bytes and its copy has 323, so the length no longer
  // shows the cut. The empty line before the new one still does.
  await damaged.close();
  const values = { a: 1, sources: 'x'.repeat(300), b: 'y'.repeat(500) };
  // In the first round the disk is still full, so the damage stays and is told again. In the
  // second there is room to mend it, and the start after that has no news.
  for (const mend of [async () => undefined, () => disk.free()]) {
    await mend();
    const next = await createPreferences(folder);
    expect(await next.readAll()).toEqual(values);
    expect(await next.takeDamage()).toBe(true);
    await next.close();
  }
  expect(await (await createPreferences(folder)).takeDamage()).toBe(false);
  message.mockRestore();
});

test('a full disk fails the write and leaves the old values', async (context) => {
  const disk = makeSmallDisk(folder, context);
  const preferences = await createPreferences(folder);
  await preferences.write('key', 'old');
  const tooLarge = preferences.write('key', 'x'.repeat(2_000_000));
  await expect(tooLarge).rejects.toMatchObject({ code: 'DISK_FULL' });
  // Values in memory change only after their lines are in the file.
  expect(await preferences.readAll()).toEqual({ key: 'old' });

  // A failed write doesn't hold up the queue, and nothing of it stays in front of this line.
  await preferences.write('other', 'fits');
  const values = { key: 'old', other: 'fits' };
  expect(await (await createPreferences(folder)).readAll()).toEqual(values);

  // What people change meanwhile is kept, and nobody is kept out whose file is damaged, too.
  await disk.fill();
  for (let change = 0; change < 50; change++)
    await preferences.write('key', `${change}`.repeat(99));
  await preferences.close();
  const message = vi.spyOn(console, 'error').mockReturnValue();
  await rm(`${file()}.reserve`);
  await disk.fill();
  const content = await readFile(file(), 'utf8');
  // Without its quote the line can't be parsed, so this value has to come from the copy.
  await writeFile(file(), content.replace('["other"', '["other'));
  const damaged = await createPreferences(folder);
  expect(await damaged.readAll()).toEqual({ key: '49'.repeat(99), other: 'fits' });
  expect(await damaged.takeDamage()).toBe(true);
  await damaged.close();
  // What was kept aside is removed again if the mending fails for want of room.
  expect((await readdir(folder)).join()).not.toContain('damaged');
  message.mockRestore();
});
