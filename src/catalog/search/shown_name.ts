import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';
import { subtitlesIn } from '../../titles/language/subtitles_in.ts';
import { cleanCatalogTitle } from '../../titles/names/clean_catalog_title.ts';
import { stripTagsOfSource, TAG_LIKE_A_NAME } from '../../titles/names/title_tags.ts';
import type { SearchIndexRepository } from '../search_index/search_index_repository.ts';
import { findSourceHabits, type HabitOf } from '../search_index/source_habits.ts';

/**
 * What an entry is called where it is shown: "TRON: Ares", but "Heat" of a source that writes "AMZ: " before many
 * titles, and of one whose Italian films begin with "IT: ".
 */
export function shownNameOf(entry: SearchIndexEntry, habitOf: HabitOf): string {
  const { sourceId, title, seriesTitle = title } = entry;
  const isTag = (word: string): boolean =>
    word === TAG_LIKE_A_NAME
      ? isItalian(entry)
      : habitOf(sourceId, { word, side: 'before' }) === 'many';
  return cleanCatalogTitle(seriesTitle, (text) => stripTagsOfSource(text, isTag));
}

/** Finds out what the names of these entries depend on. They can be shown without it, too. */
export async function findShownHabits(
  index: SearchIndexRepository,
  entries: readonly SearchIndexEntry[],
): Promise<HabitOf> {
  const doubtful = entries.filter(({ title }) => title.includes(':'));
  const showAll = (habitOf: HabitOf) => doubtful.map((entry) => shownNameOf(entry, habitOf));
  return findSourceHabits(index, showAll).catch((): HabitOf => () => 'none');
}

function isItalian({ title, languageCodes, languageMulti }: SearchIndexEntry): boolean {
  return (
    languageMulti || languageCodes.has('it') || Boolean(subtitlesIn(title)?.languages.has('it'))
  );
}
