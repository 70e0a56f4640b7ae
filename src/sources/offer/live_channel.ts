import type { Address } from '../../platform/address/address.ts';
import type { StreamProtocol } from './stream_protocol.ts';

/** The key and the name of the group of channels that have none. */
export const UNGROUPED = 'Ungrouped';

/** A live channel. Two channels are the same one when their ids are equal. */
export interface LiveChannel {
  /** Unique over all sources. */
  readonly id: string;
  /** As the provider writes it, without decoration; `cleanChannelName` gives the name to show. */
  readonly name: string;
  readonly groupName: string;
  readonly streamUrl: Address;
  readonly sourceId?: string;
  readonly sourceName?: string;
  readonly logoUrl?: Address;
  /** The provider's own key of the group, where it has one. */
  readonly groupKey?: string;
  readonly epgChannelId?: string;
  readonly epgChannelName?: string;
  readonly protocol: StreamProtocol;
  readonly channelNumber?: number;
  readonly catchupDays?: number;
  readonly catchupType?: string;
  /** What past programmes are asked by: a playlist's template, or the time zone of a panel. */
  readonly catchupSource?: string;
  readonly isAdult: boolean;
}

export interface LiveGroup {
  readonly key: string;
  readonly name: string;
  readonly channelCount: number;
  readonly adultChannelCount: number;
}

export const LiveChannel = {
  /** The channel as one of another source; the source's name stays unless a new one is given. */
  withSource(channel: LiveChannel, sourceId: string, sourceName?: string): LiveChannel {
    return { ...channel, sourceId, sourceName: sourceName ?? channel.sourceName };
  },

  /** What the channel's group is known by in the catalogue, if it has a group. */
  groupKeyOrName(channel: LiveChannel): string | undefined {
    return (channel.groupKey ?? channel.groupName).trim() || undefined;
  },
};
