import { writePatiently } from '../../../core/storage/source_database/write_patiently.ts';
import { pieces } from '../../../core/storage/source_database/write_rows.ts';
import type { Database } from '../../../platform/database/database.ts';
import { placeholders } from '../../../platform/database/placeholders.ts';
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
/** Also what the row itself has `named`. */
const TOLD = 'rowid AS place, title, group_title, language_codes, language_multi, language_signal';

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
  let total = 0;
  const label = async (rows: readonly SqlRow[]): Promise<void> => {
    const updates = rows.flatMap((row) => labelFor(row, hints));
    if (updates.length === 0) return;
    total += updates.length;
    await writePatiently(database, (transaction) =>
      transaction.executeMany(
        `UPDATE search_index_entries
         SET language_codes = ?, language_multi = ?, language_signal = ? WHERE rowid = ?`,
        updates,
      ),
    );
  };

  for (const places of pieces(index.guesses.take(sourceId))) {
    await label(await guessedRows(database, places));
  }
  const { tagLanguages, groupLanguages, dominantLanguage } = hints;
  const sayMore = tagLanguages.size + groupLanguages.size + usualTags.size > 0;
  if (!sayMore && dominantLanguage === undefined) return total;
  for (const kind of MediaKind.values) {
    for await (const rows of unlabelledRows(database, sourceId, MediaKind.textOf(kind))) {
      await label(rows);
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

/** Rows that were told a language before, which goes where nothing tells it any more. */
function guessedRows(database: Database, places: readonly number[]): Promise<SqlRow[]> {
  return database.query(
    `SELECT ${TOLD}, language_code AS named FROM search_index_entries
     WHERE rowid IN (${placeholders(places)})`,
    places,
  );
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
      `SELECT ${TOLD}, language_codes AS named FROM search_index_entries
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
  const isTold = languages.size > 0 || multi;
  const codes = isTold ? [...languages].toSorted().join(',') : (row['named'] ?? null);
  const label = [codes, multi ? 1 : 0, PlaybackLanguageSignal.textOf(signal)];
  const stored = [row['language_codes'], row['language_multi'], row['language_signal']];
  return label.every((value, place) => value === stored[place]) ? [] : [[...label, placeOf(row)]];
}

function placeOf(row: SqlRow = {}): number {
  return readNumber(row, 'place') ?? 0;
}
