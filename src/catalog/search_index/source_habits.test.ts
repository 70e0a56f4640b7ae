import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  createSourceDatabaseWorld,
  type SourceDatabaseWorld,
} from '../../core/storage/source_database/testing/source_database_world.ts';
import { findMovieMatches } from '../discovery/index_matches.ts';
import { SearchIndexRepository } from './search_index_repository.ts';
import { findSourceHabits, type IsHabit } from './source_habits.ts';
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
    const isWritten = (isHabit: IsHabit) => isHabit('s1', { side, word });
    expect(isWritten(await findSourceHabits(index, isWritten))).toBe(isSo);
  },
);

test('the index is only asked about words beside the wanted name, however many titles begin like it', async () => {
  const index = new SearchIndexRepository(world.access);
  const entries = [...numbered('Jaws'), 'Jaws'].map((name) => entryOf(`${name} | FR`));
  await index.stageAndReplace('s1', (write) => write([...entries, entryOf('VIX - Jaws')]));
  const questions = vi.spyOn(index, 'titlesWithWord');
  const found = await findMovieMatches(index, ['s1'], { title: 'Jaws', otherTitles: [] });
  expect(found[0]).toMatchObject({ confidence: 1, entry: { title: 'Jaws | FR' } });
  expect(questions.mock.calls.map(([word]) => word)).toEqual(['vix']);
});

function tagged(tag: string): string[] {
  return films.map((film) => `${tag} ${film}`);
}

function numbered(name: string): string[] {
  return Array.from({ length: 60 }, (_, number) => `${name} ${number}`);
}
