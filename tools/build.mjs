import { createHash } from 'node:crypto';
import { mkdirSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { run, ToolError } from './run.mjs';

const SOURCES = ['src', 'host', 'tools/find_browser.mjs', 'public', 'index.html', 'workbench.html'];
const SETTINGS = [
  'package.json',
  'package-lock.json',
  'vite.config.ts',
  'tools/name_providers.mjs',
  'tsconfig.base.json',
];
const FINGERPRINT = 'dist/fingerprint';

/**
 * Builds page and host, unless all sources are as they were at the last build.
 * @returns {string} what tells this build from others
 */
export function build() {
  const fingerprint = readFingerprint();
  if (fingerprint === lastFingerprint()) return fingerprint;
  console.error('Building Orvy …');
  rmSync(FINGERPRINT, { force: true });
  const vite = 'node_modules/vite/bin/vite.js';
  if (
    !run(process.execPath, [vite, 'build', '--logLevel', 'warn'], { ORVY_HOST_BUILD: undefined })
  ) {
    throw new ToolError('Orvy could not be built; the reason is above.');
  }
  mkdirSync('dist', { recursive: true });
  writeFileSync(FINGERPRINT, fingerprint);
  return fingerprint;
}

/** Times and sizes instead of contents: this runs at every start. */
function readFingerprint() {
  const hash = createHash('sha1');
  for (const path of [...SOURCES, ...SETTINGS]) addTo(hash, path);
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

function lastFingerprint() {
  try {
    return readFileSync(FINGERPRINT, 'utf8');
  } catch {
    return undefined;
  }
}
