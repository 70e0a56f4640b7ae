/*
 * Gives workbench examples some content: one function stores the panel as a source and has it
 * indexed, the other finds the live channels of a group by its name. Await the first before
 * calling the second, which reads the catalogue index.
 */
import { sourceIndexingCoordinatorProvider } from '../indexing/source_indexing_coordinator.ts';
import { liveGroupChannelsProvider } from '../live/channels/live_group_channels.ts';
import { liveCatalogIndexProvider } from '../live/groups/live_catalog_index_provider.ts';
import type { Reader } from '../platform/providers/providers.ts';
import type { LiveChannel } from '../sources/offer/live_channel.ts';
import { SourceRecord } from '../sources/records/source_record.ts';
import { sourcesNotifierProvider } from '../sources/store/sources_notifier.ts';
import { sourcesRepositoryProvider } from '../sources/store/sources_repository.ts';

/** The panel of the stand-in partners that `npm run workbench` starts. */
const PANEL = SourceRecord.fromJson({
  id: 'workbench_panel',
  name: 'Stand-in panel',
  type: 'xtream',
  isActive: true,
  configValues: { baseUrl: 'http://127.0.0.1:47814', username: 'anna', password: 'lamp' },
});

/** Its channels, films and episodes can be found from then on. */
export async function readStandInPanel(providers: Reader): Promise<void> {
  const sources = providers.read(sourcesRepositoryProvider);
  // Added only when absent, so a repeated call leaves the stored record alone.
  if (!(await sources.findById(PANEL.id))) await sources.upsertSource(PANEL);
  // The record was written straight to the repository, so the notifier has to reload its list
  // before the sync starts.
  await providers.read(sourcesNotifierProvider.notifier).reloadList();
  await providers.read(sourceIndexingCoordinatorProvider).syncNow(PANEL.id, { force: true });
}

export async function channelsOfGroup(
  providers: Reader,
  name: string,
): Promise<readonly LiveChannel[]> {
  // Channels are provided by the group's key, so the name is first looked up in the index. The
  // first group of that name counts; an unknown name gives an empty list.
  const { groups } = await providers.read(liveCatalogIndexProvider.future);
  const group = groups.find((known) => known.name === name);
  return group ? providers.read(liveGroupChannelsProvider(group.key).future) : [];
}
