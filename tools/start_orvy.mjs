import { resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { hasDisplay } from './find_browser.mjs';
import { setUp } from './set_up.mjs';

/**
 * Sets up what is missing and runs the host in this process.
 * @param {readonly string[]} words
 * @param {() => Promise<readonly string[]>} [prepare] runs when all is built, and may add options
 */
export async function startOrvy(words, prepare) {
  setUp({ needsBrowser: !words.includes('--no-window') && hasDisplay() });
  const added = (await prepare?.()) ?? [];
  const program = resolve('dist/host/main.js');
  process.argv = [process.execPath, program, ...added, ...words];
  await import(pathToFileURL(program).href);
}
