/*
 * Sums up the stored matches: the database counts them by guide, and the total is added up from
 * those counts. The number of live channels comes from the caller, as the table only has rows for
 * matched ones.
 */
import { readNumber, readText } from '../../../platform/database/row_readers.ts';
import type { SqlSession } from '../../../platform/database/sql_session.ts';

/** How many live channels have a guide channel with programmes. */
export interface EpgMatchStats {
  /** 0 until the channels were matched since the app started. */
  readonly totalChannels: number;
  readonly matchedChannels: number;
  readonly perGuide: ReadonlyMap<string, number>;
  readonly matchedAt?: Date;
}

export async function readEpgMatchStats(
  database: SqlSession,
  totalChannels: number,
): Promise<EpgMatchStats> {
  const rows = await database.query(
    `SELECT guide_id, COUNT(*) AS matched, MAX(matched_at_ms) AS matched_at_ms
     FROM epg_channel_match GROUP BY guide_id`,
  );
  const perGuide = new Map(
    rows.map((row) => [readText(row, 'guide_id') ?? '', readNumber(row, 'matched') ?? 0]),
  );
  const times = rows.map((row) => readNumber(row, 'matched_at_ms') ?? 0);
  // Guides with 3 and 5 matches give 8. Without rows the time is left out, since the maximum of no
  // times is -Infinity, which makes an invalid date.
  return {
    totalChannels: rows.length > 0 ? totalChannels : 0,
    matchedChannels: [...perGuide.values()].reduce((sum, count) => sum + count, 0),
    perGuide,
    matchedAt: times.length > 0 ? new Date(Math.max(...times)) : undefined,
  };
}
