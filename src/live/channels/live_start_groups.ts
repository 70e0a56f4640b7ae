import { platformLocaleProvider } from '../../core/environment/platform_locale.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { asyncProvider, type Ref } from '../../platform/providers/providers.ts';
import { looksAdult } from '../../titles/channels/adult_names.ts';
import { groupTitleLanguageVerdict } from '../../titles/language/group_language.ts';
import { viewerLanguageProvider } from '../../titles/language/viewer_language.ts';
import { liveCatalogDbProvider } from '../catalog/live_catalog_db_provider.ts';
import { liveSourceIdsProvider } from '../catalog/live_source_ids.ts';
import { languageDistance } from '../groups/language_distance.ts';
import type { LiveCatalogIndex, LiveIndexGroup } from '../groups/live_catalog_index.ts';
import { liveCatalogIndexProvider } from '../groups/live_catalog_index_provider.ts';
import { liveGroupOrderProvider } from '../groups/live_group_preferences.ts';

/**
 * Where live TV begins for somebody who has watched none yet, the best group first: what the user put first, else what
 * is in the viewer's language, then in the one set for Orvy, and the first group of the list where no other has anything
 * to start.
 */
export const liveStartGroupsProvider = asyncProvider<readonly LiveIndexGroup[]>(
  async (ref) => {
    const index = await ref.watch(liveCatalogIndexProvider.future);
    const [first] = index.groups;
    if (!first) return [];
    if (await isPutFirst(ref, index, first)) return [first];
    const language = ref.watch(viewerLanguageProvider);
    const ofOrvy = ref.watch(appSettingsProvider, ({ value }) => value?.localeOverride);
    const languages = [...new Set([language, ofOrvy ?? language])];
    const near = await Promise.all(languages.map((each) => nearGroups(ref, index, each)));
    return [...near.flat(), first];
  },
  { auto: true },
);

async function isPutFirst(
  ref: Ref,
  { groupSources }: LiveCatalogIndex,
  { key, sourceKey }: LiveIndexGroup,
): Promise<boolean> {
  const orders = await Promise.all(
    (groupSources.get(key) ?? []).map((id) => ref.watch(liveGroupOrderProvider(id).future)),
  );
  return orders.some((order) => order.includes(sourceKey));
}

/** The groups that tell this language; equally near ones as their sources list them, one source after the other. */
async function nearGroups(
  ref: Ref,
  { groups, groupSources }: LiveCatalogIndex,
  language: string,
): Promise<readonly LiveIndexGroup[]> {
  const { region } = ref.watch(platformLocaleProvider);
  // Many devices in other countries are set to American English.
  const home = region === 'US' ? undefined : region;
  const all = groups.map((group) => [group, languageDistance(group.name, language, home)] as const);
  // Beside "Kinder", "Allgemein" is German, too, and comes before "Österreich".
  const isByTopics = all.some(
    ([{ name }, distance]) =>
      distance === Infinity && groupTitleLanguageVerdict(name).languages.has(language),
  );
  const limit = isByTopics ? 1 : Infinity;
  const distances = new Map(
    all.filter(([{ name }, distance]) => distance < limit && !looksAdult(name)),
  );
  const catalog = ref.watch(liveCatalogDbProvider);
  const sourceIds = await ref.watch(liveSourceIdsProvider.future);
  const listed = await Promise.all(
    sourceIds.map(async (sourceId) => {
      const own = [...distances.keys()].filter(({ key }) =>
        groupSources.get(key)?.includes(sourceId),
      );
      const byKey = new Map(own.map((group) => [group.sourceKey, group]));
      const keys = own.length > 1 ? await catalog.groupKeysAsListed(sourceId) : byKey.keys();
      return [...keys].flatMap((key) => byKey.get(key) ?? []);
    }),
  );
  return [...new Set(listed.flat())].toSorted((a, b) => distances.get(a)! - distances.get(b)!);
}
