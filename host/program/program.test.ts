/*
 * Starts the built program in child processes and judges it from outside: by what it prints, its
 * exit code, its files and its answers over HTTP. ORVY_HOST_BUILD has to name the folder that
 * holds main.js. Starts within a test share one temporary data folder unless they name another, so
 * a later one meets the lock and the host.json of an earlier one. Hosts may be left running at the
 * end of a test, because run notes them for the clean-up.
 */
import { type ChildProcess, execFileSync, spawn, type SpawnOptions } from 'node:child_process';
import { once } from 'node:events';
import { chmod, chown, cp, mkdir, readdir, readFile, rm, stat, writeFile } from 'node:fs/promises';
import { createServer } from 'node:net';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { WebSocket } from 'ws';
import { makeSmallDisk } from '../../test/small_disk.ts';
import { temporaryFolder } from '../../test/temporary_folder.ts';
import { readArguments } from './arguments.ts';
import { knock } from './door.ts';
import { readOwner } from './folder_lock.ts';

/**
 * Anchored at both ends, so it also fails when anything else was printed along with the line. The
 * groups are the port and the token.
 */
const READY = /^Orvy is ready: http:\/\/127\.0\.0\.1:(\d+)\/\?token=(\w+)\n$/;

let folder: string;
let running: ChildProcess[];

beforeEach(async () => {
  folder = await temporaryFolder();
  running = [];
});

afterEach(() => {
  for (const host of running) host.kill('SIGKILL');
});

function startProgram(...words: string[]): ChildProcess {
  return runProgram(process.env.ORVY_HOST_BUILD ?? '', ...words);
}

function runProgram(build: string, ...words: string[]): ChildProcess {
  return run(join(build, 'main.js'), ['--no-window', ...words]);
}

/** Node takes no flags of a browser, and ends at once. */
function startWithBrokenWindow(): ChildProcess {
  const env = { ...process.env, DISPLAY: ':0', CHROMIUM_PATH: process.execPath };
  return run(join(process.env.ORVY_HOST_BUILD ?? '', 'main.js'), [], { env });
}

/**
 * The words come after the shared folder, so a test can pass --data once more and count on the
 * later one.
 */
function run(program: string, words: readonly string[], options: SpawnOptions = {}): ChildProcess {
  const host = spawn(process.execPath, [program, '--data', folder, ...words], options);
  running.push(host);
  return host;
}

async function firstLine(host: ChildProcess): Promise<string> {
  // Read from the beginning, so that the error below can carry all that the host complained about.
  const complaint = text(host.stderr!);
  const line = once(host.stdout!, 'data').then(([data]) => String(data));
  // Unlike exit, close comes after the output streams have ended, so a line printed just before
  // the end still wins. The race also handles this promise when the host closes after its line, so
  // no rejection goes astray.
  const failure = once(host, 'close').then(async () => Promise.reject(new Error(await complaint)));
  return Promise.race([line, failure]);
}

/** Connects to the host as its page does. */
async function openPage(ready: string): Promise<() => void> {
  const address = new URL(/http\S+/.exec(ready)?.[0] ?? '');
  const entrance = await fetch(address);
  const cookie = entrance.headers.get('set-cookie')?.split(';')[0];
  // The entrance sends the page on to an address with the key behind the #. The socket needs this
  // key in its path, besides the cookie and the origin.
  const [, key] = /url=\/#(\w+)/.exec(await entrance.text()) ?? [];
  const headers = { cookie, origin: address.origin };
  const socket = new WebSocket(`ws://${address.host}/${key}/host?page=a`, { headers });
  await once(socket, 'open');
  return () => socket.close();
}

async function end(host: ChildProcess, signal: NodeJS.Signals): Promise<unknown> {
  host.kill(signal);
  // The code is null when the signal itself killed the process, and a number when the host ended
  // on its own terms.
  const [code] = (await once(host, 'exit')) as [number | null];
  return code;
}

test('a second start leads to the host that runs, with a fresh token', async () => {
  const [, port, token] = READY.exec(await firstLine(startProgram())) ?? [];
  const second = startProgram();
  // Reading all of the output also waits until the second start has ended, which it does once it
  // has printed the address.
  const [, samePort, freshToken] = READY.exec(await text(second.stdout!)) ?? [];
  expect(samePort).toBe(port);
  expect(freshToken).toMatch(/\w{16}/);
  expect(freshToken).not.toBe(token);
});

test('where no window opens, a page that comes leaves the other printed addresses good', async () => {
  const host = startWithBrokenWindow();
  // The window has to have failed before the next start comes, hence the wait for stderr too. That
  // start makes the host try its window again, and gets an address when this fails as well.
  const [ready] = await Promise.all([firstLine(host), once(host.stderr!, 'data')]);
  const closePage = await openPage(await firstLine(startProgram()));
  const [address = ''] = /http\S+/.exec(ready) ?? [];
  expect((await fetch(address)).status).toBe(200);
  closePage();
});

test.each([
  ['another build', (owner: string) => owner],
  ['a version that names no build', (owner: string) => owner.replace(/,"build":"[^"]*"/, '')],
])('a host of %s ends and gives way to a new start', async (_, told) => {
  const old = startProgram();
  const closePage = await openPage(await firstLine(old));
  const ownerFile = join(folder, 'host.json');
  // The first case writes the same text back, as there the copied program alone makes the
  // difference. The second case takes the build out, which can't equal that of a new start either.
  await writeFile(ownerFile, told(await readFile(ownerFile, 'utf8')));

  const built = process.env.ORVY_HOST_BUILD ?? '';
  const newer = `${built}_newer`;
  // A build is known by its program's path and time of change, so a copy in another folder counts
  // as another build.
  await cp(built, newer, { recursive: true });
  // Waited for together: the new host prints its line only after the old one gave up the lock, and
  // by then the old one's exit could be missed.
  const [ready, [code]] = await Promise.all([
    firstLine(runProgram(newer)),
    once(old, 'exit') as Promise<[number | null]>,
  ]);
  expect(code).toBe(0);
  expect(ready).toMatch(READY);
  closePage();
  await rm(newer, { recursive: true });
});

test('a start while the old host is ending waits for it and runs by itself', async () => {
  const ending = startProgram();
  const closePage = await openPage(await firstLine(ending));
  const owner = (await readOwner(folder))!;
  const options = readArguments([]);
  expect(await knock(owner, options)).toMatchObject({ shown: false });
  // A page gets a moment to save what it holds.
  ending.kill('SIGTERM');
  // An ending host refuses with status 500, which knock throws and String turns into text. A knock
  // that is still welcomed yields an object, so the poll goes on. The open page matters here: it
  // holds the ending up by 300 ms, in which the door still answers.
  await expect.poll(() => knock(owner, options).catch(String)).toContain('500');
  const [address = ''] = /http\S+/.exec(await firstLine(startProgram())) ?? [];
  expect((await fetch(address)).status).toBe(200);
  closePage();
});

test.each([
  [['--surface', 'tv'], '--surface'],
  [['--port', '1', '--backend', 'http://other.test'], '--port, --backend'],
])('a start that asks for %j says what the running host can not take', async (words, names) => {
  await firstLine(startProgram('--surface', 'desktop'));
  const second = startProgram(...words);
  const said = text(second.stderr!);
  expect((await once(second, 'exit'))[0]).toBe(1);
  // The names stand between fixed words, so an option that was not asked for would make this fail
  // too.
  expect(await said).toContain(`can't take other values for ${names} now.`);
});

test('of many starts at once one becomes the host', async () => {
  const lines = await Promise.all([1, 2, 3, 4].map(() => firstLine(startProgram())));
  expect(new Set(lines.map((line) => READY.exec(line)?.[1])).size).toBe(1);
});

test('a killed host leaves its folder and its address to the next one', async () => {
  const killed = startProgram();
  const [, port] = READY.exec(await firstLine(killed)) ?? [];
  await end(killed, 'SIGKILL');
  // Takes the port that belongs to this folder, so the next host has to settle for another one.
  const blocker = createServer().listen(Number(port), '127.0.0.1');
  const other = startProgram();
  expect(await firstLine(other)).toMatch(READY);
  blocker.close();
  await end(other, 'SIGTERM');
  // The usual port is worked out from the folder's path alone, so it comes back as soon as it is
  // free.
  expect(READY.exec(await firstLine(startProgram()))?.[1]).toBe(port);
});

test('a damaged lock keeps nobody out, and still lets one in alone', async () => {
  // These 15 characters repeated 500 times make 7,500 bytes that SQLite takes for no database. The
  // starts then empty the file in place and compete for the same lock.
  await writeFile(join(folder, 'host.lock'), 'no lock of ours'.repeat(500));
  const lines = await Promise.all([1, 2, 3].map(() => firstLine(startProgram())));
  expect(new Set(lines.map((line) => READY.exec(line)?.[1])).size).toBe(1);
});

test('a full disk keeps nobody out, and a second start finds the first', async (context) => {
  const disk = makeSmallDisk(folder, context);
  const first = startProgram();
  expect(await firstLine(first)).toMatch(READY);
  first.kill('SIGTERM');
  await once(first, 'close');
  // Filled only after a first run, which left host.json.new behind. The next host writes its
  // address into the room of that file, and the second start below needs it to find the way.
  await disk.fill();
  const host = startProgram();
  // Brings a complaint into the race, so that a failed start shows its words in the comparison
  // with READY.
  const failure = text(host.stderr!).then((said) => said || undefined);
  const ready = await Promise.race([firstLine(host), failure]);
  expect(ready).toMatch(READY);
  const second = READY.exec(await text(startProgram().stdout!));
  expect(second?.[1]).toBe(READY.exec(ready!)?.[1]);
  host.kill('SIGTERM');
  await once(host, 'close');
});

test('a folder that was in use and can only be read now is named with the reason', async (context) => {
  makeSmallDisk(folder, context);
  const first = startProgram();
  await firstLine(first);
  await end(first, 'SIGTERM');
  // The system refuses this while a file is open for writing, so the first host has to be gone by
  // now.
  execFileSync('mount', ['-o', 'remount,ro', folder]);
  const said = await text(startProgram().stderr!);
  expect(said).toMatch(/^Orvy can't use the data folder \S+: it lies on a read-only disk[^\n]+\n$/);
  expect(said).toContain(folder);
});

test.runIf(process.platform !== 'win32')(
  'a folder that its user may no longer write is named, and not the file that met it first',
  async () => {
    const build = process.env.ORVY_HOST_BUILD ?? '';
    // Root may write everywhere.
    const uid = process.getuid?.() === 0 ? 65_534 : undefined;
    // The other user has to own the data folder for the first run, and to be able to enter the
    // build.
    if (uid !== undefined) await Promise.all([chown(folder, uid, uid), chmod(build, 0o755)]);
    const start = () => run(join(build, 'main.js'), ['--no-window'], { uid });
    const first = start();
    await firstLine(first);
    await end(first, 'SIGTERM');
    // Reading and entering still work, but nothing in the folder can be created or renamed. The
    // files of the first run exist already, and the message must name the folder instead of one of
    // them.
    await chmod(folder, 0o500);
    const said = await text(start().stderr!);
    expect(said).toBe(
      `Orvy can't use the data folder ${folder}: it may not be written. Choose another one with --data DIR.\n`,
    );
  },
);

test('a host that is told to end does so cleanly, and only its user can read what it wrote', async () => {
  // Earlier versions left such files.
  await mkdir(join(folder, 'support'), { mode: 0o755 });
  // Readable for others on purpose: the host has to tighten what it finds, not only what it
  // creates.
  await writeFile(join(folder, 'preferences.jsonl'), '["a",1]\n', { mode: 0o644 });
  const host = startProgram();
  await firstLine(host);
  const names = await readdir(folder);
  expect(names).toContain('host.json');
  for (const name of names) {
    // The mask keeps the rights of group and others: 0o644 would leave 0o044, while 0o600 leaves
    // 0. The name is compared along with it so that a failure tells which file it was.
    expect([name, (await stat(join(folder, name))).mode & 0o077]).toEqual([name, 0]);
  }
  expect(await end(host, 'SIGTERM')).toBe(0);
  // The end renames it to host.json.new, so no later start is led to a host that is gone.
  expect(await readdir(folder)).not.toContain('host.json');
});

test('a port in use ends the start with one line', async () => {
  const [, port = ''] = READY.exec(await firstLine(startProgram())) ?? [];
  // With a folder of its own the second host gets its lock, and so comes as far as the port.
  const other = join(folder, 'other');
  const host = startProgram('--data', other, '--port', port);
  const said = await text(host.stderr!);
  expect(said).toMatch(/^Orvy can't use the port [^\n]+\n$/);
  expect(said).toContain(`port ${port}: another program uses it.`);
  // The exit may have come while stderr was being read, and waiting for it then would never end.
  expect(host.exitCode ?? (await once(host, 'exit'))[0]).toBe(1);
});

test.each([
  ['file/data', 'a part of its path is a file'],
  ['file', 'there is a file of that name'],
])('a folder that cannot be one is named with the reason: %s', async (name, reason) => {
  await writeFile(join(folder, 'file'), '');
  const data = join(folder, name);
  expect(await text(startProgram('--data', data).stderr!)).toContain(`${data}: ${reason}`);
});

test.runIf(process.platform === 'linux')(
  'a place that takes no folders ends the start',
  async () => {
    // Nobody can create folders in /proc, and the failure reads like a missing parent. Since /proc
    // itself exists, the climb through the parents stops there instead of going round forever.
    const host = startProgram('--data', '/proc/orvy/data');
    expect(await text(host.stderr!)).toContain('/proc/orvy/data: its disk is missing');
  },
);
