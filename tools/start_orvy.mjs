import { pathToFileURL } from 'node:url';
import { hasDisplay } from './find_browser.mjs';
import { runTool } from './run.mjs';
import { setBuildAside } from './set_build_aside.mjs';
import { setUp } from './set_up.mjs';

/**
 * Sets up what is missing and runs the host in this process.
 * @param {readonly string[]} words
 * @param {() => Promise<readonly string[]>} [prepare] runs when all is built, and may add options
 */
export function startOrvy(words, prepare) {
  return runTool(async () => {
    const build = setUp({ needsBrowser: !words.includes('--no-window') && hasDisplay() });
    const added = (await prepare?.()) ?? [];
    const program = setBuildAside(build);
    process.argv = [process.execPath, program, ...added, ...words];
    await import(pathToFileURL(program).href);
  });
}
