import { foldTitle } from '../../core/letters/title_accents.ts';
import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';
import { comparableName } from '../../titles/names/comparable_name.ts';
import { unknownLeadingWord } from '../../titles/names/title_tags.ts';
import type { IsTag } from './match_by_title.ts';
import type { SearchIndexRepository } from './search_index_repository.ts';

/** With so many titles behind it, a word that nobody knows is a tag of its source. */
const MANY = 8;
/** More than any series of films has. */
const MAX_FOUND = 50;
const SIGNS = /[^a-z0-9]+/g;

/**
 * Words in capitals before a name, as one reading of a source meets them: "AVATAR: Fire and Ash", "VIX - Jaws".
 * Titles are found by them, too, but not all that a source has by its tag.
 */
export class LeadingWords {
  private readonly names = new Map<string, Set<string>>();

  withLeadingWord(entry: SearchIndexEntry): SearchIndexEntry {
    const { word, rest } = unknownLeadingWord(entry.seriesTitle ?? entry.title) ?? {};
    if (word === undefined || rest === undefined) return entry;
    const text = foldTitle(word).replace(SIGNS, ' ').trim();
    const names = this.names.get(text) ?? new Set();
    if (names.size >= MAX_FOUND || text === '') return entry;
    this.names.set(text, names.add(comparableName(rest)));
    const { searchTextNormalized } = entry;
    if (` ${searchTextNormalized} `.includes(` ${text} `)) return entry;
    return { ...entry, searchTextNormalized: `${searchTextNormalized} ${text}` };
  }
}

/** Which words before the names of these entries are tags of their sources. */
export async function findSourceTags(
  index: SearchIndexRepository,
  entries: readonly SearchIndexEntry[],
): Promise<IsTag> {
  const words = new Map<string, Promise<boolean>>();
  const keyOf = (sourceId: string, word: string): string => `${word} ${sourceId}`;
  for (const { sourceId, title, seriesTitle = title } of entries) {
    const { word } = unknownLeadingWord(seriesTitle) ?? {};
    if (word === undefined || words.has(keyOf(sourceId, word))) continue;
    words.set(keyOf(sourceId, word), isSourceTag(index, sourceId, word));
  }
  const tags = new Set<string>();
  for (const [key, isTag] of words) if (await isTag) tags.add(key);
  return (sourceId, word) => tags.has(keyOf(sourceId, word));
}

async function isSourceTag(
  index: SearchIndexRepository,
  sourceId: string,
  word: string,
): Promise<boolean> {
  const rows = await index.titlesWithWord(foldTitle(word), sourceId, MAX_FOUND);
  const names = new Set<string>();
  for (const { title } of rows) {
    const leading = unknownLeadingWord(title);
    if (leading?.word === word) names.add(comparableName(leading.rest));
    // "BATMAN: Year One" stands beside "Batman Begins".
    else if (comparableName(title).startsWith(comparableName(word))) return false;
  }
  return names.size >= MANY;
}
