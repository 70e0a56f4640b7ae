/*
 * Checks how tools that start other programs behave when a signal ends them or the process above
 * them. Each test runs a small script in a Node process of its own through runCode, lets the
 * signal arrive and compares what was printed. Output also serves as the clock: a test waits for a
 * known word before its next step.
 */
import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { writeFile } from 'node:fs/promises';
import { delimiter, join, resolve } from 'node:path';
import { text } from 'node:stream/consumers';
import { expect, test, vi } from 'vitest';
import { temporaryFolder } from '../test/temporary_folder.ts';

/** Runs code that may import our tools; what it prints is heard until nobody can print any more. */
function runCode(code: string, env = process.env): ChildProcess {
  const words = ['--input-type=module', '-e', code];
  // Code given with -e resolves relative imports against the working folder, so './run.mjs' is
  // found in tools.
  return spawn(process.execPath, words, {
    cwd: resolve('tools'),
    env,
  });
}

test('who is told to end waits for the program that it runs, and does nothing after it', async () => {
  const tidyUp = `process.on('SIGTERM', () => setTimeout(() => {
    console.error('tidied up');
    process.exit();
  }, 300));
  console.error('begun');
  setTimeout(() => {}, 20_000);`;
  const tool = runCode(`const { run } = await import('./run.mjs');
    await run(process.execPath, ['-e', ${JSON.stringify(tidyUp)}]);
    console.error('went on');`);
  const said: string[] = [];
  tool.stderr!.on('data', (part: Buffer) => said.push(String(part).trim()));
  // 'begun' is printed after the SIGTERM handler is set; a signal sent earlier could end the
  // program before it can tidy up.
  await once(tool.stderr!, 'data');
  tool.kill('SIGTERM');
  await once(tool, 'close');
  expect(said).toEqual(['begun', 'tidied up']);
});

test.runIf(process.platform !== 'win32')(
  'who is told to end together with the program that it runs does nothing after it',
  async () => {
    // Atomics.wait blocks the event loop for 500 ms, so the end of 'false' and the signal are both
    // pending when it goes on.
    const tool = runCode(`const { run } = await import('./run.mjs');
      const ended = run('false', []);
      // So it hears of the program's end first.
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 500);
      process.kill(process.pid, 'SIGTERM');
      await ended;
      console.error('went on');`);
    // Empty also means that no error about the failing 'false' was printed.
    expect(await text(tool.stderr!)).toBe('');
  },
);

test.runIf(process.platform !== 'win32')('system packages are installed to their end', async () => {
  const programs = await temporaryFolder();
  const write = (name: string, script: string) =>
    writeFile(join(programs, name), `#!/bin/sh\n${script}\n`, { mode: 0o755 });
  // Stays until a line comes on stdin, so the test decides when the installation ends.
  await write('apt-get', 'echo begun; read -r line; echo "$line"');
  await write('sudo', 'exec "$@"');
  const tool = runCode(
    `const { installDebianPackages } = await import('./system_packages.mjs');
    process.on('SIGTERM', () => console.error('told'));
    const installed = installDebianPackages(['one']);
    await installed;
    console.error('went on');`,
    { ...process.env, PATH: programs + delimiter + (process.env.PATH ?? '') },
  );
  let said = '';
  tool.stderr!.on('data', (part: Buffer) => (said += String(part)));
  // Tied to the end only, as the tool first says what it installs.
  await vi.waitFor(() => expect(said).toMatch(/begun\n$/));
  tool.kill('SIGTERM');
  await vi.waitFor(() => expect(said).toMatch(/told\n$/));
  tool.stdin!.end('finished\n');
  await once(tool, 'close');
  expect(said).toMatch(/begun\ntold\nfinished\n$/);
});

// spawn leaves out variables that are undefined, so the second case lacks npm_lifecycle_event even
// under npm. With 20 seconds to live, 'ended' comes long before 'ran on' could.
test.runIf(process.platform !== 'win32').each([
  ['npm ends when that has gone', 'start', 20_000, 'ended'],
  ['somebody else runs on without them', undefined, 2000, 'ran on'],
])('a program started by %s', async (_, npm_lifecycle_event, lifeMs, end) => {
  const orphan = `const { endWithNpm } = await import('./end_with_npm.mjs');
    process.on('SIGTERM', () => process.exit(console.log('ended')));
    endWithNpm();
    console.log('runs');
    setTimeout(() => console.log('ran on'), ${lifeMs});`;
  const parent = runCode(
    `const { spawn } = await import('node:child_process');
    const words = ['--input-type=module', '-e', ${JSON.stringify(orphan)}];
    spawn(process.execPath, words, { stdio: 'inherit' });`,
    { ...process.env, npm_lifecycle_event },
  );
  // SIGKILL leaves the parent no chance to pass anything on. The orphan inherited its stdout, so
  // the text below is complete only when the orphan has ended too.
  parent.stdout!.once('data', () => parent.kill('SIGKILL'));
  expect(await text(parent.stdout!)).toBe(`runs\n${end}\n`);
});
