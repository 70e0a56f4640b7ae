/*
 * Stores other names of a title with the index entries that carry its film database number, so
 * that a search by words can find them. The names are first turned into normalised readings, then
 * the matching rows of the given sources are read and compared with them. Only rows that lack a
 * name are written, all in one batch, so a repeated call with the same names changes nothing.
 */
import { placeholders } from '../../../platform/database/placeholders.ts';
import { readText } from '../../../platform/database/row_readers.ts';
import type { SqlRow, SqlStatement } from '../../../platform/host/databases.ts';
import type { MediaKind } from '../../../sources/offer/media_kind.ts';
import type { ReachableSource } from '../../../sources/store/active_sources.ts';
import { titleReadings } from '../../../titles/names/normalize_title.ts';
import { type SearchIndexRepository, TMDB_ID_CLAUSE } from '../search_index_repository.ts';
import { readTextList } from '../search_index_row.ts';

export interface FoundAliases {
  readonly titles: readonly string[];
  readonly sources: readonly ReachableSource[];
  readonly tmdbId: string;
  /** Films and series are numbered apart: without it both are given the titles. */
  readonly kind?: 'movie' | 'series';
}

/** Lets later searches find a title under its other names. Nobody misses them when it fails. */
export async function writeBackTmdbAliases(
  index: SearchIndexRepository,
  { titles, sources, tmdbId, kind }: FoundAliases,
): Promise<void> {
  // One title can have several readings and two titles can share one, so the set keeps each once.
  const aliases = new Set(titles.flatMap(titleReadings));
  const sourceIds = sources.map(({ id }) => id);
  await addAliasesByTmdbId(index, { aliases: [...aliases], sourceIds, tmdbId, kind }).catch(
    () => undefined,
  );
}

export interface AddedAliases {
  /** Normalised titles. */
  readonly aliases: readonly string[];
  readonly sourceIds: readonly string[];
  readonly tmdbId: string;
  readonly kind?: MediaKind;
}

/**
 * Errors of the database reach whoever calls this directly; only writeBackTmdbAliases swallows
 * them.
 */
export async function addAliasesByTmdbId(
  index: SearchIndexRepository,
  { aliases, sourceIds, tmdbId, kind }: AddedAliases,
): Promise<void> {
  // With no aliases, sources or number there is nothing to match or add, so the database isn't
  // even opened.
  if (aliases.length === 0 || sourceIds.length === 0 || tmdbId === '') return;
  const kinds = kind === undefined ? ['movie', 'series'] : [kind];
  const database = await index.open();
  // The values have to stand in the order of the placeholders: sources, number, kinds.
  const rows = await database.query(
    `SELECT id, normalized_aliases, search_text_normalized FROM search_index_entries
     WHERE source_id IN (${placeholders(sourceIds)}) AND ${TMDB_ID_CLAUSE}
       AND media_kind IN (${placeholders(kinds)})`,
    [...sourceIds, tmdbId, ...kinds],
  );
  const updates = rows.flatMap((row) => updateFor(row, aliases));
  if (updates.length > 0) await database.batch(updates);
}

/** None when the row knows all of them. */
function updateFor(row: SqlRow, aliases: readonly string[]): SqlStatement[] {
  const known = readTextList(readText(row, 'normalized_aliases'));
  // If a row knows "heat" and is given "heat" and "fuego", only "fuego" is added, and the search
  // text "heat" becomes "heat fuego".
  const added = aliases.filter((alias) => alias !== '' && !known.includes(alias));
  if (added.length === 0) return [];
  let text = readText(row, 'search_text_normalized') ?? '';
  for (const alias of added) {
    // An alias that already stands somewhere in the text is not repeated there, but it still joins
    // the stored list.
    if (!text.includes(alias)) text = `${text} ${alias}`.trim();
  }
  return [
    {
      sql: `UPDATE search_index_entries
            SET normalized_aliases = ?, search_text_normalized = ? WHERE id = ?`,
      values: [JSON.stringify([...known, ...added]), text, readText(row, 'id') ?? ''],
    },
  ];
}
