import { readFileSync, writeFileSync } from 'node:fs';
import { findProgram } from './find_browser.mjs';
import { runNpm, ToolError } from './run.mjs';
import { installDebianPackages } from './system_packages.mjs';

const INSTALLED = 'node_modules/.package-lock.json';
const NATIVE_VERSION = 'node_modules/.orvy_native_version';
const INSTALL = ['ci', '--include=dev', '--no-audit', '--no-fund'];

/** @typedef {{ version?: string, optional?: boolean, devOptional?: boolean }} LockedPackage */

/** Brings node_modules in line with the lock file, and with this Node. */
export function installPackages() {
  const nativeVersion = `${process.versions.modules} ${process.arch}`;
  if (!areInstalled()) {
    console.error('Installing the packages of Orvy …');
    if (!runNpm(INSTALL) && !installWithCompiler()) {
      throw new ToolError('The packages could not be installed; npm says why above.');
    }
  } else if ((read(NATIVE_VERSION) ?? nativeVersion) !== nativeVersion) {
    console.error('Adapting the packages of Orvy to this version of Node …');
    if (!runNpm(['rebuild'])) throw new ToolError('The packages could not be rebuilt.');
  }
  if (read(NATIVE_VERSION) !== nativeVersion) writeFileSync(NATIVE_VERSION, nativeVersion);
}

/** Where no ready-made SQLite can be fetched, it is compiled. */
function installWithCompiler() {
  if (process.platform === 'win32') return false; // npm has said what it lacks there
  if (findProgram(['make']) && findProgram(['g++']) && findProgram(['python3'])) return false;
  installDebianPackages(['build-essential', 'python3']);
  return runNpm(INSTALL);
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
