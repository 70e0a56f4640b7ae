import type { LiveGroup } from '../../sources/offer/live_channel.ts';
import { isAdultGroup } from './is_adult_group.ts';

/** The groups of all live sources as the user sees them: hidden ones left out, each key once. */
export interface LiveCatalogIndex {
  /** Whether there is any channel, also in hidden groups. */
  readonly hasChannels: boolean;
  readonly hiddenAdultGroupCount: number;
  /** For each visible group, the sources that show it, in the user's order. */
  readonly groupSources: ReadonlyMap<string, readonly string[]>;
  readonly groups: readonly LiveGroup[];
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
): Omit<LiveCatalogIndex, 'hasChannels'> {
  const hiddenAdultKeys = new Set<string>();
  const groupSources = new Map<string, string[]>();
  const merged = new Map<string, LiveGroup>();
  let channelCount = 0;
  for (const { sourceId, groups, visibility } of sources) {
    for (const group of groups) {
      if (!showAdultContent && isAdultGroup(group)) {
        hiddenAdultKeys.add(group.key);
      } else if (visibility.get(group.key) !== false) {
        groupSources.set(group.key, [...(groupSources.get(group.key) ?? []), sourceId]);
        merged.set(group.key, joined(merged.get(group.key), group));
        channelCount += group.channelCount;
      }
    }
  }
  const positions = positionsOf(sources.flatMap(({ order }) => order));
  return {
    hiddenAdultGroupCount: hiddenAdultKeys.size,
    groupSources,
    groups: [...merged.values()].toSorted((a, b) => compareGroupsByPreferredOrder(positions, a, b)),
    channelCount,
  };
}

/** Those that the user ordered come first, the others after them by name. */
export function compareGroupsByPreferredOrder(
  positions: ReadonlyMap<string, number>,
  a: LiveGroup,
  b: LiveGroup,
): number {
  const [positionA = Infinity, positionB = Infinity] = [positions.get(a.key), positions.get(b.key)];
  if (positionA !== positionB) return positionA - positionB;
  const [nameA, nameB] = [a.name.toLowerCase(), b.name.toLowerCase()];
  return nameA < nameB ? -1 : Number(nameA > nameB);
}

/** What several sources order differently stays where the first one has it. */
function positionsOf(keys: readonly string[]): ReadonlyMap<string, number> {
  return new Map([...new Set(keys)].map((key, position) => [key, position]));
}

function joined(known: LiveGroup | undefined, { key, name, channelCount }: LiveGroup): LiveGroup {
  return {
    key,
    name: known?.name ?? name,
    channelCount: (known?.channelCount ?? 0) + channelCount,
    adultChannelCount: 0,
  };
}
