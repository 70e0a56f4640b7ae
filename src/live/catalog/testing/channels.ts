/*
 * Builds channels and groups with defaults for tests, and stores channels in a catalog as those of
 * one source.
 */
import { Address } from '../../../platform/address/address.ts';
import type { LiveChannel } from '../../../sources/offer/live_channel.ts';
import type { LiveIndexGroup } from '../../groups/live_catalog_index.ts';
import type { LiveCatalogDb } from '../live_catalog_db.ts';

/**
 * The given values are spread last and win, even over the id. Without one, equal names in a source
 * get equal ids.
 */
export function channelOf(name: string, values: Partial<LiveChannel> = {}): LiveChannel {
  const sourceId = values.sourceId ?? 's1';
  return {
    id: `${sourceId}:${name}`,
    name,
    groupName: 'All',
    sourceId,
    streamUrl: Address.parse('http://panel.example/1.ts')!,
    protocol: 'mpegTs',
    isAdult: false,
    ...values,
  };
}

export function groupOf(name: string, values: Partial<LiveIndexGroup> = {}): LiveIndexGroup {
  return { key: name, sourceKey: name, name, channelCount: 1, adultChannelCount: 0, ...values };
}

export function channelsOf(count: number, word: string, sourceId = 's1'): LiveChannel[] {
  return Array.from({ length: count }, (_, index) => channelOf(`${word} ${index}`, { sourceId }));
}

/**
 * This source id doesn't change the channels' own, so pass the one they were built with.
 */
export function replaceBy(
  catalog: LiveCatalogDb,
  channels: readonly LiveChannel[],
  sourceId = 's1',
): Promise<void> {
  return catalog.replaceSourceChannels((write) => write(channels), sourceId);
}
