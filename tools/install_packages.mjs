import { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { findProgram } from './find_browser.mjs';
import { runNpm, ToolError } from './run.mjs';
import { installDebianPackages } from './system_packages.mjs';

const INSTALLED = 'node_modules/.package-lock.json';
const NATIVE_VERSION = 'node_modules/.orvy_native_version';
/** What only a run of its install script brings. */
export const NATIVE_FILE = 'node_modules/better-sqlite3/build/Release/better_sqlite3.node';
/** Scripts run later: when they fail, it is for other reasons. */
const FETCH = ['ci', '--include=dev', '--no-audit', '--no-fund', '--ignore-scripts'];

/** @typedef {{ version?: string, optional?: boolean, devOptional?: boolean }} LockedPackage */

/** Brings node_modules in line with the lock file, and with this Node. */
export async function installPackages() {
  await fetchPackages();
  const nativeVersion = `${process.versions.modules} ${process.arch}`;
  const found = existsSync(NATIVE_FILE) ? read(NATIVE_VERSION) : '';
  if (found === nativeVersion) return;
  // Without a version, somebody has installed them by hand.
  if (found !== undefined) await adaptPackages();
  writeFileSync(NATIVE_VERSION, nativeVersion);
}

/** All that tools need which run nothing of Orvy itself. */
export async function fetchPackages() {
  if (areInstalled()) return;
  console.error('Installing the packages of Orvy …');
  // It would go on for a minute; the next start begins anew whatever it leaves.
  if (!(await runNpm(FETCH, { ending: 'killed' }))) {
    throw new ToolError(
      'The packages of Orvy could not be fetched; npm says why above. The first start needs the internet.',
    );
  }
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

function areInstalled() {
  const installed = packagesIn(read(INSTALLED));
  return Object.entries(packagesIn(read('package-lock.json'))).every(([path, wanted]) => {
    const found = installed[path];
    // Packages for other systems are never there.
    if (!found) return path === '' || wanted.optional || wanted.devOptional;
    return found.version === wanted.version;
  });
}

/**
 * @param {string | undefined} text
 * @returns {Record<string, LockedPackage>}
 */
function packagesIn(text) {
  if (text === undefined) return {};
  return /** @type {{ packages: Record<string, LockedPackage> }} */ (JSON.parse(text)).packages;
}

/** @param {string} file */
function read(file) {
  try {
    return readFileSync(file, 'utf8');
  } catch {
    return undefined;
  }
}
