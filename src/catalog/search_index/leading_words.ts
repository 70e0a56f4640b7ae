import { foldTitle } from '../../core/letters/title_accents.ts';
import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';
import { comparableName } from '../../titles/names/comparable_name.ts';
import { normalizeTitle } from '../../titles/names/normalize_title.ts';
import { doubtfulLeadingWord } from '../../titles/names/title_tags.ts';

/** More than any series of films has. */
export const MAX_FOUND = 50;
const SIGNS = /[^a-z0-9]+/g;

/**
 * Words in capitals before a name, as one reading of a source meets them: "AVATAR: Fire and Ash", "VIX - Jaws".
 * Titles are found by them, too, but not all that a source has by its tag.
 */
export class LeadingWords {
  private readonly names = new Map<string, Set<string>>();

  withLeadingWord(entry: SearchIndexEntry): SearchIndexEntry {
    const { word, rest } = doubtfulLeadingWord(entry.seriesTitle ?? entry.title) ?? {};
    if (word === undefined || rest === undefined) return entry;
    // "VIX - 1917" may be "VIX" of that year.
    const found = withWords(entry, normalizeTitle(rest));
    const text = foldTitle(word).replace(SIGNS, ' ').trim();
    const foundByWord = withWords(found, text);
    const names = this.names.get(text) ?? new Set();
    if (foundByWord === found || names.size >= MAX_FOUND) return found;
    this.names.set(text, names.add(comparableName(rest)));
    return foundByWord;
  }
}

function withWords(entry: SearchIndexEntry, words: string): SearchIndexEntry {
  const { searchTextNormalized } = entry;
  if (words === '' || ` ${searchTextNormalized} `.includes(` ${words} `)) return entry;
  return { ...entry, searchTextNormalized: `${searchTextNormalized} ${words}` };
}
