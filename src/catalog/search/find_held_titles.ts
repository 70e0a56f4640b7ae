import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';
import { titleReadings } from '../../titles/names/normalize_title.ts';
import type { SearchIndexRepository } from '../search_index/search_index_repository.ts';
import { titleVariants } from '../search_index/title_match.ts';
import { tmdbIdFromContentId } from '../tmdb/media_key.ts';
import type { TmdbListItem } from '../tmdb/tmdb_titles.ts';
import { mediaKeyOf, mediaTypeOf, titleGroupKey, wholeNameOf } from './local_catalog_group.ts';

/** What the sources have of titles that the film database found, also under names that nobody typed. Never fails. */
export async function findHeldTitles(
  index: SearchIndexRepository,
  sourceIds: readonly string[],
  titles: readonly TmdbListItem[],
): Promise<readonly SearchIndexEntry[]> {
  const numbers = new Set(titles.flatMap(({ key }) => tmdbIdFromContentId(key) ?? []));
  const dated = titles.flatMap(({ title, originalTitle = title, mediaType, year }) =>
    year ? [...new Set([title, originalTitle])].map((name) => ({ name, mediaType, year })) : [],
  );
  const names = new Set(dated.flatMap(({ name }) => titleVariants(name)));
  const years = new Set(dated.map(({ year }) => Number(year)));
  const answers = [
    index.titlesNumbered([...numbers], sourceIds),
    index.titlesOfYears([...names], [...years], sourceIds),
  ];
  const found = await Promise.all(answers.map((answer) => answer.catch(() => [])));
  // A series may have the number of a film. Without a number only the very year tells a title from its remakes.
  const keys = new Set([
    ...titles.map(({ key }) => key),
    ...dated.flatMap(({ name, mediaType, year }) =>
      titleReadings(name).map((reading) => titleGroupKey(mediaType, reading, year)),
    ),
  ]);
  return found.flat().filter((entry) => keys.has(mediaKeyOf(entry) ?? keyByName(entry)));
}

function keyByName(entry: SearchIndexEntry): string {
  return titleGroupKey(mediaTypeOf(entry), wholeNameOf(entry), entry.releaseYear);
}
