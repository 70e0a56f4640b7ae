import type { Measurement } from '../tools/measurement.ts';
import { importAppCode } from './import_app_code.ts';
import { readEveningHomes } from './names/evening_homes.ts';
import { Misses } from './names/misses.ts';
import { quietly } from './names/quietly.ts';
import { Shares } from './names/shares.ts';
import type * as evening from './names/spend_evening.ts';

const LIMITS = {
  'a title': 99,
  'right after another one of its name': 99,
  'chosen by hand': 100,
  Resume: 100,
  'the next episode': 100,
  'on another day': 100,
  'next after a missing episode': 100,
  'the day after a missing episode': 100,
  'Resume after a dead stream': 100,
  'the day after a dead stream': 100,
};

/**
 * Whether an evening plays what is meant, one thing after the other: a title and its namesake, Resume, the next episode,
 * the same series a day later. Who has chosen a version by hand stays with it, but not with one that started because an
 * episode wasn't there in the viewer's language. What has shown no picture doesn't start again.
 */
export async function measure(): Promise<Measurement[]> {
  const { titles, homes } = readEveningHomes('bench/names/languages.txt');
  const { spendEvening } = await importAppCode<typeof evening>('./bench/names/spend_evening.ts');
  const evenings = await quietly(() =>
    Promise.all(homes.map((home) => spendEvening(home, titles))),
  );
  const shares = new Shares(LIMITS);
  const misses = new Misses();
  let otherTitles = 0;
  for (const [turn, presses] of evenings.entries()) {
    const { entries, type, viewer } = homes[turn]!;
    for (const { what, title, spoken, season, episode, started, failed } of presses) {
      const played = entries.find(({ number }) => number === started.plays);
      const isEpisode = !season || (started.episode ?? played?.episode) === episode;
      const isOther = played !== undefined && !played.owners.includes(title.number);
      const isSpoken = played !== undefined && played.language === spoken;
      const isRight = !isOther && isEpisode && isSpoken && started.plays !== failed;
      if (isOther) otherTitles++;
      shares.count(what, isRight);
      if (isRight) continue;
      const name = `${title.name} (${title.year})${episode ? ` episode ${episode}` : ''}`;
      const start = played ? `"${played.name}"` : 'nothing';
      misses.add(`${what}, ${viewer.code} ${type}`, `${name} starts ${start} for "${spoken}"`);
    }
  }
  misses.tell();
  return [
    ...shares.measurements('An evening plays what is meant'),
    { name: 'Steps of it that start another title', value: otherTitles, unit: 'steps', atMost: 0 },
  ];
}
