import { watchUser } from '../../core/session/user_scope.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { asyncProvider, type Reader, type Ref } from '../../platform/providers/providers.ts';
import { isHeading } from '../../sources/offer/channel_name.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { channelsInOrder } from '../catalog/channels_in_order.ts';
import { liveCatalogDbProvider } from '../catalog/live_catalog_db_provider.ts';
import { liveCatalogRevisionProvider } from '../catalog/live_catalog_revision.ts';
import { isHiddenAdult } from '../groups/is_hidden_adult.ts';
import { liveCatalogIndexProvider } from '../groups/live_catalog_index_provider.ts';
import { lastChannelUseCaseProvider } from '../history/live_history_use_cases.ts';
import { storedChannelOf } from '../history/watched_channel.ts';
import { favoriteLiveChannelsProvider } from './favorite_live_channels.ts';
import { liveStartGroupsProvider } from './live_start_groups.ts';

const CHANNELS_TRIED = 8;

/** What to play on entering live TV: the last channel, else a favourite, else one for the viewer to begin with. */
export const liveStartChannelProvider = asyncProvider<LiveChannel | undefined>(
  async (ref) => {
    // These decide what the last channel is and whether it may start, and it may be all that is asked for.
    watchUser(ref);
    ref.watch(liveCatalogRevisionProvider);
    await ref.watch(appSettingsProvider.future);
    return (
      (await lastLiveChannel(ref)) ??
      (await firstToStart(ref, await ref.watch(favoriteLiveChannelsProvider.future))) ??
      (await firstOfGroups(ref))
    );
  },
  { auto: true },
);

/** What may not be shown any more doesn't start by itself, and no heading that another device remembers. */
export async function lastLiveChannel(providers: Reader): Promise<LiveChannel | undefined> {
  const last = await providers.read(lastChannelUseCaseProvider).load();
  if (!last) return undefined;
  const catalog = providers.read(liveCatalogDbProvider);
  return firstToStart(providers, await channelsInOrder(catalog, [storedChannelOf(last)]));
}

async function firstToStart(
  providers: Reader,
  channels: readonly LiveChannel[],
): Promise<LiveChannel | undefined> {
  for (const channel of channels) {
    if (!isHeading(channel) && !(await isHiddenAdult(providers, channel))) return channel;
  }
  return undefined;
}

/** The first one as its source lists them: lists by name don't begin with the main channels. */
async function firstOfGroups(ref: Ref): Promise<LiveChannel | undefined> {
  const { groupSources } = await ref.watch(liveCatalogIndexProvider.future);
  const catalog = ref.watch(liveCatalogDbProvider);
  for (const { key, sourceKey } of await ref.watch(liveStartGroupsProvider.future)) {
    for (const sourceId of groupSources.get(key) ?? []) {
      const channels = await catalog.channelsAsListed(sourceId, sourceKey, CHANNELS_TRIED);
      const channel = await firstToStart(ref, channels);
      if (channel) return channel;
    }
  }
  return undefined;
}
