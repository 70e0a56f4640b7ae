import { openDatabase } from '../../platform/database/open_database.ts';
import type { SqlSession } from '../../platform/database/sql_session.ts';
import type { Ref } from '../../platform/providers/providers.ts';
import { hostProvider } from '../environment/host_provider.ts';
import { applicationSupportPathProvider } from './application_support_path.ts';
import { configureDatabaseConnection } from './configure_database_connection.ts';
import { SharedDatabase } from './shared_database.ts';

export interface SavedDatabase {
  readonly fileName: string;
  readonly version: number;
  /** Brings a file of any earlier state, or a new one, to the present tables. */
  readonly ensureSchema: (session: SqlSession) => Promise<void>;
  /** Before a new file can be used, also one that takes the place of a damaged one. */
  readonly onBegin: () => Promise<void>;
}

/** A file of what people saved, of which the backend has a copy: a damaged one is begun anew. */
export function shareSavedDatabase(ref: Ref, definition: SavedDatabase): SharedDatabase {
  const host = ref.watch(hostProvider);
  const supportPath = ref.watch(applicationSupportPathProvider);
  const { fileName, version, ensureSchema, onBegin } = definition;
  let isSuspected = false;

  const shared = new SharedDatabase(async () => {
    const folder = await supportPath();
    await host.files.createFolder(folder);
    const path = `${folder}/${fileName}`;
    if (isSuspected) await host.databases.setAside(path);
    isSuspected = false;
    let isReady = false;
    const database = await openDatabase(host, {
      path,
      version,
      configure: configureDatabaseConnection,
      async create(session) {
        await onBegin();
        await ensureSchema(session);
      },
      upgrade: ensureSchema,
      whenDamaged: 'setAside',
      onDamaged() {
        // What the opening itself meets is mended by it.
        if (!isReady) return;
        isSuspected = true;
        void shared.close().catch(() => undefined);
      },
    });
    try {
      // The version alone doesn't tell: earlier versions left files of the same number that differ.
      await database.transaction(ensureSchema);
      isReady = true;
      return database;
    } catch (error) {
      await database.close();
      throw error;
    }
  });
  return shared;
}
