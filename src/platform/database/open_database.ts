import { HostError, isHostFailure } from '../host/errors.ts';
import type { Host } from '../host/host.ts';
import { Database } from './database.ts';
import { readNumber } from './row_readers.ts';
import type { SqlSession } from './sql_session.ts';

const BUSY_LIMIT_MS = 5000;
const BUSY_PAUSE_MS = 20;

type DatabaseHost = Pick<Host, 'databases'>;

export interface DatabaseOptions {
  readonly path: string;
  /** Of the schema, from 1 on; kept in the file. */
  readonly version: number;
  /** Sets the connection up, at every opening and outside any transaction. */
  readonly configure?: (database: SqlSession) => Promise<void>;
  /** Fills a new file. It takes effect whole or not at all, and so does an upgrade. */
  readonly create: (transaction: SqlSession) => Promise<void>;
  readonly upgrade?: (transaction: SqlSession, from: number, to: number) => Promise<void>;
  /**
   * A damaged file is an error, unless it may be renamed and begun anew. So is one of a newer version of the
   * app, unless all that it holds can be read again: then it is replaced, too.
   */
  readonly whenDamaged?: 'fail' | 'setAside' | 'replace';
  /** Called when a later statement meets damage: only reading all of a file shows that it is sound. */
  readonly onDamaged?: () => void;
}

export async function openDatabase(
  host: DatabaseHost,
  options: DatabaseOptions,
): Promise<Database> {
  try {
    return await openOnce(host, options);
  } catch (error) {
    if (!(await clearAway(host, options, error))) throw error;
    return openOnce(host, options);
  }
}

/** Answers whether a new file can take the place of the one that failed. */
async function clearAway(
  host: DatabaseHost,
  { path, whenDamaged = 'fail' }: DatabaseOptions,
  error: unknown,
): Promise<boolean> {
  if (whenDamaged !== 'fail' && isHostFailure(error, 'DATABASE_DAMAGED')) {
    await host.databases.setAside(path);
    return true;
  }
  if (whenDamaged === 'replace' && isHostFailure(error, 'DATABASE_NEWER')) {
    await host.databases.delete(path);
    return true;
  }
  return false;
}

async function openOnce(host: DatabaseHost, options: DatabaseOptions): Promise<Database> {
  const database = new Database(
    host.databases,
    await host.databases.open(options.path),
    options.onDamaged,
  );
  try {
    await configureOnceFree(database, options);
    if ((await readVersion(database)) !== options.version) {
      await database.transaction((transaction) => bringToVersion(transaction, options));
    }
    return database;
  } catch (error) {
    await database.close();
    throw error;
  }
}

/**
 * SQLite doesn't wait for others when it changes how a file is written: whoever opens a new one at the
 * same moment is refused at once.
 */
async function configureOnceFree(
  database: Database,
  { configure }: DatabaseOptions,
): Promise<void> {
  const end = performance.now() + BUSY_LIMIT_MS;
  for (;;) {
    try {
      return await configure?.(database);
    } catch (error) {
      if (!isHostFailure(error, 'DATABASE_BUSY') || performance.now() > end) throw error;
      await new Promise((resolve) => setTimeout(resolve, BUSY_PAUSE_MS));
    }
  }
}

async function bringToVersion(transaction: SqlSession, options: DatabaseOptions): Promise<void> {
  const { path, version, create, upgrade } = options;
  // Read again: another handle may have been faster.
  const stored = await readVersion(transaction);
  if (stored === version) return;
  if (stored > version) {
    throw new HostError(
      'DATABASE_NEWER',
      `${path} was written by a newer version of the app (${stored}, this one knows ${version})`,
    );
  }
  if (stored === 0) await create(transaction);
  else if (upgrade) await upgrade(transaction, stored, version);
  else throw new Error(`${path} has no upgrade from version ${stored} to ${version}`);
  await transaction.execute(`PRAGMA user_version = ${version}`);
}

async function readVersion(session: SqlSession): Promise<number> {
  const [row] = await session.query('PRAGMA user_version');
  return (row && readNumber(row, 'user_version')) ?? 0;
}
