import type { Database } from '../../../platform/database/database.ts';
import { readText } from '../../../platform/database/row_readers.ts';
import { leadingTitleTag } from '../../../titles/language/language_tags.ts';
import { PARTS } from '../../../titles/words/name_words.ts';
import { AMBIGUOUS_TAGS } from '../../../titles/words/tags.ts';

/** No word begins as many names, but for those of chapters in all languages. */
const MANY_NAMES = 5;
const TAGS = listOf([...AMBIGUOUS_TAGS].map((tag) => tag.toUpperCase()));
const CHAPTERS = listOf([...PARTS]);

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
       AND substr(normalized_title, 1, instr(normalized_title || ' ', ' ') - 1) NOT IN (${CHAPTERS})
     GROUP BY start HAVING COUNT(DISTINCT normalized_title) >= ${MANY_NAMES}`,
    [sourceId],
  );
  const tags = rows.map(
    (row) => leadingTitleTag(readText(row, 'start') ?? '')?.toLowerCase() ?? '',
  );
  return new Set(tags.filter((tag) => AMBIGUOUS_TAGS.has(tag)));
}

function listOf(words: readonly string[]): string {
  return words.map((word) => `'${word}'`).join();
}
