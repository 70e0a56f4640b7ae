import { sayLine } from '../../../test/say_line.ts';
import { createPreferences } from '../preferences.ts';

const LARGE = 'x'.repeat(300_000);

/** Writes without end, says after each round which number is safe, and waits to be killed. */
const preferences = await createPreferences(process.argv[2] ?? '');
const { small = 0 } = await preferences.readAll();

for (let round = Number(small) + 1; ; round++) {
  await Promise.all([
    preferences.write('small', round),
    preferences.write('large', `${round} ${LARGE}`),
    preferences.write(`key ${round % 100}`, String(round)),
  ]);
  await sayLine(round);
}
