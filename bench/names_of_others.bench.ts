import type { Measurement } from '../tools/measurement.ts';
import { askAll } from './names/ask_all.ts';
import { readOtherHomes } from './names/other_homes.ts';

/** The share that must be right, by what the source has beside its films. */
const LIMITS = new Map([
  ['of a family', 100],
  ['an extra', 99.5],
  ['two names', 99],
  ['two languages', 99],
  ['a short name', 100],
]);

/**
 * What Play starts where a source has something else that is called like a film, or the film in two languages. The
 * film must start in the viewer's language, and nothing unasked where it isn't there.
 */
export async function measure(): Promise<Measurement[]> {
  const { titles, homes } = readOtherHomes('bench/names/others.txt');
  const answers = await askAll(homes, titles);
  const sums = new Map([...LIMITS.keys()].map((what) => [what, { all: 0, right: 0 }]));
  const misses = new Map<string, string[]>();
  for (const home of homes) {
    const { what, form, entries, asked } = home;
    const sum = sums.get(what)!;
    for (const [place, { title }] of asked.entries()) {
      const { plays } = answers.get(home)!.found[place]!;
      const played = entries.find(({ number }) => number === plays);
      const isThere = entries.some(({ owners }) => owners.includes(title.number));
      const isOwn = played?.owners.includes(title.number) && !played.isForeign;
      sum.all++;
      if (played ? isOwn : !isThere) {
        sum.right++;
        continue;
      }
      const key = `${what}, "${form}"`;
      const miss = `${title.name} starts ${played ? `"${played.name}"` : 'nothing'}`;
      misses.set(key, [...(misses.get(key) ?? []), miss]);
    }
  }
  for (const [where, missed] of misses)
    console.log(`  ${where}: ${missed.length}, ${missed.slice(0, 3).join(', ')}`);
  return [...sums].map(([what, { all, right }]) => ({
    name: `Play starts only what is meant: ${what}`,
    value: (100 * right) / all,
    unit: '%',
    atLeast: LIMITS.get(what)!,
  }));
}
