import { searchIndexRepositoryProvider } from '../../catalog/search_index/search_index_providers.ts';
import { changeAddresses } from '../../core/storage/source_database/change_addresses.ts';
import { liveCatalogDbProvider } from '../../live/catalog/live_catalog_db_provider.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import type { SourceConfig } from '../../sources/records/source_config.ts';
import type { SourceRecord } from '../../sources/records/source_record.ts';
import { streamAddress } from '../../sources/xtream/catalog/stream_addresses.ts';
import { panelAccountOf } from '../../sources/xtream/client/panel_account.ts';
import { tellIndexChanged } from '../source_index_state.ts';

/**
 * Gives a panel's known streams its new password, which is part of their addresses: reading them anew takes
 * minutes, and waits while somebody tries to play one.
 */
export async function renewPassword(
  providers: Reader,
  { id: sourceId, type, configValues }: SourceRecord,
  before: SourceConfig,
): Promise<void> {
  const [old, present] = [before, configValues].map(panelAccountOf);
  if (type !== 'xtream' || !old || !present || old.password === present.password) return;
  // Another account may have other streams at these addresses.
  if (old.baseUrl !== present.baseUrl || old.username !== present.username) return;
  const channels = providers.read(liveCatalogDbProvider);
  const titles = providers.read(searchIndexRepositoryProvider);
  const folders = [
    [channels, 'live'],
    [titles, 'movie'],
    [titles, 'series'],
  ] as const;
  for (const [database, kind] of folders) {
    const folderOf = (account: typeof old): string =>
      streamAddress(account, kind, 0, '')
        .toString()
        .replace(/[^/]*$/, '');
    const change = { sourceId, from: folderOf(old), to: folderOf(present) };
    await changeAddresses(database, change);
  }
  tellIndexChanged(providers);
}
