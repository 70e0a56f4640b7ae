/*
 * Turns rows of stored programmes into objects grouped by guide channel, and builds the opening of
 * a statement that asks for many channels at once. Rows that lack a needed value are left out of
 * the groups without an error.
 */
import { readNumber, readText } from '../../../platform/database/row_readers.ts';
import type { SqlRow, SqlValue } from '../../../platform/host/databases.ts';
import { decodeEntities, HTML_ENTITIES } from '../../../platform/markup/decode_entities.ts';
import type { EpgProgramme } from '../epg_programme.ts';
import { type GuideChannel, guideChannelId } from '../matching/guide_channel.ts';

/** None for a row that is no programme. */
export function programmeFromRow(row: SqlRow): EpgProgramme | undefined {
  const [channelKey, title] = [readText(row, 'channel_key'), shownText(row, 'title')];
  const [startMs, endMs] = [readNumber(row, 'start_ms'), readNumber(row, 'end_ms')];
  // An empty key or title rules a row out, but the times are compared with undefined because 0 is
  // a valid start.
  if (!channelKey || !title || startMs === undefined || endMs === undefined) return undefined;
  return {
    channelKey,
    title,
    description: shownText(row, 'description'),
    genre: shownText(row, 'genre'),
    episode: shownText(row, 'episode'),
    rating: readText(row, 'rating'),
    start: new Date(startMs),
    end: new Date(endMs),
  };
}

/** Many guides hold texts that were written for a web page. */
function shownText(row: SqlRow, column: string): string | undefined {
  const text = readText(row, column);
  // Missing or empty text is returned as it is, without decoding.
  return text && decodeEntities(text, HTML_ENTITIES);
}

/** By `guideChannelId`, in the order of the rows. */
export function programmesByChannel(
  rows: readonly SqlRow[],
): ReadonlyMap<string, readonly EpgProgramme[]> {
  const programmes = new Map<string, EpgProgramme[]>();
  for (const row of rows) {
    const programme = programmeFromRow(row);
    if (!programme) continue;
    const { channelKey } = programme;
    // The guide is part of the key, so channels with the same key in two guides stay apart.
    const id = guideChannelId({ guideId: readText(row, 'guide_id') ?? '', channelKey });
    const known = programmes.get(id);
    if (known) known.push(programme);
    else programmes.set(id, [programme]);
  }
  return programmes;
}

/** The start of a statement: a table `asked` with the channels, and the same times beside each. */
export function askedChannels(
  channels: readonly GuideChannel[],
  times: Readonly<Record<string, number>>,
): { readonly sql: string; readonly values: readonly SqlValue[] } {
  // The names of the times become part of the statement itself and aren't bound, so they must be
  // valid column names.
  const columns = ['guide_id', 'channel_key', ...Object.keys(times)];
  const row = `(${columns.map(() => '?').join(', ')})`;
  // Two channels with two times give two groups of four placeholders and eight values, in the
  // order of the columns. At least one channel is needed, as `VALUES` with nothing behind it is no
  // valid SQL.
  return {
    sql: `WITH asked(${columns.join(', ')}) AS (VALUES ${channels.map(() => row).join(', ')})`,
    values: channels.flatMap(({ guideId, channelKey }) => [
      guideId,
      channelKey,
      ...Object.values(times),
    ]),
  };
}
