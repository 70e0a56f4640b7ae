/*
 * Makes search entries for tests, with films of source s1 as the default.
 */
import type { SearchIndexEntry } from '../../../sources/offer/search_index_entry.ts';
import { normalizeTitle } from '../../../titles/names/normalize_title.ts';

export function entryOf(title: string, values: Partial<SearchIndexEntry> = {}): SearchIndexEntry {
  const sourceId = values.sourceId ?? 's1';
  const normalizedTitle = normalizeTitle(title);
  // The given values come last and win, but id and normalised title still follow the title
  // argument, so a title among the values leaves them as they were.
  return {
    id: `${sourceId}_${title}`,
    sourceId,
    mediaKind: 'movie',
    title,
    normalizedTitle,
    normalizedAliases: [],
    searchTextNormalized: normalizedTitle,
    protocol: 'progressive',
    languageCodes: new Set(),
    languageMulti: false,
    languageSignal: 'neutral',
    lastIndexedAt: new Date('2026-03-05T07:00:00Z'),
    ...values,
  };
}

export function entriesOf(count: number, word: string, sourceId = 's1'): SearchIndexEntry[] {
  // The number keeps titles, and so ids, apart.
  return Array.from({ length: count }, (_, index) => entryOf(`${word} x${index}`, { sourceId }));
}
