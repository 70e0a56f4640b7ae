/*
 * Gives the zap history as catalogue channels, and gathers it anew whenever the catalogue revision
 * or the history changes. The stored entries are looked up in the catalogue first, and headings
 * are dropped from what was found.
 */
import { watchUser } from '../../core/session/user_scope.ts';
import { asyncProvider } from '../../platform/providers/providers.ts';
import { isHeading } from '../../sources/offer/channel_name.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { channelsInOrder } from '../catalog/channels_in_order.ts';
import { liveCatalogDbProvider } from '../catalog/live_catalog_db_provider.ts';
import { liveCatalogRevisionProvider } from '../catalog/live_catalog_revision.ts';
import { liveHistoryRepositoryProvider } from '../history/live_history_repository.ts';
import { zapHistoryUseCaseProvider } from '../history/live_history_use_cases.ts';
import { storedChannelOf } from '../history/watched_channel.ts';

/** The channels watched last, the newest first. */
export const recentLiveChannelsProvider = asyncProvider<readonly LiveChannel[]>(
  async (ref) => {
    watchUser(ref);
    // The value isn't used: watching it is what makes the list run again after the catalogue
    // changed.
    ref.watch(liveCatalogRevisionProvider);
    // A started channel is written down a moment after it became the current one.
    const { zapHistoryChanges } = ref.watch(liveHistoryRepositoryProvider);
    // Listening starts before the history is read, so an entry written during the read still leads
    // to a new run. Each run hands over its own subscription to be ended with it.
    ref.onDispose(zapHistoryChanges.listen(() => ref.invalidateSelf()));
    const entries = await ref.watch(zapHistoryUseCaseProvider).recent();
    const catalog = ref.watch(liveCatalogDbProvider);
    const channels = await channelsInOrder(catalog, entries.map(storedChannelOf));
    // Other devices may still remember headings.
    return channels.filter((channel) => !isHeading(channel));
  },
  { auto: true },
);
