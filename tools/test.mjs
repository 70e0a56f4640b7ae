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

/** @typedef {{ name: string, assertionResults: { status: string }[] }} TestFile */
/** @typedef {{ numPassedTests: number, numFailedTests: number, testResults: TestFile[] }} Report */

await runTool(async () => {
  await setUp({ needsBrowser: true });
  const failed = (await Promise.all(CHECKS.map(check))).filter((name) => name !== undefined);
  const { isGood, passedCount, failedCount } = await runAllTests();
  if (failed.length > 0) console.log(`Not in order, see above: ${failed.join(', ')}`);
  if (!isGood && failedCount === 0) console.log('The test run itself failed, see above.');
  console.log(`${passedCount} passed, ${failedCount} failed`);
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

/** A browser that dies takes the files that waited for it with it: they get a second one. */
async function runAllTests() {
  const isGood = await runTests(process.argv.slice(2));
  const { numPassedTests, numFailedTests, testResults } = readReport();
  const lost = testResults.filter((file) => !isFinished(file));
  if (isGood || numFailedTests > 0 || lost.length === 0) {
    return { isGood, passedCount: numPassedTests, failedCount: numFailedTests };
  }
  console.log(`${lost.length} files were not run to their end, and are run again.`);
  const isSecondGood = await runTests(['--maxWorkers=2', ...lost.map((file) => file.name)]);
  const second = readReport();
  const repeated = lost.flatMap((file) => file.assertionResults).filter(isPassed).length;
  return {
    isGood: isSecondGood,
    passedCount: numPassedTests - repeated + second.numPassedTests,
    failedCount: second.numFailedTests,
  };
}

/** @param {TestFile} file */
function isFinished({ assertionResults }) {
  return assertionResults.length > 0 && assertionResults.every(isPassed);
}

/** @param {{ status: string }} test */
function isPassed({ status }) {
  return status === 'passed';
}

/** @param {readonly string[]} words */
function runTests(words) {
  mkdirSync('dist', { recursive: true });
  rmSync(REPORT, { force: true });
  const reporters = ['--reporter=default', '--reporter=json', `--outputFile.json=${REPORT}`];
  const vitest = 'node_modules/vitest/vitest.mjs';
  return run(process.execPath, [vitest, 'run', ...reporters, ...words]);
}

/** @returns {Report} */
function readReport() {
  try {
    return /** @type {Report} */ (JSON.parse(readFileSync(REPORT, 'utf8')));
  } catch (cause) {
    throw new ToolError('The tests did not run to their end; the reason is above.', { cause });
  }
}
