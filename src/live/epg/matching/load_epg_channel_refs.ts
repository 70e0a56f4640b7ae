/*
 * Reads live channels in pages by rowid and hands each page on before it asks for the next, so a
 * consumer needn't hold them all.
 */
import { placeholders } from '../../../platform/database/placeholders.ts';
import { readNumber, readText } from '../../../platform/database/row_readers.ts';
import type { SqlSession } from '../../../platform/database/sql_session.ts';
import type { EpgChannelRef } from '../epg_channel_ref.ts';

const PAGE_SIZE = 2000;

/** All live channels of these sources, a page at a time: there may be hundreds of thousands. */
export async function* loadEpgChannelRefs(
  liveCatalog: SqlSession,
  sourceIds: readonly string[],
): AsyncGenerator<EpgChannelRef[], void> {
  if (sourceIds.length === 0) return;
  let lastRowId = 0;
  for (let isMore = true; isMore;) {
    // The plus before the column keeps SQLite from using an index on it, so rows are walked in
    // rowid order.
    const rows = await liveCatalog.query(
      `SELECT rowid AS row_id, id, source_id, name, group_name, epg_channel_id, epg_channel_name
       FROM live_channels WHERE rowid > ? AND +source_id IN (${placeholders(sourceIds)})
       ORDER BY rowid LIMIT ${PAGE_SIZE}`,
      [lastRowId, ...sourceIds],
    );
    yield rows.map((row) => ({
      channelId: readText(row, 'id') ?? '',
      name: readText(row, 'name') ?? '',
      sourceId: readText(row, 'source_id'),
      groupName: readText(row, 'group_name'),
      epgChannelId: readText(row, 'epg_channel_id'),
      epgChannelName: readText(row, 'epg_channel_name'),
    }));
    // The next page starts behind the last row seen. A short page ends the loop: 4000 channels
    // give two full pages and an empty one.
    const last = rows.at(-1);
    lastRowId = (last && readNumber(last, 'row_id')) ?? lastRowId;
    isMore = rows.length === PAGE_SIZE;
  }
}
