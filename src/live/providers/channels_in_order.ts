import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import type { LiveCatalogDb } from '../catalog/live_catalog_db.ts';

/** The channels of these ids in their order, without those that left the catalogue. */
export async function channelsInOrder(
  catalog: LiveCatalogDb,
  ids: readonly string[],
): Promise<LiveChannel[]> {
  const channels = await catalog.channelsByIds(ids);
  const byId = new Map(channels.map((channel) => [channel.id, channel]));
  return ids.map((id) => byId.get(id)).filter((channel) => channel !== undefined);
}
