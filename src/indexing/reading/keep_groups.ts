import type {
  SearchIndexRepository,
  SearchIndexSink,
} from '../../catalog/search_index/search_index_repository.ts';

/**
 * Leaves titles in the groups they had where their source doesn't name any: now and then one names none, and a
 * group may be all that tells what is for adults.
 */
export function keepGroups(index: SearchIndexRepository, write: SearchIndexSink): SearchIndexSink {
  return async (entries) => {
    const ungrouped = entries.filter(({ groupTitle }) => groupTitle === undefined);
    if (ungrouped.length === 0) return write(entries);
    const groups = await index.groupTitles(ungrouped.map(({ id }) => id));
    await write(
      entries.map((entry) => ({ ...entry, groupTitle: entry.groupTitle ?? groups.get(entry.id) })),
    );
  };
}
