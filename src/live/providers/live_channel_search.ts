/*
 * Finds live channels by a text, within the groups and sources that are visible. It first gathers
 * the index, the ids of the live sources and the setting for adult content, then passes them to
 * the catalogue search as its limits. Each text has a provider of its own, which runs again when
 * one of these changes.
 */
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { asyncProvider, family } from '../../platform/providers/providers.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { liveCatalogDbProvider } from '../catalog/live_catalog_db_provider.ts';
import { searchLiveChannels } from '../catalog/search_live_channels.ts';
import { liveCatalogIndexProvider } from '../groups/live_catalog_index_provider.ts';
import { liveSourceIdsProvider } from './live_source_ids.ts';

/** The channels of visible groups that a text finds. */
export const liveChannelSearchProvider = family((text: string) =>
  asyncProvider<readonly LiveChannel[]>(
    async (ref) => {
      // Comes before the first watch, so a text of nothing but spaces depends on no other
      // provider. Any other text goes on untrimmed.
      if (text.trim() === '') return [];
      // The index follows the catalogue's revision, so a search does too.
      const [{ groups, groupSources }, sourceIds, { showAdultContent }] = await Promise.all([
        ref.watch(liveCatalogIndexProvider.future),
        ref.watch(liveSourceIdsProvider.future),
        ref.watch(appSettingsProvider.future),
      ]);
      const visible = { groups, groupSources, sourceIds, includeAdult: showAdultContent };
      return searchLiveChannels(ref.watch(liveCatalogDbProvider), text, visible);
    },
    { auto: true },
  ),
);
