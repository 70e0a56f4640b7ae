/*
 * Builds the index of live groups from the catalogue, the settings, the language and each source's
 * group preferences. It watches all of these, so a change in one of them builds the index again.
 * Groups and preferences are loaded per source and then merged in the order of the source ids,
 * which decides whose name and position win.
 */
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { appLocaleProvider } from '../../core/texts/app_locale.ts';
import { lookupOrvyL10n } from '../../core/texts/orvy_l10n.ts';
import { asyncProvider, family, type Ref } from '../../platform/providers/providers.ts';
import type { LiveGroup } from '../../sources/offer/live_channel.ts';
import { liveCatalogDbProvider } from '../catalog/live_catalog_db_provider.ts';
import { liveCatalogRevisionProvider } from '../catalog/live_catalog_revision.ts';
import { liveSourceIdsProvider } from '../catalog/live_source_ids.ts';
import { type LiveCatalogIndex, mergeGroups, type SourceGroups } from './live_catalog_index.ts';
import { liveGroupOrderProvider, liveGroupVisibilityProvider } from './live_group_preferences.ts';

export const liveCatalogIndexProvider = asyncProvider(buildLiveCatalogIndex);

async function buildLiveCatalogIndex(ref: Ref): Promise<LiveCatalogIndex> {
  // The value isn't used. Watching it is what repeats the `hasChannels` query below after the
  // catalogue has changed.
  ref.watch(liveCatalogRevisionProvider);
  const sourceIds = await ref.watch(liveSourceIdsProvider.future);
  // The results are taken apart by position, so the two single ones have to stay ahead of the
  // sources.
  const [{ showAdultContent }, hasChannels, ...sources] = await Promise.all([
    ref.watch(appSettingsProvider.future),
    ref.watch(liveCatalogDbProvider).hasChannels(sourceIds),
    ...sourceIds.map((sourceId) => groupsOf(ref, sourceId)),
  ]);
  const texts = lookupOrvyL10n(ref.watch(appLocaleProvider));
  // Asked of the database, because the merged groups lack the hidden ones and can be empty
  // although there are channels.
  return { hasChannels, ...mergeGroups(sources, showAdultContent, texts) };
}

async function groupsOf(ref: Ref, sourceId: string): Promise<SourceGroups> {
  const [groups, visibility, order] = await Promise.all([
    ref.watch(countedGroupsProvider(sourceId).future),
    ref.watch(liveGroupVisibilityProvider(sourceId).future),
    ref.watch(liveGroupOrderProvider(sourceId).future),
  ]);
  return { sourceId, groups, visibility, order };
}

/** Kept apart, so that channels are counted again only when they changed. */
export const countedGroupsProvider = family((sourceId: string) =>
  asyncProvider<readonly LiveGroup[]>(
    (ref) => {
      // Without this, the counts would stay as they were when the catalogue changes.
      ref.watch(liveCatalogRevisionProvider);
      return ref.watch(liveCatalogDbProvider).groups([sourceId]);
    },
    { auto: true },
  ),
);
