import { createHash } from 'node:crypto';
import { readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { flushFolder } from './flush_folder.mjs';
import { NATIVE_VERSION } from './install_packages.mjs';
import { run, ToolError } from './run.mjs';

const SOURCES = ['src', 'host', 'tools/find_browser.mjs', 'public', 'index.html', 'workbench.html'];
const SETTINGS = [
  'package.json',
  'package-lock.json',
  'vite.config.ts',
  'tools/name_providers.mjs',
  'tsconfig.base.json',
];

/**
 * Builds page and host, unless all sources are as they were at the last build in this folder.
 * @param {string} folder
 * @returns {Promise<string>} what tells this build from others
 */
export async function build(folder) {
  const fingerprintFile = join(folder, 'fingerprint');
  const fingerprint = readFingerprint();
  if (fingerprint === read(fingerprintFile)) return fingerprint;
  console.error('Building Orvy …');
  rmSync(fingerprintFile, { force: true });
  const words = ['node_modules/vite/bin/vite.js', 'build', '--logLevel', 'warn'];
  const environment = { ORVY_HOST_BUILD: undefined, ORVY_BUILD_FOLDER: folder };
  if (!(await run(process.execPath, words, { environment }))) {
    throw new ToolError('Orvy could not be built; the reason is above.');
  }
  for (const part of ['host', 'page']) flushFolder(join(folder, part));
  writeFileSync(fingerprintFile, fingerprint);
  return fingerprint;
}

/** Times and sizes instead of contents: this runs at every start. */
function readFingerprint() {
  const hash = createHash('sha1');
  // The build is set aside with its packages: newly installed ones need another.
  for (const path of [...SOURCES, ...SETTINGS, NATIVE_VERSION]) addTo(hash, path);
  const settings = Object.entries(process.env).filter(([name]) => /^ORVY_(?!HOST_)/.test(name));
  // Packages with machine code are made for one version of Node.
  hash.update(JSON.stringify([settings, process.versions.modules]));
  return hash.digest('hex');
}

/**
 * @param {import('node:crypto').Hash} hash
 * @param {string} path
 */
function addTo(hash, path) {
  const entry = statSync(path, { throwIfNoEntry: false });
  if (!entry || /\.test\.tsx?$/.test(path)) return;
  if (entry.isDirectory()) {
    for (const name of readdirSync(path)) addTo(hash, join(path, name));
  } else {
    hash.update(`${path} ${entry.size} ${entry.mtimeMs}\n`);
  }
}

/** @param {string} file */
function read(file) {
  try {
    return readFileSync(file, 'utf8');
  } catch {
    return undefined;
  }
}
