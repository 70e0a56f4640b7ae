/*
 * Maps one playlist entry to a live channel and fills the gaps: a missing group becomes
 * `UNGROUPED`, and catch-up without a length gets the usual days. It keeps no state, so entries
 * can be converted in any order.
 */
import { looksAdult } from '../../../titles/channels/adult_names.ts';
import type { SourceRequestOptions } from '../../adapters/source_request_options.ts';
import { channelNameOf } from '../../offer/channel_name.ts';
import { type LiveChannel, UNGROUPED } from '../../offer/live_channel.ts';
import { streamProtocolOfUrl } from '../../offer/stream_protocol.ts';
import type { M3uEntry } from '../client/m3u_entry.ts';

/** What a channel offers that has catch-up and doesn't say for how long. */
const USUAL_CATCHUP_DAYS = 7;

export function m3uEntryToLiveChannel(
  entry: M3uEntry,
  { sourceId, sourceName }: Pick<SourceRequestOptions, 'sourceId' | 'sourceName'>,
): LiveChannel {
  const { title, url, group, catchupType } = entry;
  const hasCatchup = catchupType !== undefined;
  // Days given by the entry win, even without a type. A type alone means 7 days; with neither the
  // value stays undefined, which `m3uCatchupUrl` takes as no catch-up.
  const catchupDays = entry.catchupDays ?? (hasCatchup ? USUAL_CATCHUP_DAYS : undefined);
  return {
    id: `${sourceId === undefined ? '' : `${sourceId}:`}m3u_${(entry.writtenUrl ?? url).toString()}`,
    name: channelNameOf({ name: title, epgChannelId: entry.tvgId, catchupDays }),
    groupName: group ?? UNGROUPED,
    groupKey: entry.groupKey,
    streamUrl: url,
    sourceId,
    sourceName,
    logoUrl: entry.logo,
    epgChannelId: entry.tvgId,
    epgChannelName: entry.tvgName,
    protocol: streamProtocolOfUrl(url),
    channelNumber: entry.channelNumber,
    catchupDays,
    catchupType,
    catchupSource: entry.catchupSource,
    isAdult: looksAdult(group) || looksAdult(title),
  };
}
