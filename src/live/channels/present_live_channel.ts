import { asyncProvider } from '../../platform/providers/providers.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { channelsInOrder } from '../catalog/channels_in_order.ts';
import { liveCatalogDbProvider } from '../catalog/live_catalog_db_provider.ts';
import { liveCatalogRevisionProvider } from '../catalog/live_catalog_revision.ts';
import { currentLiveChannelProvider } from './current_live_channel.ts';

/** The channel that is watched, as its source offers it now; as it was picked where nobody finds it. */
export const presentLiveChannelProvider = asyncProvider<LiveChannel | undefined>(async (ref) => {
  const picked = ref.watch(currentLiveChannelProvider)?.channel;
  ref.watch(liveCatalogRevisionProvider);
  if (!picked) return undefined;
  const catalog = ref.watch(liveCatalogDbProvider);
  const [present = picked] = await channelsInOrder(catalog, [picked]).catch(() => []);
  return present;
});
