import type { Reader } from '../../platform/providers/providers.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { liveCatalogDbProvider } from '../catalog/live_catalog_db_provider.ts';
import { channelsInOrder } from './channels_in_order.ts';
import { currentLiveChannelProvider } from './current_live_channel.ts';

/** The channel that is watched, as its source offers it now; as it was picked where nobody finds it. */
export async function presentLiveChannel(providers: Reader): Promise<LiveChannel | undefined> {
  const picked = providers.read(currentLiveChannelProvider)?.channel;
  if (!picked) return undefined;
  const catalog = providers.read(liveCatalogDbProvider);
  const [present = picked] = await channelsInOrder(catalog, [picked]).catch(() => []);
  return present;
}
