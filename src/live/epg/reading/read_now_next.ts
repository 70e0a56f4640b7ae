import type { SqlSession } from '../../../platform/database/sql_session.ts';
import type { EpgNowNext } from '../epg_now_next.ts';
import type { GuideChannel } from '../matching/guide_channel.ts';
import { askedChannels, programmesByChannel } from './programme_rows.ts';

/** Programmes end in about the order in which they start, so the first few are enough. */
const UPCOMING = `SELECT rowid AS id, start_ms, end_ms FROM epg_programs
  WHERE guide_id = asked.guide_id AND channel_key = asked.channel_key AND end_ms > asked.now_ms
  ORDER BY end_ms LIMIT 6`;

/** Of several programmes on air the one that began last counts, and next is what begins after it. */
const NOW_AND_NEXT = `
  on_air AS MATERIALIZED (
    SELECT *, (
      SELECT id FROM (${UPCOMING}) WHERE start_ms <= now_ms ORDER BY start_ms DESC LIMIT 1
    ) AS current_id
    FROM asked
  )
  SELECT programmes.* FROM on_air AS asked
  JOIN epg_programs AS programmes ON programmes.rowid IN (current_id, (
    SELECT id FROM (${UPCOMING})
    WHERE start_ms >= coalesce(
      (SELECT end_ms FROM epg_programs WHERE rowid = current_id),
      now_ms + 1
    )
    ORDER BY start_ms LIMIT 1
  ))`;

/** By `guideChannelId`. Only what is shown leaves the database: lists have thousands of channels. */
export async function readNowNext(
  database: SqlSession,
  channels: readonly GuideChannel[],
  now: Date,
): Promise<ReadonlyMap<string, EpgNowNext>> {
  const asked = askedChannels(channels, { now_ms: now.getTime() });
  const rows = await database.query(`${asked.sql}, ${NOW_AND_NEXT}`, asked.values);
  return new Map(
    [...programmesByChannel(rows)].map(([id, programmes]) => [
      id,
      {
        current: programmes.find(({ start }) => start <= now),
        next: programmes.find(({ start }) => start > now),
      },
    ]),
  );
}
