/*
 * Asks all homes and channel lists of the form table in one go, then sorts each asked title by the
 * entry that started: the first of its own, another of its own, one of another title, or none.
 * Channel lists are looked at for a different mistake, entries that were taken for something else
 * than channels. The misses are told before the figures are returned.
 */
import type { Measurement } from '../tools/measurement.ts';
import { askAll } from './names/ask_all.ts';
import { readFormTable } from './names/form_homes.ts';
import { Misses } from './names/misses.ts';

/** Whether Play starts a title however a source writes it, and in the viewer's language. */
export async function measure(): Promise<Measurement[]> {
  const { titles, homes, channels } = readFormTable('bench/names/forms.txt');
  const answers = await askAll([...homes, ...channels], titles);
  const misses = new Misses();
  let [all, started, foreign, spokenOtherwise, lost] = [0, 0, 0, 0, 0];
  for (const home of homes) {
    const { found } = answers.get(home)!;
    // Answers are matched to questions by their place, so both lists must keep the same order.
    for (const [place, { title }] of home.asked.entries()) {
      const own = home.entries.filter(({ owners }) => owners.includes(title.number));
      const plays = home.entries.find(({ number }) => number === found[place]!.plays);
      const where = `"${own[0]!.form}" of a ${home.type === 'm3u' ? 'playlist' : 'panel'}`;
      all++;
      // The first own entry is the wanted one. Any other own entry counts as the wrong language.
      if (plays === own[0]) started++;
      else if (!plays) misses.add(`${where} starts nothing`, title.name);
      else if (own.includes(plays)) {
        spokenOtherwise++;
        misses.add(`${where} starts "${plays.form}" for ${home.language}`, title.name);
      } else {
        foreign++;
        misses.add(`${where} starts another title`, `${title.name}: ${plays.name}`);
      }
    }
  }
  for (const home of channels) {
    const { kinds } = answers.get(home)!;
    for (const { number, name, group, path } of home.entries) {
      if (!kinds.has(number)) continue;
      lost++;
      misses.add(`"${name}" of the group "${group}" is no channel`, path);
    }
  }
  misses.tell();
  // The first figure is a share of all asked titles, the others are plain counts: 198 of 200 give
  // 99 %, the least that is accepted.
  return [
    {
      name: 'Titles that start at once, however they are written',
      value: (100 * started) / all,
      unit: '%',
      atLeast: 99,
    },
    { name: 'Those that start another title', value: foreign, unit: 'titles', atMost: 0 },
    {
      name: "Those that start in another language than the viewer's",
      value: spokenOtherwise,
      unit: 'titles',
      atMost: 10,
    },
    { name: 'Channels taken for films or episodes', value: lost, unit: 'channels', atMost: 0 },
  ];
}
