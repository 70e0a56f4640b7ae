/*
 * Runs as a program of its own that opens the favourites database at the path in its first
 * argument and toggles favourites numbered upwards from its second. A number is printed only once
 * its toggle has been awaited, so whoever reads the output knows which ones were reported as done
 * before the process was stopped.
 */
import { dirname } from 'node:path';
import { createThreadDatabases } from '../../../host/databases/databases.ts';
import { sayLine } from '../../../test/say_line.ts';
import { configureDatabaseConnection } from '../../core/storage/configure_database_connection.ts';
import { SharedDatabase } from '../../core/storage/shared_database.ts';
import { openDatabase } from '../../platform/database/open_database.ts';
import { ensureWatchStateSchema } from '../ensure_watch_state_schema.ts';
import { FavoritesRepository } from '../favorites_repository.ts';
import { favoriteOf } from './records.ts';

/** Adds favourites without end, says each one that is safe, and waits to be killed. */
const [path = '', first = '0'] = process.argv.slice(2);
const folder = dirname(path);
const databases = await createThreadDatabases({ support: folder, temporary: folder });
const favorites = new FavoritesRepository({
  database: new SharedDatabase(() =>
    openDatabase(
      { databases },
      {
        path,
        version: 7,
        configure: configureDatabaseConnection,
        create: ensureWatchStateSchema,
      },
    ),
  ),
  readScope: async () => ({ accountId: 'anna', profileId: 'kids' }),
  // Sync operations are dropped, so nothing is queued for the backend.
  queueSyncOp: async () => undefined,
  clock: () => new Date(),
});

// The loop has no condition and ends only from outside or when an awaited call fails.
for (let round = Number(first); ; round++) {
  await favorites.toggle(favoriteOf(String(round)));
  await sayLine(round);
}
