import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';
import { looksAdult } from '../../titles/channels/adult_names.ts';

/** No name of a title or its group says that it is for adults. */
export function isForEverybody({ groupTitle, title, seriesTitle }: SearchIndexEntry): boolean {
  return ![groupTitle, title, seriesTitle].some(looksAdult);
}
