import { resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { setUp } from './set_up.mjs';

/**
 * Sets up what is missing and runs the host in this process.
 * @param {readonly string[]} words
 * @param {() => Promise<void>} [prepare] runs when all is built, before the host starts
 */
export async function startOrvy(words, prepare) {
  setUp({ needsBrowser: !words.includes('--no-window') && hasDisplay() });
  await prepare?.();
  const program = resolve('dist/host/main.js');
  process.argv = [process.execPath, program, ...words];
  await import(pathToFileURL(program).href);
}

function hasDisplay() {
  if (process.platform === 'win32' || process.platform === 'darwin') return true;
  return Boolean(process.env.DISPLAY ?? process.env.WAYLAND_DISPLAY);
}
