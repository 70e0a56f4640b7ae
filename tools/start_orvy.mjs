import { pathToFileURL } from 'node:url';
import { endWithNpm } from './end_with_npm.mjs';
import { hasDisplay } from './find_browser.mjs';
import { runTool } from './run.mjs';
import { setBuildAside } from './set_build_aside.mjs';
import { setUp } from './set_up.mjs';

/**
 * Sets up what is missing and runs the host in this process.
 * @param {readonly string[]} words
 * @param {object} [options]
 * @param {() => Promise<readonly string[]>} [options.prepare] runs when all is built, and may add options
 * @param {string} [options.folder] of the build
 */
export function startOrvy(words, { prepare, folder = 'dist' } = {}) {
  return runTool(async () => {
    endWithNpm();
    const needsBrowser = !words.includes('--no-window') && hasDisplay();
    const build = await setUp({ needsBrowser, folder });
    const added = (await prepare?.()) ?? [];
    const program = setBuildAside(build, folder);
    process.argv = [process.execPath, program, ...added, ...words];
    await import(pathToFileURL(program).href);
  });
}
