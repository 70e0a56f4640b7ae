/*
 * Converts live channels to rows of the catalog table and back. Writing fills in a group for
 * channels without one and composes the text that the search runs on; reading puts fallbacks in
 * place of missing or unparsable values but throws on values of the wrong type. The two directions
 * are not exact mirrors: the search text and the write time are only written, and a channel
 * without a group comes back with the placeholder as its key.
 */
import { Address } from '../../platform/address/address.ts';
import type { SqlRow, SqlValue } from '../../platform/host/databases.ts';
import { LiveChannel, UNGROUPED } from '../../sources/offer/live_channel.ts';
import { StreamProtocol } from '../../sources/offer/stream_protocol.ts';
import { readableName } from './display_names.ts';
import { indexedSpelling } from './plain_channel_name.ts';

/** The columns of one row of the table `live_channels`. */
export function liveChannelToRow(channel: LiveChannel, sourceId: string, writeTime: string) {
  // The source is the one passed in, whatever the channel itself says. Absent optional values
  // become null, which reading turns back into undefined.
  return {
    id: channel.id,
    source_id: sourceId,
    source_name: channel.sourceName ?? null,
    name: channel.name,
    group_name: channel.groupName.trim() || UNGROUPED,
    group_key: LiveChannel.groupKeyOrName(channel) ?? UNGROUPED,
    search_text: searchTextOf(channel),
    stream_url: channel.streamUrl.toString(),
    logo_url: channel.logoUrl?.toString() ?? null,
    epg_channel_id: channel.epgChannelId ?? null,
    epg_channel_name: channel.epgChannelName ?? null,
    protocol: StreamProtocol.textOf(channel.protocol),
    last_indexed_at: writeTime,
    channel_number: channel.channelNumber ?? null,
    catchup_days: channel.catchupDays ?? null,
    catchup_source: channel.catchupSource ?? null,
    catchup_type: channel.catchupType ?? null,
    is_adult: channel.isAdult ? 1 : 0,
  } satisfies Record<string, SqlValue>;
}

/** The names as their source writes them, and as they are shown or typed where that is in other letters. */
function searchTextOf({ name, groupName }: LiveChannel): string {
  const texts = [name, groupName].map((written) => written.trim());
  // Only spellings that differ from both written texts are added, so plain names are not stored
  // twice.
  const shown = texts.map(readableName).filter((text) => !texts.includes(text));
  // The name has to stay in front: the search takes as many characters from the start of this text
  // as the name is long and ranks by them.
  const text = [...texts, ...shown].join(' ').toLowerCase().trim();
  const plain = indexedSpelling(text);
  // The plain spelling is appended, not swapped in, so a channel is found by either. "News 24 HD"
  // in "Info" needs no second spelling and gives just "news 24 hd info".
  return plain === text ? text : `${text} ${plain}`;
}

/** Fails on a value of another type than its column's. */
export function liveChannelFromRow(row: SqlRow): LiveChannel {
  const logo = textIn(row, 'logo_url');
  // A stream address that does not parse becomes the empty address, so one damaged row does not
  // keep the others from being listed. An empty logo text counts as no logo.
  return {
    id: textIn(row, 'id') ?? '',
    name: textIn(row, 'name') ?? '',
    groupName: textIn(row, 'group_name') ?? UNGROUPED,
    streamUrl: Address.parse(textIn(row, 'stream_url') ?? '') ?? Address.empty,
    sourceId: textIn(row, 'source_id'),
    sourceName: textIn(row, 'source_name'),
    logoUrl: logo ? Address.parse(logo) : undefined,
    groupKey: textIn(row, 'group_key'),
    epgChannelId: textIn(row, 'epg_channel_id'),
    epgChannelName: textIn(row, 'epg_channel_name'),
    protocol: StreamProtocol.fromText(row['protocol'], 'unknown'),
    channelNumber: integerIn(row, 'channel_number'),
    catchupDays: integerIn(row, 'catchup_days'),
    catchupType: textIn(row, 'catchup_type'),
    catchupSource: textIn(row, 'catchup_source'),
    isAdult: (integerIn(row, 'is_adult') ?? 0) !== 0,
  };
}

function textIn(row: SqlRow, column: string): string | undefined {
  // Null and a column absent from the row both end up as undefined; an empty text is kept as it
  // is.
  const value = row[column] ?? undefined;
  if (value === undefined || typeof value === 'string') return value;
  throw new TypeError(`The column ${column} of a live channel holds no text.`);
}

function integerIn(row: SqlRow, column: string): number | undefined {
  const value = row[column] ?? undefined;
  if (value === undefined) return undefined;
  // Drops a fraction towards zero, so 7.9 days read as 7.
  if (typeof value === 'number') return Math.trunc(value);
  throw new TypeError(`The column ${column} of a live channel holds no number.`);
}
