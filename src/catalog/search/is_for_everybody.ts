import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';
import { looksAdult } from '../../titles/channels/adult_names.ts';
import { hasAdultWordInName, isGroupForEverybody } from '../../titles/names/adult_word_in_name.ts';

/** No name of a title or its group says that it is for adults. */
export function isForEverybody({ groupTitle, title, seriesTitle }: SearchIndexEntry): boolean {
  return ![groupTitle, title, seriesTitle].some(looksAdult);
}

/** The same for who looks for "Sex Education": where a group tells what it has, names may have such words. */
export function isFoundByEverybody(entry: SearchIndexEntry): boolean {
  if (isForEverybody(entry)) return true;
  const { groupTitle, title, seriesTitle = title } = entry;
  return (
    Boolean(groupTitle) &&
    isGroupForEverybody(groupTitle!) &&
    [title, seriesTitle].every(hasAdultWordInName)
  );
}
