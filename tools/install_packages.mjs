import { spawnSync } from 'node:child_process';
import {
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import { basename, dirname, join, resolve } from 'node:path';
import { findProgram } from './find_browser.mjs';
import { run, runNpm, ToolError } from './run.mjs';
import { installDebianPackages } from './system_packages.mjs';

/** npm's own list, which it believes more than what is there. */
const INSTALLED = 'node_modules/.package-lock.json';
/** Names the packages that are being fetched. Whoever ends it in the middle leaves parts of them. */
const UNFINISHED = 'node_modules/.orvy_unfinished';
/**
 * Tells which native file was seen to work with which Node; empty while install scripts have yet to run. Earlier
 * versions read another file: in this one's words, they would compile all anew.
 */
export const NATIVE_VERSION = 'node_modules/.orvy_native_file_version';
/** What only a run of its install script brings. */
const NATIVE_FILE = 'node_modules/better-sqlite3/build/Release/better_sqlite3.node';
/** It leaves alone what is there already. Scripts run later: when they fail, it is for other reasons. */
const FETCH = [
  'install',
  '--no-save',
  // What people have set for npm may leave out any of these.
  '--package-lock',
  '--include=dev',
  '--include=optional',
  '--include=peer',
  '--no-legacy-peer-deps',
  // They are looked for where the lock file has them.
  '--install-strategy=hoisted',
  '--no-audit',
  '--no-fund',
  '--ignore-scripts',
];

/** Whoever can start without the network need not wait for it. */
const HASTE = ['--fetch-retries=1', '--fetch-retry-mintimeout=1000'];

/**
 * @typedef {object} LockedPackage
 * @property {string} path
 * @property {string} [version]
 * @property {boolean} [hasInstallScript]
 * @property {readonly string[]} [os]
 * @property {readonly string[]} [cpu]
 * @property {readonly string[]} [libc]
 */

/** Brings node_modules in line with the lock file, and with this Node. */
export async function installPackages() {
  await fetchPackages();
  const version = read(NATIVE_VERSION);
  if (version === nativeVersion()) return;
  if (version === '' || !isNativeFileGood()) await adaptPackages();
  writeFileSync(NATIVE_VERSION, nativeVersion());
}

/** All that tools need which run nothing of Orvy itself. */
export async function fetchPackages() {
  const wanted = wantedPackages();
  const unfinished = read(UNFINISHED)?.split('\n') ?? [];
  for (const { path } of wanted) if (unfinished.includes(path)) removeParts(path);
  const missing = wanted.filter(isMissing);
  if (missing.length === 0) return;
  console.error('Installing the packages of Orvy …');
  const isFirst = !existsSync(NATIVE_FILE);
  if (await fetch(missing, isFirst ? FETCH : [...FETCH, ...HASTE])) return;
  if (isFirst) {
    throw new ToolError(
      'The packages of Orvy could not be fetched; npm says why above. The first start needs the internet.',
    );
  }
  console.error('Some packages could not be fetched. Orvy goes on with what is there.');
}

/**
 * @param {readonly LockedPackage[]} missing
 * @param {readonly string[]} words
 */
async function fetch(missing, words) {
  mkdirSync('node_modules', { recursive: true });
  writeFileSync(UNFINISHED, missing.map(({ path }) => path).join('\n'), { flush: true });
  rmSync(INSTALLED, { force: true });
  // It would go on for a minute; the next start begins anew whatever it leaves.
  const isDone = await runNpm(words, { ending: 'killed' });
  // It calls itself done without those that are optional.
  const fetched = missing.filter((one) => !isMissing(one));
  if (fetched.length > 0) {
    if (fetched.some((one) => one.hasInstallScript)) writeFileSync(NATIVE_VERSION, '');
    else rmSync(NATIVE_VERSION, { force: true });
    // Else a power cut could still empty what was just written.
    await run('sync', []);
  }
  rmSync(UNFINISHED, { force: true });
  return isDone;
}

async function adaptPackages() {
  console.error('Adapting the packages of Orvy to this machine …');
  // Whoever ends it in the middle finds it begun anew.
  writeFileSync(NATIVE_VERSION, '');
  // That of another Node would pass for a new one.
  rmSync(NATIVE_FILE, { force: true });
  if (!(await runNpm(['rebuild'])) && !(await rebuildWithCompiler())) {
    throw new ToolError('The packages could not be adapted; npm says why above.');
  }
  if (existsSync(NATIVE_FILE)) return;
  // Then it may be done by hand.
  rmSync(NATIVE_VERSION);
  throw new ToolError(
    `npm has run no install scripts (its setting ignore-scripts), but Orvy's database needs one.
Please run: npm rebuild --ignore-scripts=false`,
  );
}

/** Where no ready-made SQLite can be fetched, it is compiled. */
async function rebuildWithCompiler() {
  if (process.platform === 'win32') return false; // npm has said what it lacks there
  if (findProgram(['make']) && findProgram(['g++']) && findProgram(['python3'])) return false;
  await installDebianPackages(['build-essential', 'python3']);
  return runNpm(['rebuild']);
}

/** Only a process of its own survives whatever is in the file. */
function isNativeFileGood() {
  const words = ['-e', `require(${JSON.stringify(resolve(NATIVE_FILE))})`];
  return spawnSync(process.execPath, words, { stdio: 'ignore' }).status === 0;
}

function nativeVersion() {
  const file = statSync(NATIVE_FILE, { throwIfNoEntry: false });
  return `${process.versions.modules} ${process.arch} ${file?.size} ${file?.mtimeMs}`;
}

/**
 * Those of the lock file that are made for this system.
 * @returns {readonly LockedPackage[]}
 */
function wantedPackages() {
  const { packages } = /** @type {{ packages: Record<string, Omit<LockedPackage, 'path'>> }} */ (
    JSON.parse(readFileSync('package-lock.json', 'utf8'))
  );
  const { header } = /** @type {{ header: { glibcVersionRuntime?: string } }} */ (
    process.report.getReport()
  );
  const ownLibc = header.glibcVersionRuntime ? 'glibc' : 'musl';
  return Object.entries(packages)
    .map(([path, about]) => ({ path, ...about }))
    .filter(
      ({ path, os, cpu, libc }) =>
        path !== '' &&
        (os?.includes(process.platform) ?? true) &&
        (cpu?.includes(process.arch) ?? true) &&
        (libc?.includes(ownLibc) ?? true),
    );
}

/** @param {LockedPackage} wanted */
function isMissing({ path, version }) {
  try {
    const about = /** @type {{ version?: string }} */ (
      JSON.parse(readFileSync(join(path, 'package.json'), 'utf8'))
    );
    return about.version !== version;
  } catch {
    return true;
  }
}

/**
 * Also of the older package, which npm sets aside under a name that it can't use again.
 * @param {string} path
 */
function removeParts(path) {
  const [folder, name] = [dirname(path), basename(path)];
  if (!existsSync(folder)) return;
  const parts = readdirSync(folder).filter((one) => one === name || one.startsWith(`.${name}-`));
  for (const part of parts) rmSync(join(folder, part), { recursive: true, force: true });
}

/** @param {string} file */
function read(file) {
  try {
    return readFileSync(file, 'utf8');
  } catch {
    return undefined;
  }
}
