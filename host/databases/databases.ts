/*
 * Hands out numbered handles for SQLite databases and passes each call to the database behind the
 * number, which runs in its own thread or in the calling one, depending on the start function
 * given to the constructor. File names are first turned into real, permitted paths, so that equal
 * paths mean the same file. Deleting a file or setting it aside closes its openings before
 * touching it, and the final close waits for such work. Once that close has begun, new openings,
 * deletes and renames are refused.
 */
import type {
  HostDatabases,
  SqlChange,
  SqlRow,
  SqlStatement,
  SqlValue,
} from '../../src/platform/host/databases.ts';
import { HostError, isHostFailure } from '../../src/platform/host/errors.ts';
import type { HostFolders } from '../../src/platform/host/files.ts';
import { AllowedPlaces } from '../files/allowed_places.ts';
import { damagedCopyOf } from '../files/damaged_copies.ts';
import type { Running } from '../service.ts';
import { deleteDatabaseFiles, fileExists, renameDatabaseFiles } from './database_files.ts';
import { type DatabaseHandle, IN_MEMORY, LocalDatabaseHandle } from './database_handle.ts';
import { startDatabaseThread } from './database_thread.ts';
import { closedError } from './sqlite_error.ts';

/** Every opening gets a thread of its own. Without folders all databases are in memory. */
export async function createDatabases(folders?: HostFolders): Promise<Running<HostDatabases>> {
  // SQLite asks once where large temporary tables go, and else takes the system's folder: memory on many a TV.
  if (folders) process.env.SQLITE_TMPDIR ??= folders.temporary;
  return new Databases(startDatabaseThread, await placesIn(folders));
}

/**
 * Runs everything in the calling thread: for jobs, which have one already. Two openings of one file
 * can't wait for each other here, so a job opens each file once.
 */
export async function createThreadDatabases(
  folders?: HostFolders,
): Promise<Running<HostDatabases>> {
  return new Databases((path) => new LocalDatabaseHandle(path), await placesIn(folders));
}

async function placesIn(folders?: HostFolders): Promise<AllowedPlaces> {
  return folders ? AllowedPlaces.in(folders) : AllowedPlaces.none;
}

interface Opening {
  readonly path: string;
  readonly database: DatabaseHandle;
}

class Databases implements Running<HostDatabases> {
  private readonly openings = new Map<number, Opening>();
  /**
   * Only counts up, so the number of a closed database never comes to mean a later one.
   */
  private lastHandle = 0;
  /** Renames and deletes files. */
  private readonly filing = new Set<Promise<unknown>>();
  private hasEnded = false;

  constructor(
    private readonly start: (path: string) => DatabaseHandle,
    private readonly places: AllowedPlaces,
  ) {}

  async open(name: string): Promise<number> {
    const path = name === IN_MEMORY ? name : await this.places.find(name);
    // Nobody would close it any more.
    if (this.hasEnded) throw closedError(path);
    // Nothing is awaited between the check above and the entry in the map, so a closing host
    // either refuses this opening or finds it. The entry is made before the database has opened,
    // so a close or delete in the meantime reaches it too.
    const handle = ++this.lastHandle;
    const database = this.start(path);
    this.openings.set(handle, { path, database });
    try {
      await database.open();
      return handle;
    } catch (error) {
      // The failed opening is already in the map, so it has to be taken out and its database
      // closed.
      await this.closeHandle(handle);
      throw error;
    }
  }

  /** Of one handle; without one, of all, when the host ends. */
  async close(handle?: number): Promise<void> {
    if (handle !== undefined) return this.closeHandle(handle);
    // Set before the first await: an opening that is still looking up its path then fails its own
    // check instead of slipping in after the list of handles was taken.
    this.hasEnded = true;
    await this.closeAll(() => true);
    // A failed rename or delete is told to its own caller and doesn't make the close fail.
    await Promise.allSettled(this.filing);
  }

  async query(handle: number, statement: SqlStatement, transaction?: number): Promise<SqlRow[]> {
    return this.find(handle).query(statement, transaction);
  }

  async execute(handle: number, statement: SqlStatement, transaction?: number): Promise<SqlChange> {
    return this.find(handle).execute(statement, transaction);
  }

  async executeMany(
    handle: number,
    sql: string,
    rows: readonly (readonly SqlValue[])[],
    transaction?: number,
  ): Promise<SqlChange> {
    return this.find(handle).executeMany(sql, rows, transaction);
  }

  async batch(
    handle: number,
    statements: readonly SqlStatement[],
    transaction?: number,
  ): Promise<SqlChange[]> {
    return this.find(handle).batch(statements, transaction);
  }

  async begin(handle: number): Promise<number> {
    return this.find(handle).begin();
  }

  async commit(handle: number, transaction: number): Promise<void> {
    await this.find(handle).commit(transaction);
  }

  async rollback(handle: number, transaction: number): Promise<void> {
    // An unknown handle is passed over here, where commit would throw DATABASE_CLOSED, so a
    // rollback after a close does no harm.
    await this.openings.get(handle)?.database.rollback(transaction);
  }

  async exists(name: string): Promise<boolean> {
    return fileExists(await this.places.find(name));
  }

  delete(name: string): Promise<void> {
    return this.file(name, async (path) => {
      await this.closeAll((opening) => opening.path === path);
      await deleteDatabaseFiles(path);
    });
  }

  setAside(name: string): Promise<string | undefined> {
    return this.file(name, async (path) => {
      // A missing file is ruled out first, because SQLite would create an empty one on opening. A
      // sound file gives undefined as well and keeps its openings.
      if (!(await fileExists(path)) || !(await this.isDamaged(name))) return undefined;
      await this.closeAll((opening) => opening.path === path);
      const newPath = damagedCopyOf(path);
      await renameDatabaseFiles(path, newPath);
      console.error(`The database ${path} was damaged; it is kept as ${newPath}`);
      return newPath;
    });
  }

  private async file<T>(name: string, work: (path: string) => Promise<T>): Promise<T> {
    const path = await this.places.find(name);
    // Checked after the lookup, with no await before the work joins the set, so close either waits
    // for this work or it never starts.
    if (this.hasEnded) throw closedError(path);
    const filing = work(path);
    this.filing.add(filing);
    try {
      return await filing;
    } finally {
      this.filing.delete(filing);
    }
  }

  private async isDamaged(name: string): Promise<boolean> {
    let handle: number | undefined;
    try {
      handle = await this.open(name);
      // The quick check doesn't see an index that differs from its table, which fails later writes.
      const [row] = await this.query(handle, { sql: 'PRAGMA integrity_check(1)' });
      // A sound database answers with one row that says "ok"; any other text, or no row, counts as
      // damage.
      return row?.integrity_check !== 'ok';
    } catch (error) {
      // Other failures, such as DATABASE_BUSY, say nothing about damage and go to the caller, so
      // the file keeps its name.
      if (isHostFailure(error, 'DATABASE_DAMAGED')) return true;
      throw error;
    } finally {
      if (handle !== undefined) await this.closeHandle(handle);
    }
  }

  private find(handle: number): DatabaseHandle {
    const opening = this.openings.get(handle);
    if (!opening) throw new HostError('DATABASE_CLOSED', 'The database is closed');
    return opening.database;
  }

  private async closeHandle(handle: number): Promise<void> {
    const opening = this.openings.get(handle);
    // Taken out before the wait, so later calls fail with DATABASE_CLOSED and a second close finds
    // nothing to do.
    this.openings.delete(handle);
    await opening?.database.close();
  }

  private async closeAll(matches: (opening: Opening) => boolean): Promise<void> {
    const handles = [...this.openings].filter(([, opening]) => matches(opening));
    // One failed close rejects the whole, and the caller then leaves the files as they are.
    await Promise.all(handles.map(([handle]) => this.closeHandle(handle)));
  }
}
