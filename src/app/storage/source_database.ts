import type { Database } from '../../platform/database/database.ts';
import { type DatabaseOptions, openDatabase } from '../../platform/database/open_database.ts';
import type { SqlSession } from '../../platform/database/sql_session.ts';
import type { Host } from '../../platform/host/host.ts';
import { configureDatabaseConnection } from './configure_database_connection.ts';
import type { FullTextIndex } from './full_text_index.ts';
import { SharedDatabase } from './shared_database.ts';

export interface SourceDatabaseAccess {
  readonly host: Pick<Host, 'databases' | 'files'>;
  /** The folder that the file lies in. */
  readonly supportPath: () => Promise<string>;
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
  private readonly shared = new SharedDatabase(() => this.openAnother());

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

  /** A handle beside the shared one. Who opens it closes it. */
  async openAnother(): Promise<Database> {
    const { host, supportPath } = this.access;
    const { version, create, upgrade, describe } = this.definition;
    await host.files.createFolder(await supportPath());
    const database = await openDatabase(host, {
      path: await this.path(),
      version,
      configure: configureConnection,
      create,
      upgrade,
      // All of it can be read from the sources again.
      whenDamaged: 'setAside',
    });
    try {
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
