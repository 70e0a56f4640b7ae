/** @typedef {import('./measurement.ts').Measurement} Measurement */

/**
 * Tells each figure as soon as it is known, and whether all were measured and within their limits.
 * @param {readonly string[]} names
 * @param {(name: string) => Promise<readonly Measurement[]>} measure
 */
export async function measureAll(names, measure) {
  let [missed, failed] = [0, 0];
  for (const name of names) {
    try {
      for (const measurement of await measure(name)) {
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
