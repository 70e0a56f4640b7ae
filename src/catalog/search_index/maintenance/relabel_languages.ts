import { writePatiently } from '../../../core/storage/source_database/write_patiently.ts';
import type { Database } from '../../../platform/database/database.ts';
import { readNumber, readText } from '../../../platform/database/row_readers.ts';
import type { SqlRow, SqlValue } from '../../../platform/host/databases.ts';
import { MediaKind } from '../../../sources/offer/media_kind.ts';
import { detectContentLanguage } from '../../../titles/language/content_language.ts';
import { LanguageHints } from '../../../titles/language/language_hints.ts';
import { PlaybackLanguageSignal } from '../../../titles/language/language_verdict.ts';
import type { SearchIndexRepository } from '../search_index_repository.ts';
import { findUsualTags } from './usual_tags.ts';

const PAGE_SIZE = 500;
const NEUTRAL = PlaybackLanguageSignal.textOf('neutral');

/** Only now is it known how the source names languages. Rows stay without one when this fails. */
export async function languageSecondPass(
  index: SearchIndexRepository,
  sourceId: string,
): Promise<void> {
  try {
    const count = await relabelLanguages(index, sourceId);
    if (count > 0) console.log(`[Orvy] language second pass: ${count} rows for ${sourceId}`);
  } catch (error) {
    console.log(`[Orvy] language second pass failed for ${sourceId}: ${String(error)}`);
  }
}

/** Gives a language to rows that name none, from what the source's groups and other titles say; answers to how many. */
export async function relabelLanguages(
  index: SearchIndexRepository,
  sourceId: string,
): Promise<number> {
  const database = await index.open();
  const ofGroups = LanguageHints.fromGroupTitles(await groupTitlesOf(database, sourceId));
  const usualTags = await findUsualTags(database, sourceId);
  const hints = { ...ofGroups, tagsSeen: new Set([...ofGroups.tagsSeen, ...usualTags]) };
  const { tagLanguages, groupLanguages, dominantLanguage } = hints;
  const sayMore = tagLanguages.size + groupLanguages.size + usualTags.size > 0;
  if (!sayMore && dominantLanguage === undefined) return 0;
  let total = 0;
  for (const kind of MediaKind.values) {
    for await (const rows of unlabelledRows(database, sourceId, MediaKind.textOf(kind))) {
      const updates = rows.flatMap((row) => labelFor(row, hints));
      if (updates.length === 0) continue;
      total += updates.length;
      await writePatiently(database, (transaction) =>
        // Their words stay the same.
        index.fullText.suspend(transaction, async () => {
          await transaction.executeMany(
            `UPDATE search_index_entries
             SET language_codes = ?, language_multi = ?, language_signal = ? WHERE rowid = ?`,
            updates,
          );
        }),
      );
    }
  }
  return total;
}

/** Without those that are called like a series: "Narcos: Mexico" tells nothing of the others. */
async function groupTitlesOf(database: Database, sourceId: string): Promise<string[]> {
  const rows = await database.query(
    `SELECT DISTINCT group_title FROM search_index_entries
     WHERE source_id = ? AND group_title IS NOT NULL AND group_title <> ''
       AND group_title NOT IN (
         SELECT title FROM search_index_entries WHERE source_id = ? AND media_kind = 'series')`,
    [sourceId, sourceId],
  );
  return rows.map((row) => readText(row, 'group_title') ?? '');
}

/** Goes on behind the last row of a page, since counting off rows anew takes hours in a huge source. */
async function* unlabelledRows(
  database: Database,
  sourceId: string,
  kind: string,
): AsyncGenerator<readonly SqlRow[]> {
  let last = -1;
  for (;;) {
    const rows = await database.query(
      `SELECT rowid AS place, title, group_title, language_codes
       FROM search_index_entries
       WHERE source_id = ? AND media_kind = ? AND rowid > ?
         AND language_signal = '${NEUTRAL}' AND language_multi = 0
       ORDER BY rowid LIMIT ${PAGE_SIZE}`,
      [sourceId, kind, last],
    );
    yield rows;
    if (rows.length < PAGE_SIZE) return;
    last = placeOf(rows.at(-1));
  }
}

/** The values of its update; none when the row tells nothing new. */
function labelFor(row: SqlRow, hints: LanguageHints): SqlValue[][] {
  const { languages, multi, signal } = detectContentLanguage(
    readText(row, 'group_title'),
    readText(row, 'title') ?? '',
    hints,
  );
  if (languages.size === 0 && !multi) return [];
  const codes = [...languages].toSorted().join(',');
  if (signal === 'neutral' && codes === readText(row, 'language_codes')) return [];
  return [[codes, multi ? 1 : 0, PlaybackLanguageSignal.textOf(signal), placeOf(row)]];
}

function placeOf(row: SqlRow = {}): number {
  return readNumber(row, 'place') ?? 0;
}
