/*
 * Reads the channels of one group by finding it in the index, taking the sources that show it and
 * asking the catalogue for them. A good result stays for a while after its last listener has gone,
 * so that coming back is quick.
 */
import { cacheProviderFor } from '../../core/environment/cache_provider_for.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { asyncProvider, family, type Ref } from '../../platform/providers/providers.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { liveCatalogDbProvider } from '../catalog/live_catalog_db_provider.ts';
import { liveCatalogIndexProvider } from '../groups/live_catalog_index_provider.ts';

const MAX_CHANNELS = 2000;
const KEPT_MS = 120_000;

/** The channels of one group, from the sources that show it. */
export const liveGroupChannelsProvider = family((groupKey: string) =>
  asyncProvider<readonly LiveChannel[]>(
    async (ref) => {
      const forget = cacheProviderFor(ref, KEPT_MS);
      try {
        return await readGroup(ref, groupKey);
      } catch (error) {
        // Ends the keeping at once, or the failure would be handed out for up to two minutes.
        forget();
        throw error;
      }
    },
    { auto: true },
  ),
);

async function readGroup(ref: Ref, groupKey: string): Promise<readonly LiveChannel[]> {
  const { groups, groupSources } = await ref.watch(liveCatalogIndexProvider.future);
  const group = groups.find(({ key }) => key === groupKey);
  // A group that is not in the index gives an empty list, not an error.
  if (!group) return [];
  const sourceIds = groupSources.get(groupKey) ?? [];
  const { showAdultContent } = await ref.watch(appSettingsProvider.future);
  return ref
    .watch(liveCatalogDbProvider)
    .groupChannels(sourceIds, group.sourceKey, MAX_CHANNELS, showAdultContent);
}
