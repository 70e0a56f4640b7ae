import { LiveChannel, UNGROUPED } from '../../sources/offer/live_channel.ts';
import type { LiveCatalogDb } from './live_catalog_db.ts';

export interface VisibleChannels {
  readonly sourceIds: readonly string[];
  /** For each group that is shown, the sources that show it. */
  readonly groupSources: ReadonlyMap<string, readonly string[]>;
  readonly includeAdult: boolean;
}

/** The search as screens use it: a group that one source hides and another shows is searched in the latter. */
export async function searchLiveChannels(
  catalog: LiveCatalogDb,
  text: string,
  { sourceIds, groupSources, includeAdult }: VisibleChannels,
): Promise<LiveChannel[]> {
  const groupKeys = new Set(groupSources.keys());
  const found = await catalog.search({ text, sourceIds, groupKeys, includeAdult });
  return found.filter((channel) => {
    const sources = groupSources.get(LiveChannel.groupKeyOrName(channel) ?? UNGROUPED);
    return sources?.includes(channel.sourceId ?? '') && (includeAdult || !channel.isAdult);
  });
}
