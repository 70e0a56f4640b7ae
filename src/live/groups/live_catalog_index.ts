import type { OrvyL10n } from '../../core/texts/orvy_l10n.ts';
import { LiveChannel, type LiveGroup, UNGROUPED } from '../../sources/offer/live_channel.ts';
import { type ShownGroup, shownGroups } from '../catalog/channel_labels.ts';
import { listedGroup } from './is_adult_group.ts';

/** A group of the index. Its key is its own, though sources may use one key for different groups. */
export interface LiveIndexGroup extends LiveGroup {
  /** What its channels, and the user's choices, know it by in each of its sources. */
  readonly sourceKey: string;
}

/** The groups of all live sources as the user sees them: hidden ones left out, each one once. */
export interface LiveCatalogIndex {
  /** Whether there is any channel, also in hidden groups. */
  readonly hasChannels: boolean;
  readonly hiddenAdultGroupCount: number;
  /** For each visible group, the sources that show it, in the user's order. */
  readonly groupSources: ReadonlyMap<string, readonly string[]>;
  readonly groups: readonly LiveIndexGroup[];
  readonly channelCount: number;
}

/** One source's groups, and what the user made of them. */
export interface SourceGroups {
  readonly sourceId: string;
  readonly groups: readonly LiveGroup[];
  readonly visibility: ReadonlyMap<string, boolean>;
  readonly order: readonly string[];
}

export function mergeGroups(
  sources: readonly SourceGroups[],
  showAdultContent: boolean,
  texts: OrvyL10n,
): Omit<LiveCatalogIndex, 'hasChannels'> {
  const keyOf = indexKeys(sources);
  const hiddenAdultKeys = new Set<string>();
  const groupSources = new Map<string, string[]>();
  const merged = new Map<string, LiveIndexGroup>();
  let channelCount = 0;
  for (const { sourceId, groups, visibility } of sources) {
    for (const group of groups) {
      const key = keyOf(group);
      const listed = listedGroup(group, showAdultContent);
      if (!listed) {
        hiddenAdultKeys.add(key);
      } else if (visibility.get(group.key) !== false) {
        groupSources.set(key, [...(groupSources.get(key) ?? []), sourceId]);
        merged.set(key, joined(merged.get(key), listed, key));
        channelCount += listed.channelCount;
      }
    }
  }
  const positions = positionsOf(sources.flatMap((source) => orderedKeys(source, keyOf)));
  return {
    hiddenAdultGroupCount: hiddenAdultKeys.size,
    groupSources,
    groups: sortGroups(texts, positions, [...merged.values()]),
    channelCount,
  };
}

/** The visible group of a channel, if there is one. */
export function groupOfChannel(
  { groups, groupSources }: Pick<LiveCatalogIndex, 'groups' | 'groupSources'>,
  channel: LiveChannel,
): LiveIndexGroup | undefined {
  const channelKey = LiveChannel.groupKeyOrName(channel) ?? UNGROUPED;
  return groups.find(
    ({ key, sourceKey }) =>
      sourceKey === channelKey && groupSources.get(key)?.includes(channel.sourceId ?? ''),
  );
}

/** Those that the user ordered come first, the others after them by the names that are shown. */
export function sortGroups<Group extends LiveGroup>(
  texts: OrvyL10n,
  positions: ReadonlyMap<string, number>,
  groups: readonly Group[],
): readonly Group[] {
  return shownGroups(texts, groups)
    .toSorted((a, b) => compareGroupsByPreferredOrder(positions, a, b))
    .map(({ group }) => group);
}

function compareGroupsByPreferredOrder(
  positions: ReadonlyMap<string, number>,
  a: ShownGroup<LiveGroup>,
  b: ShownGroup<LiveGroup>,
): number {
  const [positionA = Infinity, positionB = Infinity] = [a, b].map(({ group }) =>
    positions.get(group.key),
  );
  if (positionA !== positionB) return positionA - positionB;
  const [nameA, nameB] = [a.name.toLowerCase(), b.name.toLowerCase()];
  return nameA < nameB ? -1 : Number(nameA > nameB);
}

/** Panels number their groups, so a key of two sources is one group only when the names agree too. */
function indexKeys(sources: readonly SourceGroups[]): (group: LiveGroup) => string {
  const owners = new Map<string, string>();
  for (const { key, name } of sources.flatMap(({ groups }) => groups)) {
    if (!owners.has(key)) owners.set(key, name.toLowerCase());
  }
  return ({ key, name }) => {
    const lowerCaseName = name.toLowerCase();
    // No key of a source has a line break.
    return owners.get(key) === lowerCaseName ? key : `${key}\n${lowerCaseName}`;
  };
}

function orderedKeys(
  { groups, order }: SourceGroups,
  keyOf: (group: LiveGroup) => string,
): readonly string[] {
  const keys = new Map(groups.map((group) => [group.key, keyOf(group)]));
  return order.map((key) => keys.get(key)).filter((key) => key !== undefined);
}

/** What several sources order differently stays where the first one has it. */
function positionsOf(keys: readonly string[]): ReadonlyMap<string, number> {
  return new Map([...new Set(keys)].map((key, position) => [key, position]));
}

function joined(known: LiveIndexGroup | undefined, group: LiveGroup, key: string): LiveIndexGroup {
  return {
    key,
    sourceKey: group.key,
    name: known?.name ?? group.name,
    channelCount: (known?.channelCount ?? 0) + group.channelCount,
    adultChannelCount: 0,
  };
}
