import type { CurrentLiveChannel } from '../../channels/current_live_channel.ts';
import { groupOfChannel, type LiveCatalogIndex } from '../../groups/live_catalog_index.ts';
import { MY_CHANNELS_GROUP, RECENT_CHANNELS_GROUP } from '../../groups/own_groups.ts';

interface Lists {
  readonly index: LiveCatalogIndex | undefined;
  /** Where live TV begins for somebody who has watched none yet. */
  readonly startKey: string | undefined;
  readonly hasFavorites: boolean;
  readonly hasRecents: boolean;
}

/** Where the list opens when nobody has chosen: at the channel that plays, if it can. */
export function initialPickerGroup(
  current: CurrentLiveChannel | undefined,
  { index, startKey, hasFavorites, hasRecents }: Lists,
): string | undefined {
  const own = hasFavorites ? MY_CHANNELS_GROUP : hasRecents ? RECENT_CHANNELS_GROUP : undefined;
  if (current?.channelIds?.length && own) return own;
  const group = current && index && groupOfChannel(index, current.channel);
  return group?.key ?? own ?? startKey;
}
