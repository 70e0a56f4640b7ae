/*
 * Turns one raw item of a panel into a channel, using what the panel said for all of them. The
 * catch-up days are worked out first, since they also help to decide how the name is cleaned. The
 * cleaned name is for display, while the name as the panel gave it is kept for the guide and for
 * the check for adult content.
 */
import { Address } from '../../../platform/address/address.ts';
import type { JsonObject } from '../../../platform/json/json_object.ts';
import { looksAdult } from '../../../titles/channels/adult_names.ts';
import type { SourceRequestOptions } from '../../adapters/source_request_options.ts';
import { channelNameOf } from '../../offer/channel_name.ts';
import { type LiveChannel, UNGROUPED } from '../../offer/live_channel.ts';
import { jsonLooseInt, jsonName, jsonTrimmedString } from '../client/json_fields.ts';
import { type CategoryNames, categoryNameOf } from './category_names.ts';
import { streamAddress, type XtreamAccount } from './stream_addresses.ts';

/** What a panel says for all of its channels. */
export interface LivePanel {
  readonly categories: CategoryNames;
  /** None as long as the panel hasn't answered. */
  readonly timeZone?: string;
}

/** The channel that an item of "get_live_streams" stands for; none without an id and a name. */
export function liveChannelOf(
  item: JsonObject,
  account: XtreamAccount,
  { sourceId, sourceName }: Pick<SourceRequestOptions, 'sourceId' | 'sourceName'>,
  { categories, timeZone }: LivePanel,
): LiveChannel | undefined {
  const streamId = jsonLooseInt(item, 'stream_id');
  const rawName = jsonName(item, 'name');
  if (streamId === undefined || rawName === undefined) return undefined;
  // The item's own group name goes before the one looked up by its category id.
  const groupName =
    jsonName(item, 'category_name') ?? categoryNameOf(item, categories) ?? UNGROUPED;
  const logo = jsonTrimmedString(item, 'stream_icon');
  // Panels may send 0 or nothing; below, only numbers from 1 up are kept.
  const number = jsonLooseInt(item, 'num') ?? 0;
  const epgChannelId = jsonTrimmedString(item, 'epg_channel_id');
  const catchupDays = catchupDaysOf(item);
  // With source "s1" and stream 42 the id is "s1:xtream_live_42". `groupKey` takes the category
  // id, or else the category name with its entities undecoded: changing either would lose what
  // people stored under that key, such as hidden groups.
  return {
    id: `${sourceId === undefined ? '' : `${sourceId}:`}xtream_live_${streamId}`,
    name: channelNameOf({ name: rawName, epgChannelId, catchupDays }),
    groupName,
    streamUrl: streamAddress(account, 'live', streamId, 'ts'),
    sourceId,
    sourceName,
    logoUrl: logo === undefined ? undefined : Address.parse(logo),
    groupKey: jsonTrimmedString(item, 'category_id') ?? jsonTrimmedString(item, 'category_name'),
    epgChannelId,
    epgChannelName: rawName,
    protocol: 'mpegTs',
    channelNumber: number >= 1 ? number : undefined,
    catchupDays,
    catchupSource: catchupDays === undefined ? undefined : timeZone,
    isAdult:
      (jsonLooseInt(item, 'is_adult') ?? 0) > 0 || looksAdult(groupName) || looksAdult(rawName),
  };
}

function catchupDaysOf(item: JsonObject): number | undefined {
  if ((jsonLooseInt(item, 'tv_archive') ?? 0) < 1) return undefined;
  // An archive without a duration, or with 0, counts as one day, and 7 stays 7. Without an archive
  // the duration isn't even looked at.
  return Math.max(jsonLooseInt(item, 'tv_archive_duration') ?? 1, 1);
}
