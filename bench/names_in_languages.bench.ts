import type { Measurement } from '../tools/measurement.ts';
import { askAll } from './names/ask_all.ts';
import { readLanguageHomes } from './names/language_homes.ts';
import { ASKED_EPISODE } from './names/language_shelves.ts';
import { Misses } from './names/misses.ts';
import { Shares } from './names/shares.ts';

/** The share that must start in the viewer's language, by what makes it difficult. */
const LIMITS = {
  'a series in many languages': 99,
  'remakes in many languages': 99,
  'only some with a number': 99,
  'a namesake in the language': 100,
  'the category tells it': 96,
  'a category like a language': 94,
  'behind the number': 98,
  'many versions': 99,
  'a quality beside the tag': 98,
  'the next episode': 98,
};

/**
 * Whether Play starts a film or an episode in the viewer's language, whatever way a source tells it: each title is there
 * in that language, beside others. The next episode must stay in the language of the one before.
 */
export async function measure(): Promise<Measurement[]> {
  const { titles, homes } = readLanguageHomes('bench/names/languages.txt');
  const answers = await askAll(homes, titles);
  const shares = new Shares(LIMITS);
  const misses = new Misses();
  let otherTitles = 0;
  for (const home of homes) {
    const { found } = answers.get(home)!;
    for (const [place, { what, form, title, season, language, spoken }] of home.asked.entries()) {
      const { plays, episode } = found[place]!;
      const played = home.entries.find(({ number }) => number === plays);
      const isWanted = !season || (episode ?? played?.episode) === ASKED_EPISODE;
      const isOther = played && !(played.owners.includes(title.number) && isWanted);
      const isRight = !isOther && played?.language === spoken;
      if (isOther) otherTitles++;
      shares.count(what, isRight);
      if (isRight) continue;
      const started = played ? `"${played.name}" [${played.group}]` : 'nothing';
      misses.add(`${what}, "${form}"`, `${title.name} starts ${started} for ${language}`);
    }
  }
  misses.tell();
  return [
    ...shares.measurements("Play starts the viewer's language"),
    { name: 'Those that start another title', value: otherTitles, unit: 'titles', atMost: 0 },
  ];
}
