import { resolve } from 'node:path';

/** @typedef {import('vite').Rolldown.ModuleInfo} ModuleInfo */

/**
 * Puts what a page loads before its first picture into one file: each further one would cost the
 * start another request.
 * @param {string} page
 */
export function startChunk(page) {
  /** @type {Set<string> | undefined} */
  let modules;
  return {
    debugName: 'start',
    /**
     * @param {string} id
     * @param {{ getModuleInfo(id: string): ModuleInfo | null }} context
     */
    name(id, context) {
      modules ??= collect(resolve(page), (one) => context.getModuleInfo(one));
      return modules.has(id) ? 'start' : null;
    },
  };
}

/**
 * @param {string} first
 * @param {(id: string) => ModuleInfo | null} getModuleInfo
 */
function collect(first, getModuleInfo) {
  const found = new Set([first]);
  // A set goes on to what is added while it is walked through.
  for (const id of found) {
    for (const imported of getModuleInfo(id)?.importedIds ?? []) found.add(imported);
  }
  return found;
}
