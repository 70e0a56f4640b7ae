import { reportHandledError } from '../../core/reporting/report_handled_error.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { epgBindingRepositoryProvider } from '../../watch_state/epg_binding_repository.ts';
import { favoritesRepositoryProvider } from '../../watch_state/favorites_repository.ts';
import { liveCatalogDbProvider } from '../catalog/live_catalog_db_provider.ts';

/**
 * Keeps the names of a source's channels that are favourites or whose guide was chosen by hand. To be called before the
 * source is read anew: they may have other ids afterwards, and neither earlier versions nor other devices kept a name.
 */
export async function nameKeptChannels(providers: Reader, sourceId: string): Promise<void> {
  const bindings = providers.read(epgBindingRepositoryProvider);
  const favorites = providers.read(favoritesRepositoryProvider);
  try {
    const ids = [
      ...(await bindings.boundChannelIds(sourceId)),
      ...(await favorites.channelIds(sourceId)),
    ];
    const channels = await providers.read(liveCatalogDbProvider).channelsByIds(ids);
    await bindings.nameChannels(channels);
    await favorites.nameChannels(channels);
  } catch (error) {
    reportHandledError(error, { message: 'Failed to name the channels that people keep' });
  }
}
