/*
 * Reads a playlist in one pass and splits its entries: live ones become channels, the others
 * become titles for the search index. Both pass through batches to the receiver, whose promises
 * are awaited, so a slow receiver holds back the reading. The result counts the titles that gave
 * no index entry.
 */
import type { HostHttp } from '../../../platform/host/http.ts';
import { Batches } from '../../adapters/batches.ts';
import type { SourceRequestOptions } from '../../adapters/source_request_options.ts';
import type { LiveChannel } from '../../offer/live_channel.ts';
import { SearchIndexEntry } from '../../offer/search_index_entry.ts';
import type { SourceConfig } from '../../records/source_config.ts';
import { m3uEntries } from '../client/m3u_entries.ts';
import { m3uEntryToLiveChannel } from './m3u_entry_to_live_channel.ts';
import { PlaylistSeries } from './playlist_series.ts';

export interface M3uCatalogReceiver {
  /** Both are awaited before more is read. */
  onEntries(entries: readonly SearchIndexEntry[]): Promise<void>;
  onChannels(channels: readonly LiveChannel[]): Promise<void>;
}

/** Reads a playlist once, for its titles and its channels; answers how many titles were skipped. */
export async function importM3uCatalog(
  http: HostHttp,
  config: SourceConfig,
  options: SourceRequestOptions & { readonly sourceId: string },
  receiver: M3uCatalogReceiver,
): Promise<number> {
  // Taken once, so that all titles of one import carry the same time.
  const indexedAt = new Date();
  const titles = new Batches<SearchIndexEntry>((entries) => receiver.onEntries(entries));
  const channels = new Batches<LiveChannel>((items) => receiver.onChannels(items));
  const series = new PlaylistSeries();
  let skipped = 0;
  for await (const entries of m3uEntries(http, config, options)) {
    const live = entries.filter(({ kind }) => kind === 'live');
    const found = entries
      .filter(({ kind }) => kind !== 'live')
      .map((entry) => SearchIndexEntry.fromM3uItem(entry, options.sourceId, indexedAt));
    const usable = found.filter((entry) => entry !== undefined);
    // Counted before `withSeries` can add entries, so the number refers to entries of the
    // playlist.
    skipped += found.length - usable.length;
    await titles.add(usable.flatMap((entry) => series.withSeries(entry)));
    await channels.add(live.map((entry) => m3uEntryToLiveChannel(entry, options)));
  }
  // Hands on what is left below a full batch; without these two calls the last titles and channels
  // would be missing. When reading fails they aren't reached, and the error goes to the caller.
  await titles.end();
  await channels.end();
  return skipped;
}
