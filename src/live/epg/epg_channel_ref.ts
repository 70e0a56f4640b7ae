import type { LiveChannel } from '../../sources/offer/live_channel.ts';

/** A live channel as far as guides know it. */
export interface EpgChannelRef {
  readonly channelId: string;
  readonly name: string;
  readonly sourceId?: string;
  /** May tell the country. */
  readonly groupName?: string;
  /** What the source says of the channel's place in a guide. */
  readonly epgChannelId?: string;
  readonly epgChannelName?: string;
}

export function toEpgChannelRefs(channels: readonly LiveChannel[]): EpgChannelRef[] {
  return channels.map(({ id, name, sourceId, groupName, epgChannelId, epgChannelName }) => ({
    channelId: id,
    name,
    sourceId,
    groupName,
    epgChannelId,
    epgChannelName,
  }));
}
