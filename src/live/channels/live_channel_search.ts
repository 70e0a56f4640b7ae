/*
 * Turns a typed text into matching channels by gathering the visible groups, the sources, the
 * adult setting and a language rank for the groups, then handing all of it to the catalogue
 * search. The four are awaited together and watched, so a change in one of them runs the search
 * again. The ranks sit in a provider of their own, which outlives the searches.
 */
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { asyncProvider, family } from '../../platform/providers/providers.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { viewerLanguageProvider } from '../../titles/language/viewer_language.ts';
import { liveCatalogDbProvider } from '../catalog/live_catalog_db_provider.ts';
import { liveSourceIdsProvider } from '../catalog/live_source_ids.ts';
import { languageDistance } from '../groups/language_distance.ts';
import { liveCatalogIndexProvider } from '../groups/live_catalog_index_provider.ts';
import { searchLiveChannels } from '../groups/search_live_channels.ts';

/** The channels of visible groups that a text finds. */
export const liveChannelSearchProvider = family((text: string) =>
  asyncProvider<readonly LiveChannel[]>(
    async (ref) => {
      // Returns before anything is watched, so a blank text neither loads the index nor reruns
      // when it changes.
      if (text.trim() === '') return [];
      // The index follows the catalogue's revision, so a search does too.
      const [{ groups, groupSources }, languageDistances, sourceIds, { showAdultContent }] =
        await Promise.all([
          ref.watch(liveCatalogIndexProvider.future),
          ref.watch(languageDistancesProvider.future),
          ref.watch(liveSourceIdsProvider.future),
          ref.watch(appSettingsProvider.future),
        ]);
      return searchLiveChannels(ref.watch(liveCatalogDbProvider), text, {
        groups,
        groupSources,
        sourceIds,
        includeAdult: showAdultContent,
        languageDistances,
      });
    },
    { auto: true },
  ),
);

/** Kept, since a panel has hundreds of groups, and each letter that is typed searches. */
const languageDistancesProvider = asyncProvider<ReadonlyMap<string, number>>(async (ref) => {
  const language = ref.watch(viewerLanguageProvider);
  // A new index or viewer language replaces the whole map, keyed like the groups that the search
  // receives.
  const { groups } = await ref.watch(liveCatalogIndexProvider.future);
  return new Map(groups.map(({ key, name }) => [key, languageDistance(name, language)]));
});
