import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { findMovedChannels, type StoredChannel } from './find_moved_channels.ts';
import type { LiveCatalogDb } from './live_catalog_db.ts';

/** What these channels are now, each once and in their order, without those that left the catalogue. */
export async function channelsInOrder(
  catalog: LiveCatalogDb,
  stored: readonly StoredChannel[],
): Promise<LiveChannel[]> {
  const found = await presentChannels(catalog, stored);
  const channels = stored.flatMap(({ id }) => found.get(id) ?? []);
  return [...new Map(channels.map((channel) => [channel.id, channel])).values()];
}

/** The same by their stored ids: a playlist that moved gives its channels others. */
export async function presentChannels(
  catalog: LiveCatalogDb,
  stored: readonly StoredChannel[],
): Promise<ReadonlyMap<string, LiveChannel>> {
  const channels = await catalog.channelsByIds(stored.map(({ id }) => id));
  const present = new Map(channels.map((channel) => [channel.id, channel]));
  const gone = stored.filter(({ id }) => !present.has(id));
  return new Map([...present, ...(await findMovedChannels(catalog, gone))]);
}
