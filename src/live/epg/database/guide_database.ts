import { AppErrorReporter } from '../../../core/reporting/report_handled_error.ts';
import {
  configureDatabaseConnection,
  configureShortConnection,
} from '../../../core/storage/configure_database_connection.ts';
import { forgetDeletedRows } from '../../../core/storage/forget_deleted_rows.ts';
import { guardStorageCall } from '../../../core/storage/guard_storage_call.ts';
import type { Database } from '../../../platform/database/database.ts';
import { openDatabase } from '../../../platform/database/open_database.ts';
import type { SqlSession } from '../../../platform/database/sql_session.ts';
import type { Host } from '../../../platform/host/host.ts';
import { createEpgTables, GUIDE_SCHEMA_VERSION, upgradeEpgTables } from './guide_schema.ts';

const SCHEMA = {
  version: GUIDE_SCHEMA_VERSION,
  create: createEpgTables,
  upgrade: upgradeEpgTables,
};

/** Where the guides are kept. */
export interface GuideStorage {
  readonly host: Pick<Host, 'databases' | 'files'>;
  readonly supportPath: () => Promise<string>;
}

/** The app's own files, or temporary ones where there is no place for those. */
async function resolveGuideBaseDirectory({ host, supportPath }: GuideStorage): Promise<string> {
  try {
    return await supportPath();
  } catch (error) {
    AppErrorReporter.report(error, 'epg_cache_resolve_app_support_dir');
    return `${(await host.files.folders()).temporary}/orvy_app_support`;
  }
}

export async function guideFolder(storage: GuideStorage): Promise<string> {
  return `${await resolveGuideBaseDirectory(storage)}/orvy_epg`;
}

export function guideDatabasePath(folder: string): string {
  return `${folder}/epg.db`;
}

/** The app's own handle. It makes the file, and reads while a job writes. */
export async function openGuideDatabase(
  storage: GuideStorage,
  onDamaged: () => void,
): Promise<Database> {
  const folder = await guideFolder(storage);
  await storage.host.files.createFolder(folder);
  await deleteLegacyGuideFiles(storage.host, folder);
  return openDatabase(storage.host, {
    ...SCHEMA,
    path: guideDatabasePath(folder),
    configure: configureGuideHandle,
    // All of it can be downloaded again.
    whenDamaged: 'replace',
    onDamaged,
  });
}

/** The work of a job, which has a handle of its own. */
export function withGuideDatabase<Result>(
  host: Pick<Host, 'databases'>,
  path: string,
  work: (database: Database) => Promise<Result>,
): Promise<Result> {
  return guardStorageCall(async () => {
    const database = await openDatabase(host, {
      ...SCHEMA,
      path,
      configure: configureShortConnection,
    });
    try {
      return await work(database);
    } finally {
      await database.close();
    }
  });
}

/** A large transaction of a job. What it took beside the file it gives back, also when there was too little. */
export async function changeGuides(
  database: Database,
  change: (transaction: SqlSession) => Promise<void>,
): Promise<void> {
  try {
    await database.transaction(change);
  } finally {
    // It changes nothing of what came of the change.
    await forgetDeletedRows(database).catch(() => undefined);
  }
}

async function configureGuideHandle(database: SqlSession): Promise<void> {
  await configureDatabaseConnection(database);
  await database.query('PRAGMA synchronous = NORMAL');
}

/** Guides were JSON files once. What can't be deleted does no harm. */
async function deleteLegacyGuideFiles(
  { files }: Pick<Host, 'files'>,
  folder: string,
): Promise<void> {
  try {
    for (const name of await files.list(folder)) {
      const path = `${folder}/${name}`;
      if (name.endsWith('.json') && !(await isFolder(files, path))) await files.delete(path);
    }
  } catch {
    // The next opening tries again.
  }
}

/** Of something that exists: a folder can be made where one is, but not where a file is. */
async function isFolder(files: Host['files'], path: string): Promise<boolean> {
  return files.createFolder(path).then(
    () => true,
    () => false,
  );
}
