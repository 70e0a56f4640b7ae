import type { Database } from '../../../platform/database/database.ts';
import { readText } from '../../../platform/database/row_readers.ts';
import { leadingTitleTag } from '../../../titles/language/language_tags.ts';
import { AMBIGUOUS_TAGS } from '../../../titles/words/tags.ts';

/** No series of films has as many names behind one word. */
const MANY_NAMES = 8;
const TAGS = [...AMBIGUOUS_TAGS].map((tag) => `'${tag.toUpperCase()}'`).join();

/**
 * The tags that are words, too, but stand before many names of a source: "IT - Jaws", "IT - Heat" and so on, but not
 * "IT - Chapter Two" alone.
 */
export async function findUsualTags(
  database: Database,
  sourceId: string,
): Promise<ReadonlySet<string>> {
  // "IT -", "IT: ", "[IT]"
  const rows = await database.query(
    `SELECT substr(title, 1, 4) AS start FROM search_index_entries
     WHERE source_id = ? AND media_kind IN ('movie', 'series')
       AND (substr(title, 1, 2) IN (${TAGS}) OR substr(title, 2, 2) IN (${TAGS}))
     GROUP BY start HAVING COUNT(DISTINCT normalized_title) >= ${MANY_NAMES}`,
    [sourceId],
  );
  const tags = rows.map(
    (row) => leadingTitleTag(readText(row, 'start') ?? '')?.toLowerCase() ?? '',
  );
  return new Set(tags.filter((tag) => AMBIGUOUS_TAGS.has(tag)));
}
