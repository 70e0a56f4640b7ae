/*
 * Checks what is concluded about words that a source writes beside names, with a repository over a
 * database made anew for each test. The table of cases stores titles as one source, asks about one
 * word and compares the habit found. The last test goes through the whole search for a film and
 * looks at which words the index was asked about. The sizes of the lists are chosen to fall on
 * either side of the limits in findSourceHabits.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  createSourceDatabaseWorld,
  type SourceDatabaseWorld,
} from '../../core/storage/source_database/testing/source_database_world.ts';
import type { DoubtfulWord } from '../../titles/names/title_readings.ts';
import { findMovieMatches } from '../discovery/index_matches.ts';
import { SearchIndexRepository } from './search_index_repository.ts';
import { findSourceHabits, type Habit, type HabitOf } from './source_habits.ts';
import { entryOf } from './testing/entries.ts';

let world: SourceDatabaseWorld;
beforeEach(async () => {
  world = await createSourceDatabaseWorld();
});
afterEach(() => world.end());

/**
 * Exactly eight, the least number of names that counts as a habit; with one fewer, the tagged
 * lists would all give "none".
 */
const films = ['Jaws', 'Psycho', 'Vertigo', 'Gandhi', 'Memento', 'Ikiru', 'Amadeus', 'Casablanca'];
const withX = ['FAST', 'SAW', 'JASON', 'RACER', 'PLANET', 'PROJECT', 'MALCOLM', 'AMERICAN HISTORY'];
/**
 * Four against the eight of withX: names count only if they are more than twice the others, and 8
 * is not more than 2 × 4.
 */
const otherX = ['X-MEN', 'X-MEN 2', 'THE X-FILES', 'GENERATION X STORIES'];

/**
 * Nine untagged titles keep eight tagged ones from being most of a source: 8 / 0.6 allows 13
 * titles, and there are 17.
 */
const ofAnother = [
  'Fargo',
  'Brazil',
  'Klute',
  'Network',
  'Tootsie',
  'Chinatown',
  'Laura',
  'Gilda',
  'M',
];

test.each<[DoubtfulWord['side'], string, string, Habit, readonly string[]]>([
  ['behind', 'german', '"Jaws German DL" and others', 'known', behind('German DL', ofAnother)],
  ['behind', 'german', 'six others', 'none', films.slice(2).map((film) => `${film} German`)],
  ['behind', 'l', 'only "Jaws [L]" and others', 'many', behind('[L]')],
  ['behind', 'ost', '"Jaws (OST)" and others', 'none', behind('(OST)', ofAnother)],
  ['behind', 'x', '"SAW X" and "X-MEN"', 'none', [...withX.map((name) => `${name} X`), ...otherX]],
  ['before', 'STAR', '"Star Wars", too', 'many', [...tagged('STAR -'), 'Star Wars']],
  ['before', 'BARBIE', 'nine others', 'some', [...tagged('BARBIE -'), ...ofAnother]],
  ['before', 'BTS', 'the films, too', 'none', [...tagged('BTS |'), ...films]],
  [
    'before',
    'BATMAN',
    '"Batman Begins", too',
    'none',
    [...tagged('BATMAN:'), ...tagged('Batman').slice(3)],
  ],
  [
    'before',
    'STAR',
    'many "Star Wars", too',
    'many',
    [...numbered('STAR - Film'), ...numbered('Star Wars')],
  ],
  ['before', 'TEASER', '"TEASER - Jaws"', 'none', tagged('TEASER -')],
])(
  '%s names, "%s" is a habit of a source that has %s: %s',
  async (side, word, _, habit, titles) => {
    const index = new SearchIndexRepository(world.access);
    const entries = titles.map((title) => entryOf(title));
    await index.stageAndReplace('s1', (write) => write(entries));
    // Serves twice: first findSourceHabits calls it to learn which words matter, with "none" for
    // an answer, then it reads the real habit from the function that comes back.
    const ask = (habitOf: HabitOf) => habitOf('s1', { side, word });
    expect(ask(await findSourceHabits(index, ask))).toBe(habit);
  },
);

test('the index is only asked about words beside the wanted name, however many titles begin like it', async () => {
  const index = new SearchIndexRepository(world.access);
  // The plain "Jaws" comes last, behind sixty titles that begin like it, and still has to be the
  // first match.
  const entries = [...numbered('Jaws'), 'Jaws'].map((name) => entryOf(`${name} | FR`));
  await index.stageAndReplace('s1', (write) => write([...entries, entryOf('VIX - Jaws')]));
  const questions = vi.spyOn(index, 'titlesWithWord');
  const found = await findMovieMatches(index, ['s1'], { title: 'Jaws', otherTitles: [] });
  expect(found[0]).toMatchObject({ confidence: 1, entry: { title: 'Jaws | FR' } });
  // One question in all: neither the numbered titles nor the "FR" behind the names lead to any.
  expect(questions.mock.calls.map(([word]) => word)).toEqual(['vix']);
});

function tagged(tag: string): string[] {
  return films.map((film) => `${tag} ${film}`);
}

function behind(tag: string, others: readonly string[] = []): string[] {
  return [...films.map((film) => `${film} ${tag}`), ...others];
}

/**
 * Sixty different names, from 0 to 59, enough to count as many even where as many others begin
 * with the same word.
 */
function numbered(name: string): string[] {
  return Array.from({ length: 60 }, (_, number) => `${name} ${number}`);
}
