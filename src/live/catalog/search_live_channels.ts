/*
 * Turns the visible groups into a map from source key to the sources that show it, queries the
 * catalog with its keys, and drops hits from sources where the group is hidden. What is left goes
 * to the ranking.
 */
import { LiveChannel, UNGROUPED } from '../../sources/offer/live_channel.ts';
import type { LiveCatalogIndex } from '../groups/live_catalog_index.ts';
import type { LiveCatalogDb } from './live_catalog_db.ts';
import { rankFoundChannels } from './rank_found_channels.ts';

export interface VisibleChannels extends Pick<LiveCatalogIndex, 'groups' | 'groupSources'> {
  readonly sourceIds: readonly string[];
  readonly includeAdult: boolean;
}

/** The search as screens use it: a group that one source hides and another shows is searched in the latter. */
export async function searchLiveChannels(
  catalog: LiveCatalogDb,
  text: string,
  { sourceIds, groups, groupSources, includeAdult }: VisibleChannels,
): Promise<readonly LiveChannel[]> {
  const sourcesByKey = new Map<string, readonly string[]>();
  for (const { key, sourceKey } of groups) {
    const others = sourcesByKey.get(sourceKey) ?? [];
    // Groups may share a source key: one shown by "s1" and another by "s2" give both sources.
    sourcesByKey.set(sourceKey, [...others, ...(groupSources.get(key) ?? [])]);
  }
  const groupKeys = new Set(sourcesByKey.keys());
  const found = await catalog.search({ text, sourceIds, groupKeys, includeAdult });
  // The query gets sources and groups as separate lists, so only this check tests them as a pair.
  const visible = found.filter((channel) => {
    const sources = sourcesByKey.get(LiveChannel.groupKeyOrName(channel) ?? UNGROUPED);
    return sources?.includes(channel.sourceId ?? '') && (includeAdult || !channel.isAdult);
  });
  return rankFoundChannels(text, visible);
}
