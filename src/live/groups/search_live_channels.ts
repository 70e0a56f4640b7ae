import { LiveChannel, UNGROUPED } from '../../sources/offer/live_channel.ts';
import { type LiveCatalogDb, MAX_FOUND_CHANNELS } from '../catalog/live_catalog_db.ts';
import { rankFoundChannels } from '../catalog/rank_found_channels.ts';
import type { LiveCatalogIndex, LiveIndexGroup } from './live_catalog_index.ts';

export interface VisibleChannels extends Pick<LiveCatalogIndex, 'groups' | 'groupSources'> {
  readonly sourceIds: readonly string[];
  readonly includeAdult: boolean;
  /** How far groups are from the viewer's language, by their keys. Others are infinitely far. */
  readonly languageDistances?: ReadonlyMap<string, number>;
}

/** The search as screens use it: a group that one source hides and another shows is searched in the latter. */
export async function searchLiveChannels(
  catalog: LiveCatalogDb,
  text: string,
  { sourceIds, groups, groupSources, includeAdult, languageDistances }: VisibleChannels,
): Promise<readonly LiveChannel[]> {
  const groupsByKey = new Map<string, LiveIndexGroup[]>();
  for (const group of groups) {
    groupsByKey.set(group.sourceKey, [...(groupsByKey.get(group.sourceKey) ?? []), group]);
  }
  const distanceOf = (group?: LiveIndexGroup): number =>
    languageDistances?.get(group?.key ?? '') ?? Infinity;
  const groupOf = (channel: LiveChannel): LiveIndexGroup | undefined =>
    groupsByKey
      .get(LiveChannel.groupKeyOrName(channel) ?? UNGROUPED)
      ?.find(({ key }) => groupSources.get(key)?.includes(channel.sourceId ?? ''));
  const query = { text, sourceIds, groupKeys: new Set(groupsByKey.keys()), includeAdult };
  const found = await catalog.search(query);
  if (found.length === MAX_FOUND_CHANNELS) {
    // Those in the viewer's language may be among the others.
    const near = groups.filter((group) => distanceOf(group) < Infinity);
    const groupKeys = new Set(near.map(({ sourceKey }) => sourceKey));
    const known = new Set(found.map(({ id }) => id));
    const more = await catalog.search({ ...query, groupKeys });
    found.push(...more.filter(({ id }) => !known.has(id)));
  }
  const visible = found.filter((channel) => groupOf(channel) && (includeAdult || !channel.isAdult));
  return rankFoundChannels(text, visible, (channel) => distanceOf(groupOf(channel)));
}
