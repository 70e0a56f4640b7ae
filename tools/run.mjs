import { spawn } from 'node:child_process';
import { setTimeout } from 'node:timers/promises';

/** Ends a set-up or check with a line for the person who started it. */
export class ToolError extends Error {}

/**
 * What becomes of a program when its tool is told to end: it is told, too, it ends at once since nothing of it
 * must be tidied up, or it is left to do all of its work.
 * @typedef {'told' | 'killed' | 'left'} Ending
 */

/** @type {readonly NodeJS.Signals[]} */
const END_SIGNALS = ['SIGINT', 'SIGTERM', 'SIGHUP'];
const SIGNAL_MS = 100;

/**
 * Runs a program in view of the user and tells whether it succeeded. Who is told to end meanwhile does so
 * after it: the next start must not run into what it is still doing.
 * @param {string} program
 * @param {readonly string[]} words
 * @param {object} [options]
 * @param {NodeJS.ProcessEnv} [options.environment]
 * @param {Ending} [options.ending]
 * @returns {Promise<boolean>}
 */
export async function run(program, words, { environment = {}, ending = 'told' } = {}) {
  const child = spawn(program, words, {
    // What is done before the start is no part of what the program itself prints.
    stdio: ['inherit', 2, 2],
    env: { ...process.env, ...environment },
  });
  let isEnding = false;
  /** @param {NodeJS.Signals} signal */
  const end = (signal) => {
    isEnding = true;
    if (ending === 'killed') child.kill('SIGKILL');
    // The others come from the terminal, which tells the child, too.
    else if (ending === 'told' && signal === 'SIGTERM') child.kill(signal);
  };
  for (const signal of END_SIGNALS) process.on(signal, end);
  /** @type {Promise<boolean>} */
  const isGood = new Promise((resolve) => {
    child.on('error', () => resolve(false));
    child.on('close', (status) => resolve(status === 0));
  });
  // The signal that has ended it may be on its way to us, too.
  if (!(await isGood)) await setTimeout(SIGNAL_MS);
  for (const signal of END_SIGNALS) process.off(signal, end);
  if (isEnding) process.exit(1);
  return isGood;
}

/**
 * @param {readonly string[]} words
 * @param {Parameters<typeof run>[2]} [options]
 */
export function runNpm(words, options) {
  const npm = process.env.npm_execpath;
  return npm ? run(process.execPath, [npm, ...words], options) : run('npm', words, options);
}

/**
 * Runs the main function of a tool; a `ToolError` ends it with its message alone.
 * @param {() => unknown} main
 */
export async function runTool(main) {
  try {
    await main();
  } catch (error) {
    console.error(error instanceof ToolError ? error.message : error);
    process.exit(1);
  }
}
