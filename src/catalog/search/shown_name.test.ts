/*
 * Checks under which name an entry is shown when other entries stand beside it in the index. Each
 * row gives a title, the name expected for it, the entries written along with it and sometimes
 * values such as its languages. The rows run one by one against a database world made anew for
 * each, so the habits counted for one never reach the next.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import {
  createSourceDatabaseWorld,
  type SourceDatabaseWorld,
} from '../../core/storage/source_database/testing/source_database_world.ts';
import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';
import { LeadingWords } from '../search_index/leading_words.ts';
import { SearchIndexRepository } from '../search_index/search_index_repository.ts';
import { entriesOf, entryOf } from '../search_index/testing/entries.ts';
import { findShownHabits, shownNameOf } from './shown_name.ts';

let world: SourceDatabaseWorld;
beforeEach(async () => {
  world = await createSourceDatabaseWorld();
});
afterEach(() => world.end());

const italian = { languageCodes: new Set(['it']) };
const many = entriesOf(100, 'Film');
/**
 * How often a word stands before names decides the doubtful rows: 6 beside 100 other films leave
 * "CSI:" in the name, while 60 beside 100, or 12 on their own, take "AMZ:" off.
 */
const tagged = (tag: string, count: number) => entriesOf(count, `${tag} Film`);

test.each<[string, string, readonly SearchIndexEntry[], Partial<SearchIndexEntry>?]>([
  ['TRON: Ares (2025)', 'TRON: Ares', many],
  ['DE - CSI: Miami', 'CSI: Miami', [...many, ...tagged('CSI:', 6)]],
  ['300 : La Naissance d’un empire', '300 : La Naissance d’un empire', many],
  ['K-19: The Widowmaker', 'K-19: The Widowmaker', many],
  ['Mission: Impossible', 'Mission: Impossible', many],
  ['FR: Heat', 'Heat', many],
  ['4K: Heat', 'Heat', many],
  ['VO: Heat', 'Heat', many],
  ['NF - Heat', 'Heat', many],
  ['ABC - Heat', 'Heat', many],
  ['AMZ: Heat', 'AMZ: Heat', many],
  ['AMZ: Heat', 'Heat', [...many, ...tagged('AMZ:', 60)]],
  ['AMZ: HEAT', 'HEAT', tagged('AMZ:', 12)],
  ['AMZ: TRON: Ares', 'TRON: Ares', tagged('AMZ:', 60)],
  ['IT: Welcome to Derry', 'IT: Welcome to Derry', many],
  ['IT: Lo squalo', 'Lo squalo', many, italian],
  ['IT: Heat SUB ITA', 'Heat SUB ITA', many],
  // In a group "TAMIL".
  ['IN: Heat', 'Heat', many, { languageCodes: new Set(['ta']) }],
])('%j is shown as %j', async (title, shown, others, values) => {
  const index = new SearchIndexRepository(world.access);
  const words = new LeadingWords();
  const entry = entryOf(title, values);
  // One LeadingWords has to see the whole batch, because it remembers the different names met
  // behind each word.
  await index.stageAndReplace('s1', (write) =>
    write([...others, entry].map((one) => words.withLeadingWord(one))),
  );
  expect(shownNameOf(entry, await findShownHabits(index, [entry]))).toBe(shown);
});
