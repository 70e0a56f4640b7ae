import { reportHandledError } from '../../core/reporting/report_handled_error.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { epgBindingRepositoryProvider } from '../../watch_state/epg_binding_repository.ts';
import { favoritesRepositoryProvider } from '../../watch_state/favorites_repository.ts';
import { presentChannels } from '../catalog/channels_in_order.ts';
import type { StoredChannel } from '../catalog/find_moved_channels.ts';
import type { LiveCatalogDb } from '../catalog/live_catalog_db.ts';
import { liveCatalogDbProvider } from '../catalog/live_catalog_db_provider.ts';
import { storedChannelOf as storedBindingOf } from '../epg/matching/present_bindings.ts';
import { storedChannelOf } from './favorite_live_channels.ts';

/**
 * Keeps the names of a source's channels that are favourites or whose guide was chosen by hand. To be called before the
 * source is read anew: they may have other ids afterwards, and neither earlier versions nor other devices kept a name.
 */
export async function nameKeptChannels(providers: Reader, sourceId: string): Promise<void> {
  const catalog = providers.read(liveCatalogDbProvider);
  const bindings = providers.read(epgBindingRepositoryProvider);
  const favorites = providers.read(favoritesRepositoryProvider);
  try {
    const bound = (await bindings.boundChannels(sourceId)).map(storedBindingOf);
    await bindings.nameChannels(await findNames(catalog, sourceId, bound));
    const starred = (await favorites.channels(sourceId)).map(storedChannelOf);
    await favorites.nameChannels(await findNames(catalog, sourceId, starred));
  } catch (error) {
    reportHandledError(error, { message: 'Failed to name the channels that people keep' });
  }
}

/**
 * What channels are called now, by their stored ids. Those are left out whose old name another channel has: where a list
 * was numbered anew, people mean that one.
 */
async function findNames(
  catalog: LiveCatalogDb,
  sourceId: string,
  kept: readonly StoredChannel[],
): Promise<Pick<LiveChannel, 'id' | 'name' | 'groupName'>[]> {
  const present = await presentChannels(catalog, kept);
  const renamed = kept.filter(({ id, name }) => name !== present.get(id)?.name);
  const names = renamed.flatMap(({ name }) => name ?? []);
  // One that is kept itself isn't meant by others: people may have put their channels right.
  const left = (await catalog.channelsNamed(sourceId, names)).filter(
    (channel) => !kept.some(({ id, name }) => id === channel.id && name === channel.name),
  );
  const moved = renamed.filter(({ name }) => left.some((channel) => channel.name === name));
  return [...present]
    .filter(([id]) => !moved.some((channel) => channel.id === id))
    .map(([id, { name, groupName }]) => ({ id, name, groupName }));
}
