import type { Measurement } from '../tools/measurement.ts';
import { askAll } from './names/ask_all.ts';
import type { Home, Question } from './names/ask_home.ts';
import { type ListedTitle, type NamedEntry, readNameTable } from './names/name_table.ts';

const KINDS: Readonly<Record<string, string>> = { film: 'movie', series: 'episode', live: 'live' };

const { titles, entries } = readNameTable('bench/names/titles.txt');
const inPlaylist = entries.filter(({ kind }) => kind !== 'panel series');
const inPanel = entries.filter(({ kind }) => kind === 'film' || kind === 'panel series');

/** Whether films and series are told by the names that sources give them, many easily mistaken for another's. */
export async function measure(): Promise<Measurement[]> {
  const whole: Home[] = [
    { type: 'm3u', entries: inPlaylist, asked: questionsFor(inPlaylist) },
    { type: 'xtream', entries: inPanel, asked: questionsFor(inPanel) },
  ];
  const halves = [0, 1].map((side) => homeWithout(side));
  const single = [...homesWithOneName('m3u', inPlaylist), ...homesWithOneName('xtream', inPanel)];
  const answers = await askAll([...whole, ...halves, ...single], titles);

  const misses = new Set<string>();
  const mistaken = new Set<ListedTitle>();
  const silent = new Set<ListedTitle>();
  let [offered, started, all] = [0, 0, 0];
  for (const [home, { found }] of answers) {
    for (const [place, question] of home.asked.entries()) {
      const { title } = question;
      const { plays, sure, offered: shown } = found[place]!;
      const own = home.entries.filter((entry) => isMeant(entry, question, home));
      const isOwn = (number: number): boolean => own.some((entry) => entry.number === number);
      const foreign = [plays ?? 0, ...sure].find((number) => number > 0 && !isOwn(number));
      const isPlaying = plays !== undefined && isOwn(plays);
      if (foreign) {
        mistaken.add(title);
        misses.add(`${called(title)} starts "${entries[foreign - 1]!.name}"`);
      }
      if (own.length === 0) continue;
      if (whole.includes(home) && !isPlaying) silent.add(title);
      if (!single.includes(home)) continue;
      all++;
      if (isPlaying) started++;
      if (own.some(({ number }) => shown.includes(number))) offered++;
      else misses.add(`${called(title)} doesn't offer "${own[0]!.name}"`);
    }
  }
  const kinds = answers.get(whole[0]!)!.kinds;
  const wrong = inPlaylist.filter(
    ({ number, kind }) => (kinds.get(number) ?? 'live') !== KINDS[kind],
  );
  for (const { name, number } of wrong)
    misses.add(`"${name}" is taken for: ${kinds.get(number) ?? 'live'}`);
  for (const miss of [...misses].toSorted()) console.log(`  ${miss}`);
  return [
    {
      name: 'Titles whose Play starts another one',
      value: mistaken.size,
      unit: 'titles',
      atMost: 0,
    },
    {
      name: 'Titles whose Play starts nothing of theirs',
      value: silent.size,
      unit: 'titles',
      atMost: 0,
    },
    {
      name: 'Names under which a title is offered',
      value: (100 * offered) / all,
      unit: '%',
      atLeast: 99,
    },
    {
      name: 'Names under which it plays unasked',
      value: (100 * started) / all,
      unit: '%',
      atLeast: 95,
    },
    {
      name: 'Entries of a playlist taken for another kind',
      value: wrong.length,
      unit: 'entries',
      atMost: 1,
    },
  ];
}

/** One that lacks every second title: Play must start nothing else for them. */
function homeWithout(side: number): Home {
  return {
    type: 'm3u',
    entries: inPlaylist.filter(({ owners: [owner] }) => owner === undefined || owner % 2 !== side),
    asked: titles.filter(({ number }) => number % 2 === side).map((title) => questionFor(title)),
  };
}

/** Many that have each title under one name only: the app asks for its other names when it finds nothing. */
function homesWithOneName(type: Home['type'], pool: readonly NamedEntry[]): Home[] {
  const names = titles.map(({ number }) => pool.filter(({ owners }) => owners.includes(number)));
  const isShared = ({ owners }: NamedEntry): boolean => owners.length > 1;
  const own = names.map((all) => all.filter((entry) => !isShared(entry)));
  const shared = names.map((all) => all.filter(isShared));
  return [own, shared].flatMap((group) => {
    const most = Math.max(...group.map(({ length }) => length));
    return Array.from({ length: most }, (_, round): Home => {
      const present = titles.map(({ number }) => {
        const all = group[number]!.length > 0 ? group[number]! : own[number]!;
        return all[round % all.length];
      });
      const asked = titles.filter(({ number }) => round < group[number]!.length);
      return {
        type,
        entries: [...new Set(present)].filter((entry) => entry !== undefined),
        asked: asked.map((title) => questionFor(title, present[title.number])),
      };
    });
  });
}

/** Each title once for every number that its episodes have there, and those that nobody has, too. */
function questionsFor(pool: readonly NamedEntry[]): Question[] {
  return titles.flatMap((title) => {
    const own = pool.filter(({ owners }) => owners.includes(title.number));
    const questions = [...own, undefined].map((entry) => questionFor(title, entry));
    const numbers = new Map(questions.map((one) => [`${one.season} ${one.episode}`, one]));
    return [...numbers.values()].slice(0, own.length || 1);
  });
}

function questionFor(title: ListedTitle, entry?: NamedEntry): Question {
  const { season = 1, episode = 2 } = entry ?? {};
  return title.kind === 'series' ? { title, season, episode } : { title };
}

function isMeant(entry: NamedEntry, { title, season, episode }: Question, { type }: Home): boolean {
  const isSameNumber = type === 'xtream' || (entry.season === season && entry.episode === episode);
  return entry.owners.includes(title.number) && isSameNumber;
}

function called({ kind, name, year }: ListedTitle): string {
  return `The ${kind} ${name} (${year})`;
}
