import { execFile } from 'node:child_process';
import { mkdirSync, readFileSync, rmSync } from 'node:fs';
import { run, runTool, ToolError } from './run.mjs';
import { setUp } from './set_up.mjs';

const REPORT = 'dist/tests.json';

/** @type {readonly { name: string, words: readonly string[] }[]} */
const CHECKS = [
  { name: 'types of the app', words: ['node_modules/typescript/bin/tsc', '-p', 'src'] },
  { name: 'types of the host', words: ['node_modules/typescript/bin/tsc', '-p', 'host'] },
  { name: 'types of the tests', words: ['node_modules/typescript/bin/tsc', '-p', 'test'] },
  { name: 'floors of the app', words: ['tools/check_floors.mjs'] },
  { name: 'format (npm run fix)', words: ['node_modules/oxfmt/bin/oxfmt', '--check', '.'] },
  {
    name: 'style (npm run fix)',
    words: ['node_modules/oxlint/bin/oxlint', '--type-aware', '--deny-warnings', '.'],
  },
];

/** @typedef {{ numPassedTests: number, numFailedTests: number, numTotalTestSuites: number }} Report */

await runTool(async () => {
  setUp({ needsBrowser: true });
  const failed = (await Promise.all(CHECKS.map(check))).filter((name) => name !== undefined);
  const isGood = runTests();
  const { numPassedTests, numFailedTests } = readReport();
  if (failed.length > 0) console.log(`Not in order, see above: ${failed.join(', ')}`);
  if (!isGood && numFailedTests === 0) console.log('The test run itself failed, see above.');
  console.log(`${numPassedTests} passed, ${numFailedTests} failed`);
  process.exit(isGood && failed.length === 0 ? 0 : 1);
});

/**
 * Shows what a check says only when it fails, and answers its name then.
 * @param {typeof CHECKS[number]} check
 * @returns {Promise<string | undefined>}
 */
function check({ name, words }) {
  return new Promise((resolve) => {
    const options = { maxBuffer: Infinity };
    execFile(process.execPath, words, options, (error, stdout, stderr) => {
      console.log(`${error ? '✗' : '✓'} ${name}`);
      if (error) console.log(stdout + stderr);
      resolve(error ? name : undefined);
    });
  });
}

function runTests() {
  mkdirSync('dist', { recursive: true });
  rmSync(REPORT, { force: true });
  const reporters = ['--reporter=default', '--reporter=json', `--outputFile.json=${REPORT}`];
  const vitest = 'node_modules/vitest/vitest.mjs';
  return run(process.execPath, [vitest, 'run', ...reporters, ...process.argv.slice(2)]);
}

/** @returns {Report} */
function readReport() {
  try {
    return /** @type {Report} */ (JSON.parse(readFileSync(REPORT, 'utf8')));
  } catch (cause) {
    throw new ToolError('The tests did not run to their end; the reason is above.', { cause });
  }
}
