import { spawnSync } from 'node:child_process';

/** Ends a set-up or check with a line for the person who started it. */
export class ToolError extends Error {}

/**
 * Runs a program in view of the user and tells whether it succeeded.
 * @param {string} program
 * @param {readonly string[]} words
 * @param {NodeJS.ProcessEnv} [environment]
 */
export function run(program, words, environment = {}) {
  const { status } = spawnSync(program, words, {
    // What is done before the start is no part of what the program itself prints.
    stdio: ['inherit', 2, 2],
    env: { ...process.env, ...environment },
  });
  return status === 0;
}

/** @param {readonly string[]} words */
export function runNpm(words) {
  const npm = process.env.npm_execpath;
  return npm ? run(process.execPath, [npm, ...words]) : run('npm', words);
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
