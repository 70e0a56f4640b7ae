/*
 * Tries setBuildAside on a tiny checkout in a temporary folder, made anew for each test. Its host
 * imports one package that requires another, so a copy runs only if needs of needs are copied too.
 * Each call gets a process of its own, since a build counts as used while a process named in its
 * users folder lives.
 */
import { execFileSync, spawn } from 'node:child_process';
import { existsSync, mkdirSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join, resolve } from 'node:path';
import { beforeEach, expect, test } from 'vitest';
import { temporaryFolder } from '../test/temporary_folder.ts';

let checkout: string;

beforeEach(async () => {
  checkout = await temporaryFolder();
  write('package.json', { type: 'module' });
  write('dist/page/index.html', '');
  write('dist/host/main.js', `import text from "database"; console.log(text);`);
  writePackage(
    'database',
    { dependencies: { bindings: '1' } },
    `module.exports = require('bindings');`,
  );
  writePackage('bindings', {}, `module.exports = 'It runs';`);
});

function write(file: string, content: string | object): void {
  const path = join(checkout, file);
  mkdirSync(dirname(path), { recursive: true });
  writeFileSync(path, typeof content === 'string' ? content : JSON.stringify(content));
}

function writePackage(name: string, about: object, code: string): void {
  write(`node_modules/${name}/package.json`, about);
  write(`node_modules/${name}/index.js`, code);
}

const tool = resolve('tools/set_build_aside.mjs');
/**
 * With -e there is no script path, so the build's name is at argv[1].
 */
const script = `const { setBuildAside } = await import(${JSON.stringify(tool)});
console.log(setBuildAside(process.argv[1]));`;

function setAside(build: string): string {
  const words = ['--input-type=module', '-e', script, build];
  return execFileSync(process.execPath, words, { cwd: checkout, encoding: 'utf8' }).trim();
}

test('a build runs on while packages and build are replaced', () => {
  const program = setAside('first');
  rmSync(join(checkout, 'node_modules'), { recursive: true });
  rmSync(join(checkout, 'dist/host'), { recursive: true });
  // With the checkout's packages gone, both can only come from the copy.
  expect(execFileSync(process.execPath, [program], { encoding: 'utf8' })).toBe('It runs\n');
});

test('the next build removes those that nobody runs', () => {
  // The process that set 'unused' aside has ended by the second call, which therefore removes it.
  const [unused, used] = [setAside('unused'), setAside('used')];
  expect(existsSync(unused)).toBe(false);
  const user = spawn(process.execPath, ['-e', 'setTimeout(() => {}, 60_000)']);
  write(`dist/runs/used/users/${user.pid}`, '');
  setAside('new');
  expect(existsSync(used)).toBe(true);
  user.kill();
});

test('a build whose removal was broken off is copied anew', () => {
  const program = setAside('first');
  // Without host/main.js the folder counts as missing: what is left is cleared, then copied again.
  rmSync(program);
  expect(existsSync(setAside('first'))).toBe(true);
});
