import type { LiveGroup } from '../../sources/offer/live_channel.ts';
import { looksAdult } from '../../titles/channels/adult_names.ts';

/** By its name, or because at least half of its channels are for adults. */
export function isAdultGroup({ name, channelCount, adultChannelCount }: LiveGroup): boolean {
  return looksAdult(name) || (channelCount > 0 && adultChannelCount * 2 >= channelCount);
}

/** The group as people see it; none where it is hidden as one for adults. */
export function listedGroup(group: LiveGroup, showAdultContent: boolean): LiveGroup | undefined {
  if (showAdultContent) return group;
  if (isAdultGroup(group)) return undefined;
  return { ...group, channelCount: group.channelCount - group.adultChannelCount };
}
