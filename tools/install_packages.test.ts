/*
 * Runs the package installer in a Node process of its own, inside a temporary checkout made anew
 * for each test, and judges it by what it prints on stderr and by the files it leaves. All but the
 * last test put a small script in the place of npm, and the mode given to `install` decides what
 * that script does. Runs within one test share the checkout, so each starts from the marker and
 * package files of the one before: their order matters.
 */
import { spawnSync } from 'node:child_process';
import { copyFileSync, existsSync, mkdirSync, writeFileSync } from 'node:fs';
import { dirname, join, resolve } from 'node:path';
import { beforeEach, describe, expect, test } from 'vitest';
import { temporaryFolder } from '../test/temporary_folder.ts';

const NATIVE_FILE = 'node_modules/better-sqlite3/build/Release/better_sqlite3.node';
const NATIVE_VERSION = 'node_modules/.orvy_native_file_version';
const PACKAGE = 'node_modules/vite';
const FETCHES = 'Installing the packages of Orvy …\n';
const ADAPTS = 'Adapting the packages of Orvy to this machine …\n';
const FORBIDDEN = 'Please run: npm rebuild --ignore-scripts=false\n';

/** Stands in for npm: what it fetches has no code, and the rest comes from install scripts. */
const npm = `const { mkdirSync, writeFileSync } = require('node:fs');
const { NPM } = process.env;
if (process.argv[2] === 'install') {
  if (NPM === 'has no network') process.exit(1);
  mkdirSync('${PACKAGE}', { recursive: true });
  writeFileSync('${PACKAGE}/package.json', '{ "version": "2.0.0" }');
  if (NPM === 'is cut off') {
    writeFileSync('${PACKAGE}/half.js', '');
    process.kill(process.ppid, 'SIGKILL');
  }
} else if (NPM === 'runs scripts') {
  mkdirSync(${JSON.stringify(dirname(NATIVE_FILE))}, { recursive: true });
  writeFileSync(${JSON.stringify(NATIVE_FILE)}, 'new');
}`;
/**
 * The path is made absolute here because the child runs in the checkout, where there is no `tools`
 * folder.
 */
const script = `const tools = ${JSON.stringify(resolve('tools'))};
const { runTool } = await import(tools + '/run.mjs');
const { installPackages } = await import(tools + '/install_packages.mjs');
await runTool(installPackages);`;

let checkout: string;

beforeEach(async () => {
  checkout = await temporaryFolder();
  write('npm.cjs', npm);
  // With no packages in the lock file nothing counts as missing, so tests that leave it so see
  // only the adapting.
  for (const file of ['package-lock.json', 'node_modules/.package-lock.json']) {
    write(file, '{ "packages": {} }');
  }
});

function write(file: string, text: string): void {
  const path = join(checkout, file);
  mkdirSync(dirname(path), { recursive: true });
  writeFileSync(path, text);
}

type Npm = 'runs scripts' | 'ignores scripts' | 'has no network' | 'is cut off';

/** Answers what people read: nothing when the packages are as they should be. */
function install(how: Npm): string {
  // `runNpm` starts whatever `npm_execpath` names with Node itself, without a shell between. So
  // the parent that the script kills in the mode "is cut off" is the installer.
  const env = { ...process.env, npm_execpath: join(checkout, 'npm.cjs'), NPM: how };
  const words = ['--input-type=module', '-e', script];
  return spawnSync(process.execPath, words, { cwd: checkout, env, encoding: 'utf8' }).stderr;
}

test('packages whose install scripts were ignored are adapted once these may run', () => {
  expect(install('ignores scripts')).toContain(FORBIDDEN);
  // An earlier start took them for adapted.
  write(NATIVE_VERSION, `${process.versions.modules} ${process.arch}`);
  // The marker above lacks the size and time of the native file, so it can't equal the expected
  // one, and the file is still looked for.
  expect(install('ignores scripts')).toContain(FORBIDDEN);
  expect(install('runs scripts')).toBe(ADAPTS);
  // The text "new" is no loadable module, but a marker that matches ends the check before anything
  // loads it.
  expect(install('ignores scripts')).toBe('');
});

test('packages of another Node are adapted, or built by hand where scripts are ignored', () => {
  write(NATIVE_FILE, 'old');
  write(NATIVE_VERSION, 'another');
  // The old file is removed before the rebuild; left there, it would pass for a new one and no
  // advice would be printed.
  expect(install('ignores scripts')).toContain(FORBIDDEN);
  // This takes the real file from the folder the tests run in. It loads, so the installer only
  // writes its marker.
  copyFileSync(NATIVE_FILE, join(checkout, NATIVE_FILE));
  expect(install('runs scripts')).toBe('');
  write(NATIVE_FILE, '');
  expect(install('runs scripts')).toBe(ADAPTS);
});

describe('a package', () => {
  beforeEach(() => {
    // `other` is made for another system and must be passed over, or it would be missing at every
    // start.
    const packages = { '': {}, [PACKAGE]: { version: '2.0.0' }, other: { os: ['another'] } };
    write('package-lock.json', JSON.stringify({ packages }));
    write(NATIVE_FILE, '');
    // A native file that is there also means this isn't the first start, so a failed fetch gives a
    // warning instead of an error.
    copyFileSync(NATIVE_FILE, join(checkout, NATIVE_FILE));
  });

  test.each([
    ['is missing', 'README.md', ''],
    ['is damaged', 'package.json', ''],
    ['is an older one', 'package.json', '{ "version": "1.0.0" }'],
  ])('that %s is fetched, and until then all others do', (_, file, text) => {
    write(`${PACKAGE}/${file}`, text);
    expect(install('has no network')).toContain('Orvy goes on with what is there.');
    expect(install('ignores scripts')).toBe(FETCHES);
    expect(install('has no network')).toBe('');
  });

  test('that was being fetched when the power failed is fetched anew', () => {
    install('is cut off');
    // Its package.json already says 2.0.0; only the list of unfinished packages tells that the
    // folder must be removed and fetched again.
    expect(install('ignores scripts')).toBe(FETCHES);
    expect(existsSync(join(checkout, PACKAGE, 'half.js'))).toBe(false);
  });
});

test('packages that others need beside them come whatever people have set for npm', () => {
  write('a/package.json', '{ "version": "1.0.0", "peerDependencies": { "b": "1.0.0" } }');
  write('b/package.json', '{ "version": "1.0.0" }');
  const root = { dependencies: { a: 'file:a' } };
  write('package.json', JSON.stringify(root));
  const packages = {
    '': root,
    a: { version: '1.0.0', peerDependencies: { b: '1.0.0' } },
    b: { version: '1.0.0', peer: true },
    'node_modules/a': { resolved: 'a', link: true },
    'node_modules/b': { resolved: 'b', link: true, peer: true },
  };
  write('package-lock.json', JSON.stringify({ lockfileVersion: 3, packages }));
  const settings = {
    npm_config_omit: 'peer',
    npm_config_legacy_peer_deps: 'true',
    npm_config_install_strategy: 'linked',
  };
  // Here npm is the real one. Both packages are local folders, so it needs no network.
  const env = { ...process.env, ...settings, npm_config_offline: 'true' };
  // Only the fetching is run, since this checkout has no native file to adapt.
  const words = [
    '--input-type=module',
    '-e',
    script.replaceAll('installPackages', 'fetchPackages'),
  ];
  spawnSync(process.execPath, words, { cwd: checkout, env });
  expect(existsSync(join(checkout, 'node_modules/b'))).toBe(true);
});
