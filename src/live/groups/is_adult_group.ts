import type { LiveGroup } from '../../sources/offer/live_channel.ts';
import { looksAdult } from '../../titles/channels/adult_names.ts';

/** By its name, or because at least half of its channels are for adults. */
export function isAdultGroup({ name, channelCount, adultChannelCount }: LiveGroup): boolean {
  return looksAdult(name) || (channelCount > 0 && adultChannelCount * 2 >= channelCount);
}
