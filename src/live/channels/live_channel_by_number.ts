import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { isHeading } from '../../sources/offer/channel_name.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { liveCatalogDbProvider } from '../catalog/live_catalog_db_provider.ts';
import { liveSourceIdsProvider } from '../catalog/live_source_ids.ts';
import { isHiddenAdult } from '../groups/is_hidden_adult.ts';
import { groupOfChannel } from '../groups/live_catalog_index.ts';
import { liveCatalogIndexProvider } from '../groups/live_catalog_index_provider.ts';
import { isLiveFavorite } from './toggle_live_channel_favorite.ts';

/** The channel that people mean by a number: one of the source that they watch, if it has one to show. */
export async function liveChannelByNumber(
  providers: Reader,
  number: number,
  watched: LiveChannel,
): Promise<LiveChannel | undefined> {
  const sourceIds = await providers.read(liveSourceIdsProvider.future);
  const { showAdultContent } = await providers.read(appSettingsProvider.future);
  const catalog = providers.read(liveCatalogDbProvider);
  const isOther = (sourceId: string): number => (sourceId === watched.sourceId ? 0 : 1);
  for (const sourceId of sourceIds.toSorted((a, b) => isOther(a) - isOther(b))) {
    for (const channel of await catalog.channelsByNumber(number, [sourceId], showAdultContent)) {
      if (!isHeading(channel) && (await isShown(providers, channel))) return channel;
    }
  }
  return undefined;
}

/** A favourite is shown though its group is hidden, unless that is one for adults. */
async function isShown(providers: Reader, channel: LiveChannel): Promise<boolean> {
  const index = await providers.read(liveCatalogIndexProvider.future);
  if (groupOfChannel(index, channel)) return true;
  return (
    (await isLiveFavorite(providers, channel.id)) && !(await isHiddenAdult(providers, channel))
  );
}
