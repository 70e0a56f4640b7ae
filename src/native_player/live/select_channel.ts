import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { liveCatalogDbProvider } from '../../live/catalog/live_catalog_db_provider.ts';
import { presentLiveChannelProvider } from '../../live/channels/present_live_channel.ts';
import { MY_CHANNELS_GROUP, RECENT_CHANNELS_GROUP } from '../../live/groups/own_groups.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { liveChannelRequest } from '../../player/channels/live_channel_request.ts';
import { activeSourceMapProvider } from '../../sources/progress/active_source_map.ts';
import { channelsOfGroup } from './channel_lists.ts';

const OWN_GROUPS: readonly (string | undefined)[] = [MY_CHANNELS_GROUP, RECENT_CHANNELS_GROUP];

/** None when it plays already. From here on, channel up and down stay in the group it was chosen from. */
export async function selectLiveChannelForNative(
  providers: Reader,
  channelId: string,
  groupId?: string,
): Promise<PlaybackRequest | undefined> {
  const current = await providers.read(presentLiveChannelProvider.future);
  const isPlaying = providers.read(activeSourceMapProvider).has('playerMain');
  if (!current || (isPlaying && current.id === channelId)) return undefined;
  const [channel] = await providers.read(liveCatalogDbProvider).channelsByIds([channelId]);
  if (!channel) return undefined;
  return liveChannelRequest(providers, channel, await zappingIds(providers, groupId));
}

/** None at all keeps the present list, if the channel is in it. */
async function zappingIds(
  providers: Reader,
  groupId: string | undefined,
): Promise<readonly string[] | undefined> {
  if (groupId === undefined) return undefined;
  if (!OWN_GROUPS.includes(groupId)) return [];
  return (await channelsOfGroup(providers, groupId)).map(({ id }) => id);
}
