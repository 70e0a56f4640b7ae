/*
 * Builds one entry for each active source whose id is among the live source ids, ready to be shown
 * and rearranged. Catalogue groups are read and filtered first; withChoices then adds the stored
 * visibility and puts the groups in the stored order. Labels are worked out over all live sources
 * together, because a name is ambiguous only beside its namesakes. One failing read rejects the
 * whole load, so a caller gets either every entry or none.
 */
import { appSettingsProvider } from '../../../core/settings/app_settings_notifier.ts';
import { appLocaleProvider } from '../../../core/texts/app_locale.ts';
import { lookupOrvyL10n } from '../../../core/texts/orvy_l10n.ts';
import { liveSourceIdsProvider } from '../../../live/catalog/live_source_ids.ts';
import { listedGroup } from '../../../live/groups/is_adult_group.ts';
import { sortGroups } from '../../../live/groups/live_catalog_index.ts';
import { countedGroupsProvider } from '../../../live/groups/live_catalog_index_provider.ts';
import {
  decodeGroupPreferences,
  liveGroupPreferencesRepositoryProvider,
} from '../../../live/groups/live_group_preferences_repository.ts';
import type { Reader } from '../../../platform/providers/providers.ts';
import type { LiveGroup } from '../../../sources/offer/live_channel.ts';
import { sourceEndpointLabel } from '../../../sources/records/source_endpoint_label.ts';
import type { SourceRecord } from '../../../sources/records/source_record.ts';
import { activeSourcesProvider } from '../../../sources/store/active_sources.ts';

/** The groups of one source as people may arrange them. */
export interface LiveGroupsSourceEntry {
  readonly sourceId: string;
  readonly label: string;
  /** In the user's order. */
  readonly groups: readonly LiveGroup[];
  /** A missing group is shown. */
  readonly visibility: ReadonlyMap<string, boolean>;
}

export async function loadLiveGroupsSourceEntries(
  providers: Reader,
): Promise<readonly LiveGroupsSourceEntry[]> {
  const [sources, liveIds, { showAdultContent }] = await Promise.all([
    providers.read(activeSourcesProvider.future),
    providers.read(liveSourceIdsProvider.future),
    providers.read(appSettingsProvider.future),
  ]);
  // Filtered before the labels are made, so a source without live channels doesn't lengthen the
  // label of a namesake that has them.
  const live = sources.filter(({ id }) => liveIds.includes(id));
  const labels = uniqueLabels(live);
  // The sources load side by side, yet Promise.all keeps their order, which is also what lets
  // labels be looked up by index.
  const unordered = await Promise.all(
    live.map(async ({ id }, index) => {
      // Where listedGroup gives nothing for a group, the empty array is flattened away and the
      // group is missing from the entry.
      const groups = await providers.read(countedGroupsProvider(id).future);
      return {
        sourceId: id,
        label: labels[index] ?? '',
        groups: groups.flatMap((group) => listedGroup(group, showAdultContent) ?? []),
      };
    }),
  );
  // Last: people go on choosing while a catalogue is slow.
  return Promise.all(unordered.map((entry) => withChoices(providers, entry)));
}

/** Where people begin: a playlist may have films alone. */
export function firstWithGroups(
  entries: readonly LiveGroupsSourceEntry[],
): LiveGroupsSourceEntry | undefined {
  // With no groups anywhere the first entry is still returned; undefined comes back only for an
  // empty list.
  return entries.find(({ groups }) => groups.length > 0) ?? entries[0];
}

async function withChoices(
  providers: Reader,
  entry: Omit<LiveGroupsSourceEntry, 'visibility'>,
): Promise<LiveGroupsSourceEntry> {
  const preferences = providers.read(liveGroupPreferencesRepositoryProvider);
  const { visibility, order } = decodeGroupPreferences(await preferences.read(entry.sourceId));
  const texts = lookupOrvyL10n(providers.read(appLocaleProvider));
  // Turns the stored list of keys into ranks: ['b', 'a'] becomes b → 0, a → 1. A group that was
  // never placed has no rank here.
  const positions = new Map(order.map((key, position) => [key, position]));
  return { ...entry, groups: sortGroups(texts, positions, entry.groups), visibility };
}

/** Sources of one name are told apart by their servers, where that works for all of them. */
export function uniqueLabels(
  sources: readonly Pick<SourceRecord, 'name' | 'type' | 'configValues'>[],
): readonly string[] {
  const nameOf = ({ name }: Pick<SourceRecord, 'name'>) => name.trim().toLowerCase();
  return sources.map((source) => {
    // Contains the source itself, so its length is at least 1, and 2 or more means a shared name.
    // "TV" and " tv " count as the same.
    const namesakes = sources.filter((other) => nameOf(other) === nameOf(source));
    const endpoints = namesakes.map((one) => sourceEndpointLabel(one, { hideUsername: true }));
    // One missing or repeated endpoint makes the whole set keep its plain name: of three namesakes
    // with endpoints a, b and b, none gets a suffix.
    const areDifferent =
      new Set(endpoints).size === namesakes.length && !endpoints.includes(undefined);
    if (namesakes.length < 2 || !areDifferent) return source.name;
    // filter keeps the same objects, so indexOf finds this source by identity, and endpoints has
    // the same order.
    return `${source.name} · ${endpoints[namesakes.indexOf(source)]}`;
  });
}
