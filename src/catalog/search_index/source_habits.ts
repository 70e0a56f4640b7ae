import { foldTitle } from '../../core/letters/title_accents.ts';
import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';
import { comparableName } from '../../titles/names/comparable_name.ts';
import { hasOnlyFileWords } from '../../titles/names/file_words.ts';
import { normalizeTitle } from '../../titles/names/normalize_title.ts';
import type { DoubtfulWord } from '../../titles/names/title_readings.ts';
import { doubtfulLeadingWord, isTagOrLanguage } from '../../titles/names/title_tags.ts';
import { MAX_FOUND } from './leading_words.ts';
import type { SearchIndexRepository } from './search_index_repository.ts';

/** Beside so many names, a word may well belong to none of them. */
const SOME = 8;
/** The share of a small source that no series of films has. */
const MOST = 0.6;
/** Of so many trailers and interviews a source has the film, too. */
const BESIDE_FILMS = 0.3;
/** A word may be the tag of fifty and begin the names of as many. */
const MAX_ROWS = 200;

/**
 * What speaks for a word's being none of the name: it is known, or stands beside many names. Beside some it may be what a
 * series of films is called, "BARBIE - Rapunzel", and only the right year tells.
 */
export type Habit = 'none' | 'some' | 'many' | 'known';

export type HabitOf = (sourceId: string, word: DoubtfulWord) => Habit;

/**
 * Finds out what sources write beside names, "VIX - Jaws" or "Jaws German", as far as these matches depend on it:
 * each word is a question to the index.
 */
export async function findSourceHabits(
  index: SearchIndexRepository,
  findMatches: (habitOf: HabitOf) => unknown,
): Promise<HabitOf> {
  const answers = new Map<string, Promise<Habit>>();
  const keyOf = (sourceId: string, { word, side }: DoubtfulWord): string =>
    `${side} ${word} ${sourceId}`;
  findMatches((sourceId, doubtful) => {
    const key = keyOf(sourceId, doubtful);
    if (!answers.has(key)) answers.set(key, findHabit(index, sourceId, doubtful));
    return 'none';
  });
  const habits = new Map<string, Habit>();
  for (const [key, habit] of answers) habits.set(key, await habit);
  return (sourceId, word) => habits.get(keyOf(sourceId, word)) ?? 'none';
}

async function findHabit(
  index: SearchIndexRepository,
  sourceId: string,
  { word, side }: DoubtfulWord,
): Promise<Habit> {
  const rows = await index.titlesWithWord(foldTitle(word), sourceId, MAX_ROWS);
  const names = side === 'before' ? namesBehind(word, rows) : namesBefore(word, rows);
  if (names.size < SOME) return 'none';
  if (side === 'behind' && isTagOrLanguage(word)) return 'known';
  if (names.size >= MAX_FOUND || (await isMostOf(index, sourceId, rows.length))) return 'many';
  // "Jaws (1975) Interview" has the year of the film, too, and so has "Interview | Jaws (1975)".
  if (side === 'behind') return 'none';
  const called = await index.titlesCalled([...names], sourceId, MAX_ROWS);
  const tagged = new Set(rows.map(({ id }) => id));
  const films = called.filter(({ id }) => !tagged.has(id));
  const known = new Set(films.map(({ normalizedTitle }) => normalizedTitle));
  return known.size < names.size * BESIDE_FILMS ? 'some' : 'none';
}

async function isMostOf(
  index: SearchIndexRepository,
  sourceId: string,
  count: number,
): Promise<boolean> {
  const most = Math.floor(count / MOST);
  const titles = await index.entriesForSources([sourceId], {
    clauses: ["media_kind IN ('movie', 'series')"],
    limit: most + 1,
  });
  return titles.length <= most;
}

/** The names that have the word before them; none where it rather belongs to them. */
function namesBehind(word: string, rows: readonly SearchIndexEntry[]): ReadonlySet<string> {
  const names = new Set<string>();
  const others = new Set<string>();
  for (const { title } of rows) {
    const leading = doubtfulLeadingWord(title);
    const name = comparableName(title);
    if (leading?.word === word) names.add(normalizeTitle(leading.rest));
    // "BATMAN: Year One" stands beside "Batman Begins".
    else if (name.startsWith(comparableName(word))) others.add(name);
  }
  return names.size >= MAX_FOUND ? names : unlessInOthers(names, others);
}

function namesBefore(word: string, rows: readonly SearchIndexEntry[]): ReadonlySet<string> {
  const names = new Set<string>();
  const others = new Set<string>();
  for (const { normalizedTitle: title } of rows) {
    const place = ` ${title} `.lastIndexOf(` ${word} `);
    if (place < 0) continue;
    // "jaws german dl": file words count in capitals.
    const isEnding = place > 0 && hasOnlyFileWords(title.slice(place + word.length).toUpperCase());
    if (isEnding) names.add(title.slice(0, place));
    else others.add(title);
  }
  return unlessInOthers(names, others);
}

/** Many names may end with a word that others have elsewhere: "SAW X" stands beside "X-MEN". */
function unlessInOthers(
  names: ReadonlySet<string>,
  others: ReadonlySet<string>,
): ReadonlySet<string> {
  return names.size > 2 * others.size ? names : new Set();
}
