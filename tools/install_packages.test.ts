import { spawnSync } from 'node:child_process';
import { copyFileSync, mkdirSync, writeFileSync } from 'node:fs';
import { dirname, join, resolve } from 'node:path';
import { beforeEach, expect, test } from 'vitest';
import { temporaryFolder } from '../test/temporary_folder.ts';

const NATIVE_FILE = 'node_modules/better-sqlite3/build/Release/better_sqlite3.node';
const NATIVE_VERSION = 'node_modules/.orvy_native_version';
const ADAPTS = 'Adapting the packages of Orvy to this machine …\n';
const FORBIDDEN = 'Please run: npm rebuild --ignore-scripts=false\n';

/** Stands in for npm: all that it leaves comes from install scripts. */
const npm = `const { mkdirSync, writeFileSync } = require('node:fs');
if (process.env.RUNS_SCRIPTS) {
  mkdirSync(${JSON.stringify(dirname(NATIVE_FILE))}, { recursive: true });
  writeFileSync(${JSON.stringify(NATIVE_FILE)}, 'new');
}`;
const script = `const tools = ${JSON.stringify(resolve('tools'))};
const { runTool } = await import(tools + '/run.mjs');
const { installPackages } = await import(tools + '/install_packages.mjs');
await runTool(installPackages);`;

let checkout: string;

beforeEach(async () => {
  checkout = await temporaryFolder();
  write('npm.cjs', npm);
  for (const file of ['package-lock.json', 'node_modules/.package-lock.json']) {
    write(file, '{ "packages": {} }');
  }
});

function write(file: string, text: string): void {
  const path = join(checkout, file);
  mkdirSync(dirname(path), { recursive: true });
  writeFileSync(path, text);
}

/** Answers what people read: nothing when the packages are as they should be. */
function install(npmSetting: 'runs scripts' | 'ignores scripts'): string {
  const RUNS_SCRIPTS = npmSetting === 'runs scripts' ? 'yes' : '';
  const env = { ...process.env, npm_execpath: join(checkout, 'npm.cjs'), RUNS_SCRIPTS };
  const words = ['--input-type=module', '-e', script];
  return spawnSync(process.execPath, words, { cwd: checkout, env, encoding: 'utf8' }).stderr;
}

test('packages whose install scripts were ignored are adapted once these may run', () => {
  expect(install('ignores scripts')).toContain(FORBIDDEN);
  // An earlier start took them for adapted.
  write(NATIVE_VERSION, `${process.versions.modules} ${process.arch}`);
  expect(install('ignores scripts')).toContain(FORBIDDEN);
  expect(install('runs scripts')).toBe(ADAPTS);
  expect(install('ignores scripts')).toBe('');
});

test('packages of another Node are adapted, or built by hand where scripts are ignored', () => {
  write(NATIVE_FILE, 'old');
  write(NATIVE_VERSION, 'another');
  expect(install('ignores scripts')).toContain(FORBIDDEN);
  copyFileSync(NATIVE_FILE, join(checkout, NATIVE_FILE));
  expect(install('runs scripts')).toBe('');
  write(NATIVE_FILE, '');
  expect(install('runs scripts')).toBe(ADAPTS);
});
