import { foldTitle } from '../../core/letters/title_accents.ts';
import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';
import { comparableName } from '../../titles/names/comparable_name.ts';
import { hasOnlyFileWords } from '../../titles/names/file_words.ts';
import type { DoubtfulWord } from '../../titles/names/title_readings.ts';
import { doubtfulLeadingWord } from '../../titles/names/title_tags.ts';
import { MAX_FOUND } from './leading_words.ts';
import type { SearchIndexRepository } from './search_index_repository.ts';

/** Beside so many names, a word belongs to none of them. */
const MANY = 8;
/** A word may be the tag of fifty and begin the names of as many. */
const MAX_ROWS = 200;

/** Whether a source writes this word beside the names of its titles. */
export type IsHabit = (sourceId: string, word: DoubtfulWord) => boolean;

/**
 * Finds out what sources write beside names, "VIX - Jaws" or "Jaws German", as far as these matches depend on it:
 * each word is a question to the index.
 */
export async function findSourceHabits(
  index: SearchIndexRepository,
  findMatches: (isHabit: IsHabit) => unknown,
): Promise<IsHabit> {
  const answers = new Map<string, Promise<boolean>>();
  const keyOf = (sourceId: string, { word, side }: DoubtfulWord): string =>
    `${side} ${word} ${sourceId}`;
  findMatches((sourceId, doubtful) => {
    const key = keyOf(sourceId, doubtful);
    if (!answers.has(key)) answers.set(key, isHabitOf(index, sourceId, doubtful));
    return false;
  });
  const habits = new Set<string>();
  for (const [key, isHabit] of answers) if (await isHabit) habits.add(key);
  return (sourceId, word) => habits.has(keyOf(sourceId, word));
}

async function isHabitOf(
  index: SearchIndexRepository,
  sourceId: string,
  { word, side }: DoubtfulWord,
): Promise<boolean> {
  const rows = await index.titlesWithWord(foldTitle(word), sourceId, MAX_ROWS);
  return side === 'before' ? isWrittenBefore(word, rows) : isWrittenBehind(word, rows);
}

function isWrittenBefore(word: string, rows: readonly SearchIndexEntry[]): boolean {
  const names = new Set<string>();
  const others = new Set<string>();
  for (const { title } of rows) {
    const leading = doubtfulLeadingWord(title);
    const name = comparableName(title);
    if (leading?.word === word) names.add(comparableName(leading.rest));
    // "BATMAN: Year One" stands beside "Batman Begins".
    else if (name.startsWith(comparableName(word))) others.add(name);
  }
  return names.size >= MAX_FOUND || isMany(names, others);
}

function isWrittenBehind(word: string, rows: readonly SearchIndexEntry[]): boolean {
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
  return isMany(names, others);
}

/** Many names may end with a word that others have elsewhere: "SAW X" stands beside "X-MEN". */
function isMany({ size }: ReadonlySet<string>, others: ReadonlySet<string>): boolean {
  return size >= MANY && size > 2 * others.size;
}
