/*
 * Reads the programmes of many channels that overlap a span of time in one query, which joins the
 * channels asked for with the stored programmes.
 */
import type { SqlSession } from '../../../platform/database/sql_session.ts';
import type { EpgProgramme } from '../epg_programme.ts';
import type { GuideChannel } from '../matching/guide_channel.ts';
import { askedChannels, programmesByChannel } from './programme_rows.ts';

export interface TimeWindow {
  readonly from: Date;
  readonly to: Date;
}

/** By `guideChannelId`: all that runs at any time of the window, in its order. */
export async function readProgrammesInWindow(
  database: SqlSession,
  channels: readonly GuideChannel[],
  { from, to }: TimeWindow,
): Promise<ReadonlyMap<string, readonly EpgProgramme[]>> {
  const asked = askedChannels(channels, { from_ms: from.getTime(), to_ms: to.getTime() });
  // Both comparisons are strict: for 20:00 to 22:00, a programme from 19:00 to 20:00 stays out,
  // one from 19:00 to 20:01 comes along.
  const rows = await database.query(
    `${asked.sql}
     SELECT programmes.* FROM asked
     JOIN epg_programs AS programmes
       ON programmes.guide_id = asked.guide_id AND programmes.channel_key = asked.channel_key
       AND programmes.end_ms > from_ms AND programmes.start_ms < to_ms
     ORDER BY programmes.start_ms`,
    asked.values,
  );
  return programmesByChannel(rows);
}
