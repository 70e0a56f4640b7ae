import { setTimeout as wait } from 'node:timers/promises';

/** The longest takes eleven minutes, with `--long`. */
const PATIENCE_MS = 20 * 60_000;

/** @typedef {import('./measurement.ts').Measurement} Measurement */

/**
 * Tells each figure as soon as it is known, and whether all were measured and within their limits. One
 * that waits for something which never comes fails, and the others have their turn.
 * @param {readonly string[]} names
 * @param {(name: string) => Promise<readonly Measurement[]>} measure
 * @param {number} [patienceMs] for each of them
 */
export async function measureAll(names, measure, patienceMs = PATIENCE_MS) {
  let [missed, failed] = [0, 0];
  for (const name of names) {
    try {
      for (const measurement of await Promise.race([measure(name), giveUp(patienceMs)])) {
        const isGood = isMet(measurement);
        if (!isGood) missed++;
        console.log(`${isGood ? '✓' : '✗'} ${describe(measurement)}`);
      }
    } catch (error) {
      failed++;
      console.log(`✗ ${name} failed:`, error);
    }
  }
  if (missed > 0) console.log(`Figures out of their limits: ${missed}`);
  if (failed > 0) console.log(`Measurements that failed: ${failed}`);
  return missed + failed === 0;
}

/**
 * @param {number} patienceMs
 * @returns {Promise<never>}
 */
async function giveUp(patienceMs) {
  await wait(patienceMs, undefined, { ref: false });
  throw new Error(`It was not done after ${patienceMs / 60_000} minutes`);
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
