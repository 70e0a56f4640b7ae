import { foldTitle } from '../../core/letters/title_accents.ts';
import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';
import { comparableName } from '../../titles/names/comparable_name.ts';
import { isLanguageWord } from '../../titles/names/file_words.ts';
import { type DoubtfulWord, readingsOf } from '../../titles/names/title_readings.ts';
import { unknownLeadingWord } from '../../titles/names/title_tags.ts';
import type { SearchIndexRepository } from './search_index_repository.ts';

/** Beside so many names, a word belongs to none of them. */
const MANY = 8;
/** A word may be the tag of fifty and begin the names of as many. */
const MAX_ROWS = 200;

/** Whether a source writes this word beside the names of its titles. */
export type IsHabit = (sourceId: string, word: DoubtfulWord) => boolean;

/** Finds out what the sources of these entries write beside names: "VIX - Jaws", "Jaws German". */
export async function findSourceHabits(
  index: SearchIndexRepository,
  entries: readonly SearchIndexEntry[],
): Promise<IsHabit> {
  const answers = new Map<string, Promise<boolean>>();
  const keyOf = (sourceId: string, { word, side }: DoubtfulWord): string =>
    `${side} ${word} ${sourceId}`;
  for (const { sourceId, mediaKind, title, seriesTitle = title } of entries) {
    for (const doubtful of doubtfulWordsOf(seriesTitle, mediaKind)) {
      const key = keyOf(sourceId, doubtful);
      if (!answers.has(key)) answers.set(key, isHabitOf(index, sourceId, doubtful));
    }
  }
  const habits = new Set<string>();
  for (const [key, isHabit] of answers) if (await isHabit) habits.add(key);
  return (sourceId, word) => habits.has(keyOf(sourceId, word));
}

function doubtfulWordsOf(title: string, mediaKind: SearchIndexEntry['mediaKind']): DoubtfulWord[] {
  return readingsOf(title, mediaKind !== 'movie').flatMap(({ doubtful }) => doubtful);
}

async function isHabitOf(
  index: SearchIndexRepository,
  sourceId: string,
  { word, side }: DoubtfulWord,
): Promise<boolean> {
  const rows = await index.titlesWithWord(foldTitle(word), sourceId, MAX_ROWS);
  if (side === 'behind') {
    const names = rows.map(({ normalizedTitle }) => nameBefore(word, normalizedTitle));
    return new Set(names.filter(Boolean)).size >= MANY;
  }
  const names = new Set<string>();
  const others = new Set<string>();
  for (const { title } of rows) {
    const leading = unknownLeadingWord(title);
    const name = comparableName(title);
    if (leading?.word === word) names.add(comparableName(leading.rest));
    // "BATMAN: Year One" stands beside "Batman Begins".
    else if (name.startsWith(comparableName(word))) others.add(name);
  }
  return names.size >= MANY && names.size > others.size;
}

/** What stands before a word that ends a title, maybe with others: "sub" of "jaws sub ita". */
function nameBefore(word: string, title: string): string | undefined {
  const place = ` ${title} `.lastIndexOf(` ${word} `);
  const isEnding = title
    .slice(place + word.length)
    .split(' ')
    .filter(Boolean)
    .every(isLanguageWord);
  return place > 0 && isEnding ? title.slice(0, place) : undefined;
}
