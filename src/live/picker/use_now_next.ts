import { useMemo } from 'react';
import { useLatestValue } from '../../platform/providers/use_latest_value.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import type { EpgNowNext } from '../epg/epg_now_next.ts';
import { epgNowNextForChannelsProvider } from '../epg/epg_now_next_provider.ts';

/** Nobody scrolls further before the list has changed. */
const MAX_CHANNELS = 300;
const NOTHING: ReadonlyMap<string, EpgNowNext> = new Map();

/** What the first channels of a list show, by their ids. While a changed list is read, what is known stays. */
export function useNowNext(
  channels: readonly LiveChannel[],
  maxChannels = MAX_CHANNELS,
): ReadonlyMap<string, EpgNowNext> {
  const asked = useMemo(() => channels.slice(0, maxChannels), [channels, maxChannels]);
  return useLatestValue(epgNowNextForChannelsProvider(asked)) ?? NOTHING;
}
