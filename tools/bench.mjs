import { readdirSync } from 'node:fs';
import { resolve } from 'node:path';
import { runTool, ToolError } from './run.mjs';
import { setUp } from './set_up.mjs';

/** @typedef {import('./measurement.ts').Measurement} Measurement */

const words = process.argv.slice(2);
const long = words.includes('--long');
const wanted = words.filter((word) => !word.startsWith('--'));

await runTool(async () => {
  setUp({ needsBrowser: true });
  process.env.ORVY_HOST_BUILD = resolve('dist/host');
  const { runnerImport } = await import('vite');
  let missed = 0;
  for (const name of findFiles()) {
    /** @type {{ module: { measure: import('./measurement.ts').Measure } }} */
    const { module } = await runnerImport(`./bench/${name}`);
    for (const measurement of await module.measure({ long })) {
      const isGood = isMet(measurement);
      if (!isGood) missed++;
      console.log(`${isGood ? '✓' : '✗'} ${describe(measurement)}`);
    }
  }
  if (missed > 0) throw new ToolError(`Figures out of their limits: ${missed}`);
  // Whatever a measurement left open must not keep the command running.
  process.exit(0);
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

/** @param {Measurement} measurement */
function isMet({ value, atMost = Infinity, atLeast = -Infinity }) {
  return value <= atMost && value >= atLeast;
}

/** @param {Measurement} measurement */
function describe({ name, value, unit, atMost, atLeast }) {
  const figure = `${Number(value.toPrecision(3))} ${unit}`;
  const limit = atMost === undefined ? `at least ${atLeast}` : `at most ${atMost}`;
  return `${name.padEnd(70)} ${figure.padStart(18)}   ${limit}`;
}
