import { hostProvider } from '../core/environment/host_provider.ts';
import { applicationSupportPathProvider } from '../core/storage/application_support_path.ts';
import { configureDatabaseConnection } from '../core/storage/configure_database_connection.ts';
import { SharedDatabase } from '../core/storage/shared_database.ts';
import { openDatabase } from '../platform/database/open_database.ts';
import { provider } from '../platform/providers/providers.ts';
import { ensureWatchStateSchema } from './ensure_watch_state_schema.ts';

export const WATCH_STATE_FILE = 'orvy_sync.db';
const VERSION = 7;

/** What people watched, like and pinned. Its repositories share this one handle. */
export const watchStateDatabaseProvider = provider((ref) => {
  const host = ref.watch(hostProvider);
  const supportPath = ref.watch(applicationSupportPathProvider);
  return new SharedDatabase(async () => {
    const folder = await supportPath();
    await host.files.createFolder(folder);
    const database = await openDatabase(host, {
      path: `${folder}/${WATCH_STATE_FILE}`,
      version: VERSION,
      configure: configureDatabaseConnection,
      create: ensureWatchStateSchema,
      upgrade: ensureWatchStateSchema,
      whenDamaged: 'setAside',
    });
    try {
      // The version alone doesn't tell: earlier versions left files of the same number that differ.
      await database.transaction(ensureWatchStateSchema);
      return database;
    } catch (error) {
      await database.close();
      throw error;
    }
  });
});
