import type { Measurement } from '../tools/measurement.ts';
import { askAll } from './names/ask_all.ts';
import { Misses } from './names/misses.ts';
import { readOtherHomes } from './names/other_homes.ts';
import { Shares } from './names/shares.ts';

/** The share that must be right, by what the source has beside its films. */
const LIMITS = {
  'of a family': 100,
  'an extra': 99.5,
  'two names': 99,
  'two languages': 99,
  'a short name': 100,
};

/**
 * What Play starts where a source has something else that is called like a film, or the film in two languages. The
 * film must start in the viewer's language, and nothing unasked where it isn't there.
 */
export async function measure(): Promise<Measurement[]> {
  const { titles, homes } = readOtherHomes('bench/names/others.txt');
  const answers = await askAll(homes, titles);
  const shares = new Shares(LIMITS);
  const misses = new Misses();
  for (const home of homes) {
    const { what, form, entries, asked } = home;
    for (const [place, { title }] of asked.entries()) {
      const { plays } = answers.get(home)!.found[place]!;
      const played = entries.find(({ number }) => number === plays);
      const isThere = entries.some(({ owners }) => owners.includes(title.number));
      const isRight = played ? played.owners.includes(title.number) && !played.isForeign : !isThere;
      shares.count(what, isRight);
      const started = played ? `"${played.name}"` : 'nothing';
      if (!isRight) misses.add(`${what}, "${form}"`, `${title.name} starts ${started}`);
    }
  }
  misses.tell();
  return shares.measurements('Play starts only what is meant');
}
