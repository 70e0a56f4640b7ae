import { readdirSync } from 'node:fs';
import { resolve } from 'node:path';
import { measureAll } from './measure_all.mjs';
import { runTool, ToolError } from './run.mjs';
import { setUp } from './set_up.mjs';

const words = process.argv.slice(2);
const long = words.includes('--long');
const wanted = words.filter((word) => !word.startsWith('--'));

await runTool(async () => {
  await setUp({ needsBrowser: true });
  process.env.ORVY_HOST_BUILD = resolve('dist/host');
  const { runnerImport } = await import('vite');
  const isGood = await measureAll(findFiles(), async (name) => {
    /** @type {{ module: { measure: import('./measurement.ts').Measure } }} */
    const { module } = await runnerImport(`./bench/${name}`);
    return module.measure({ long });
  });
  // Whatever a measurement left open must not keep the command running.
  process.exit(isGood ? 0 : 1);
});

/** All of `bench/`, or the files whose names hold one of the given words. */
function findFiles() {
  const files = readdirSync('bench').filter((name) => name.endsWith('.bench.ts'));
  const chosen = files.filter((name) => wanted.some((word) => name.includes(word)));
  if (wanted.length > 0 && chosen.length === 0) {
    throw new ToolError(`Nothing to measure is called ${wanted.join(' or ')}.`);
  }
  return wanted.length > 0 ? chosen : files;
}
