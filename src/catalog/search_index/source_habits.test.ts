import { afterEach, beforeEach, expect, test } from 'vitest';
import {
  createSourceDatabaseWorld,
  type SourceDatabaseWorld,
} from '../../core/storage/source_database/testing/source_database_world.ts';
import { SearchIndexRepository } from './search_index_repository.ts';
import { findSourceHabits } from './source_habits.ts';
import { entryOf } from './testing/entries.ts';

let world: SourceDatabaseWorld;
beforeEach(async () => {
  world = await createSourceDatabaseWorld();
});
afterEach(() => world.end());

const films = ['Jaws', 'Psycho', 'Vertigo', 'Gandhi', 'Memento', 'Ikiru', 'Amadeus', 'Casablanca'];
const withX = ['FAST', 'SAW', 'JASON', 'RACER', 'PLANET', 'PROJECT', 'MALCOLM', 'AMERICAN HISTORY'];
const otherX = ['X-MEN', 'X-MEN 2', 'THE X-FILES', 'GENERATION X STORIES'];

test.each([
  [
    'behind',
    'german',
    '"Jaws German DL" and seven others',
    true,
    films.map((film) => `${film} German DL`),
  ],
  ['behind', 'german', 'six others', false, films.slice(1).map((film) => `${film} German`)],
  ['behind', 'l', '"Jaws [L]"', true, films.map((film) => `${film} [L]`)],
  ['behind', 'x', '"SAW X" and "X-MEN"', false, [...withX.map((name) => `${name} X`), ...otherX]],
  ['before', 'STAR', '"Star Wars", too', true, [...tagged('STAR -'), 'Star Wars']],
  [
    'before',
    'BATMAN',
    '"Batman Begins", too',
    false,
    [...tagged('BATMAN:'), ...tagged('Batman').slice(3)],
  ],
  [
    'before',
    'STAR',
    'many "Star Wars", too',
    true,
    [...numbered('STAR - Film'), ...numbered('Star Wars')],
  ],
  ['before', 'TEASER', '"TEASER - Jaws"', false, tagged('TEASER -')],
] as const)(
  '%s names, "%s" is a tag of a source that has %s: %j',
  async (side, word, _, isSo, titles) => {
    const index = new SearchIndexRepository(world.access);
    const entries = titles.map((title) => entryOf(title));
    await index.stageAndReplace('s1', (write) => write(entries));
    const isHabit = await findSourceHabits(index, entries);
    expect(isHabit('s1', { side, word })).toBe(isSo);
  },
);

function tagged(tag: string): string[] {
  return films.map((film) => `${tag} ${film}`);
}

function numbered(name: string): string[] {
  return Array.from({ length: 60 }, (_, number) => `${name} ${number}`);
}
