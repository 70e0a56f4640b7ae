import { searchIndexRepositoryProvider } from '../../catalog/search_index/search_index_providers.ts';
import { changeAddresses } from '../../core/storage/source_database/change_addresses.ts';
import { createWorkQueue } from '../../core/storage/work_queue.ts';
import { liveCatalogDbProvider } from '../../live/catalog/live_catalog_db_provider.ts';
import { provider, type Reader } from '../../platform/providers/providers.ts';
import type { SourceConfig } from '../../sources/records/source_config.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { streamAddress } from '../../sources/xtream/catalog/stream_addresses.ts';
import { panelAccountOf } from '../../sources/xtream/client/panel_account.ts';
import { tellIndexChanged } from '../source_index_state.ts';

/** The password may change again meanwhile: the last one must reach all streams. */
const renewalQueueProvider = provider(() => createWorkQueue());

/**
 * Gives a panel's known streams its new password, which is part of their addresses: reading them anew takes
 * minutes, and waits while somebody tries to play one.
 */
export function renewPassword(
  providers: Reader,
  sourceId: string,
  before: SourceConfig,
): Promise<void> {
  return providers.read(renewalQueueProvider)(async () => {
    const source = await providers.read(sourcesRepositoryProvider).findById(sourceId);
    const account = source?.type === 'xtream' && panelAccountOf(source.configValues);
    if (!account || account.password === panelAccountOf(before)?.password) return;
    const channels = providers.read(liveCatalogDbProvider);
    const titles = providers.read(searchIndexRepositoryProvider);
    const folders = [
      [channels, 'live'],
      [titles, 'movie'],
      [titles, 'series'],
    ] as const;
    for (const [database, kind] of folders) {
      const address = streamAddress(account, kind, 0, '').toString();
      const [, parent, name] = /^(.+\/)(.+)\/.*$/.exec(address) ?? [];
      // Streams of another account lie elsewhere.
      if (parent && name) await changeAddresses(database, { sourceId, parent, name });
    }
    tellIndexChanged(providers);
  });
}
