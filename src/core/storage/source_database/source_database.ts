import type { Database } from '../../../platform/database/database.ts';
import { type DatabaseOptions, openDatabase } from '../../../platform/database/open_database.ts';
import { readNumber, readText } from '../../../platform/database/row_readers.ts';
import type { SqlSession } from '../../../platform/database/sql_session.ts';
import type { SqlRow, SqlValue } from '../../../platform/host/databases.ts';
import type { Host } from '../../../platform/host/host.ts';
import { Broadcast } from '../../../platform/streams/broadcast.ts';
import { configureDatabaseConnection } from '../configure_database_connection.ts';
import { ensureRoom } from '../ensure_room.ts';
import { SharedDatabase } from '../shared_database.ts';
import type { FullTextIndex } from './full_text_index.ts';

/** The table that names the sources a file has taken in. */
export const INDEXED_SOURCES = 'indexed_sources';
/** What readings of earlier versions have left that were killed: no query asks for these ids. */
export const LEFT_OVER_ROWS = `(source_id > '__orvy_staging__' AND source_id < '__orvy_staging__~')`;

export interface SourceDatabaseAccess {
  readonly host: Pick<Host, 'databases' | 'files'>;
  /** The folder that the file lies in. */
  readonly supportPath: () => Promise<string>;
  /** Jobs fail: the app must let go of a damaged file before a new one takes its place. */
  readonly whenDamaged?: DatabaseOptions['whenDamaged'];
}

export interface SourceDatabaseDefinition extends Pick<
  DatabaseOptions,
  'version' | 'create' | 'upgrade'
> {
  readonly fileName: string;
  readonly fullText: FullTextIndex;
  /** For the log. */
  readonly describe: (database: Database) => Promise<string>;
}

/**
 * What was read from the user's sources, in one file that is searched by words. The app and the jobs
 * that index sources each have a handle of their own.
 */
export class SourceDatabase {
  /** Whether this handle may search words in the full-text index; else texts are compared. */
  ftsReady = false;
  readonly fullText: FullTextIndex;
  /** Tells that a statement met damage in the file. */
  readonly damages = new Broadcast();
  private readonly shared = new SharedDatabase(() => this.openFile());

  constructor(
    private readonly access: SourceDatabaseAccess,
    private readonly definition: SourceDatabaseDefinition,
  ) {
    this.fullText = definition.fullText;
  }

  open(): Promise<Database> {
    return this.shared.open();
  }

  /** The next use opens the file again. */
  async close(): Promise<void> {
    this.ftsReady = false;
    await this.shared.close();
  }

  async deleteFile(): Promise<void> {
    await this.close();
    await this.access.host.databases.delete(await this.path());
  }

  /** Renames the file if it is damaged: the next use begins a new one. Answers whether it was. */
  async setAside(): Promise<boolean> {
    const newPath = await this.access.host.databases.setAside(await this.path());
    await this.close();
    return newPath !== undefined;
  }

  /** Whether this file has taken in what the source holds, if only that it holds nothing. */
  async hasIndexed(sourceId: string): Promise<boolean> {
    const rows = await this.query(`SELECT 1 FROM ${INDEXED_SOURCES} WHERE source_id = ?`, [
      sourceId,
    ]);
    return rows.length > 0;
  }

  /** The sources of which it has anything, if only a part. */
  async sourceIds(): Promise<string[]> {
    const rows = await this.query(
      `SELECT DISTINCT source_id FROM ${this.fullText.table} WHERE NOT ${LEFT_OVER_ROWS}`,
      [],
    );
    return rows.map((row) => readText(row, 'source_id') ?? '');
  }

  /** A handle beside the shared one, which has replaced a useless file. Who opens it closes it. */
  async openAnother(): Promise<Database> {
    await this.open();
    return this.openFile();
  }

  /** To be awaited before more is read. */
  ensureRoom(): Promise<void> {
    return ensureRoom(this.access.host.files);
  }

  /** The same before a transaction writes more: at its end the file grows by all that was new. */
  async ensureRoomFor(transaction: SqlSession): Promise<void> {
    const { files } = this.access.host;
    const [row = {}] = await transaction.query(
      'SELECT page_count * page_size AS bytes FROM pragma_page_count, pragma_page_size',
    );
    const fileBytes = (await files.size(await this.path())) ?? 0;
    await ensureRoom(files, Math.max(0, (readNumber(row, 'bytes') ?? 0) - fileBytes));
  }

  protected async query(sql: string, values: readonly SqlValue[]): Promise<SqlRow[]> {
    return (await this.open()).query(sql, values);
  }

  private async openFile(): Promise<Database> {
    const { host, supportPath, whenDamaged = 'replace' } = this.access;
    const { version, create, upgrade, describe } = this.definition;
    await host.files.createFolder(await supportPath());
    const database = await openDatabase(host, {
      path: await this.path(),
      version,
      configure: configureConnection,
      create,
      upgrade,
      // All of it can be read from the sources again.
      whenDamaged,
      onDamaged: () => this.damages.send(),
    });
    try {
      // Files of earlier versions know it by their rows.
      await database.execute(
        `CREATE TABLE IF NOT EXISTS ${INDEXED_SOURCES} AS
         SELECT DISTINCT source_id FROM ${this.fullText.table}`,
      );
      this.ftsReady = await this.fullText.check(database);
      const description = await describe(database);
      console.log(`[Orvy][sqlite] ${description} ftsReady=${this.ftsReady} factory=host`);
      return database;
    } catch (error) {
      await database.close();
      throw error;
    }
  }

  private async path(): Promise<string> {
    return `${await this.access.supportPath()}/${this.definition.fileName}`;
  }
}

async function configureConnection(database: SqlSession): Promise<void> {
  await configureDatabaseConnection(database);
  await database.query('PRAGMA synchronous = NORMAL');
  await database.query('PRAGMA temp_store = MEMORY');
  // In KiB.
  await database.query('PRAGMA cache_size = -4000');
  await database.query('PRAGMA mmap_size = 67108864');
  // Without it, a row that replaces another leaves the old words in the full-text index.
  await database.query('PRAGMA recursive_triggers = ON');
}
