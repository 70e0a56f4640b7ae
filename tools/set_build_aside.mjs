import {
  cpSync,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { isBuiltin } from 'node:module';
import { join, resolve } from 'node:path';
import { flushFolder } from './flush_folder.mjs';

const RUNS = 'dist/runs';
const PROGRAM = 'host/main.js';
/** Who runs from a build: an empty file for each process, named after its id. */
const USERS = 'users';
/** Some versions of Node copy a folder without a filter in a way that ends them below one with an accent. */
const COPY = { recursive: true, filter: () => true };
/** Virus scanners on Windows hold new files for a moment. */
const HELD = new Set(['EPERM', 'EACCES', 'EBUSY']);
const TRIES = process.platform === 'win32' ? 50 : 1;
const PAUSE_MS = 100;
/** Each pause is longer than the last one: 5 seconds in all. */
const REMOVAL = { recursive: true, force: true, maxRetries: 10 };
const IMPORT = /(?:from|import)\s*\(?\s*["']([^."'][^"']*)["']/g;

/**
 * @typedef {object} Needs
 * @property {Record<string, string>} [dependencies]
 * @property {Record<string, string>} [optionalDependencies]
 */

/**
 * Copies the build with its packages, so that it runs on untouched while newer ones take their place.
 * @param {string} build
 * @param {string} [source] the folder that it was built in
 * @returns {string} the program to start
 */
export function setBuildAside(build, source = 'dist') {
  const folder = resolve(RUNS, build);
  const program = join(folder, PROGRAM);
  if (!existsSync(program)) {
    removeUnused();
    copyBuild(source, folder);
  }
  writeFileSync(join(folder, USERS, String(process.pid)), '');
  return program;
}

/**
 * @param {string} source
 * @param {string} folder
 */
function copyBuild(source, folder) {
  const unfinished = `${folder}.${process.pid}`;
  mkdirSync(join(unfinished, USERS), { recursive: true });
  // Or another start would take it for a forgotten one.
  writeFileSync(join(unfinished, USERS, String(process.pid)), '');
  for (const part of ['host', 'page']) {
    cpSync(join(source, part), join(unfinished, part), COPY);
  }
  for (const name of packagesOfHost(join(source, 'host'))) {
    const path = join('node_modules', name);
    cpSync(path, join(unfinished, path), COPY);
  }
  flushFolder(unfinished);
  moveInPlace(unfinished, folder);
}

/**
 * @param {string} unfinished
 * @param {string} folder
 */
function moveInPlace(unfinished, folder) {
  for (let triesLeft = TRIES - 1; ; triesLeft--) {
    try {
      return renameSync(unfinished, folder);
    } catch (error) {
      const isQuicker = existsSync(folder); // another start
      const isHeld = HELD.has(/** @type {NodeJS.ErrnoException} */ (error).code ?? '');
      if (isQuicker || !isHeld || triesLeft === 0) {
        rmSync(unfinished, REMOVAL);
        if (isQuicker) return;
        throw error;
      }
    }
    Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, PAUSE_MS);
  }
}

/**
 * What the host's programs import, with all that this needs in turn.
 * @param {string} host
 */
function packagesOfHost(host) {
  const programs = readdirSync(host).filter((name) => name.endsWith('.js'));
  const names = new Set(
    programs
      .flatMap((name) => [...readFileSync(join(host, name), 'utf8').matchAll(IMPORT)])
      .map(([, target = '']) => target)
      .filter((target) => !isBuiltin(target))
      .map((target) => /^(@[^/]+\/)?[^/]+/.exec(target)?.[0] ?? target)
      .filter(isInstalled),
  );
  // A set that grows is walked to its end.
  for (const name of names) {
    const { dependencies, optionalDependencies } = /** @type {Needs} */ (
      JSON.parse(readFileSync(join('node_modules', name, 'package.json'), 'utf8'))
    );
    const needed = Object.keys({ ...dependencies, ...optionalDependencies });
    for (const other of needed.filter(isInstalled)) names.add(other);
  }
  return names;
}

/** @param {string} name */
function isInstalled(name) {
  return existsSync(join('node_modules', name, 'package.json'));
}

function removeUnused() {
  if (!existsSync(RUNS)) return;
  for (const name of readdirSync(RUNS)) {
    const users = join(RUNS, name, USERS);
    const isUsed = existsSync(users) && readdirSync(users).some((id) => isRunning(Number(id)));
    if (isUsed) continue;
    // First, or what is left when somebody ends this in the middle would pass for whole.
    rmSync(join(RUNS, name, PROGRAM), REMOVAL);
    rmSync(join(RUNS, name), REMOVAL);
  }
}

/** @param {number} processId */
function isRunning(processId) {
  try {
    return process.kill(processId, 0);
  } catch (error) {
    return /** @type {NodeJS.ErrnoException} */ (error).code === 'EPERM';
  }
}
