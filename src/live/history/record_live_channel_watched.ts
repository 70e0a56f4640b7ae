import { isHeading } from '../../sources/offer/channel_name.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import type { AddZapHistoryEntry, SaveLastChannel } from './live_history_use_cases.ts';
import type { LastChannelRecord } from './watched_channel.ts';

export interface WatchedChannel {
  readonly channel: LiveChannel;
  /** Where it is played from: the channel's own source, unless the playback names another. */
  readonly sourceId?: string;
  readonly sourceName?: string;
}

/** Never fails: what can't be remembered must not keep a channel from starting. */
export async function recordLiveChannelWatched(
  { channel, sourceId, sourceName }: WatchedChannel,
  saveLastChannel: SaveLastChannel,
  addZapHistoryEntry?: AddZapHistoryEntry,
): Promise<void> {
  // Tapped by mistake: it plays nothing, and live TV would begin with it from then on.
  if (isHeading(channel)) return;
  const record: LastChannelRecord = {
    channelId: channel.id,
    channelName: channel.name,
    groupKey: channel.groupKey ?? channel.groupName,
    sourceId,
    sourceName,
    logoUrl: channel.logoUrl?.toString(),
    channelNumber: channel.channelNumber,
  };
  await saveLastChannel(record).catch(ignore);
  await addZapHistoryEntry?.(record).catch(ignore);
}

function ignore(): void {}
