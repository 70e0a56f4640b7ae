import { constants, existsSync } from 'node:fs';
import { mkdir, open, readFile, stat, truncate } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import Database from 'better-sqlite3';
import { isHostFailure } from '../../src/platform/host/errors.ts';
import { explained, unlessMissing } from '../files/file_error.ts';
import { renameFile } from '../files/held_files.ts';
import { keepPrivate } from '../files/keep_private.ts';
import type { DoorAddress } from './door.ts';

const LOCK_FILE = 'host.lock';
const OWNER_FILE = 'host.json';
/** Kept between the starts, so that the next one has room for its own on a full disk. */
const SPARE_FILE = 'host.json.new';

/** Who runs on a data folder and how to reach it. */
interface FolderOwner extends DoorAddress {
  readonly pid: number;
  /** Missing in earlier versions. */
  readonly build?: string;
}

/** Makes sure that a data folder has one host. */
export class FolderLock {
  private constructor(
    private readonly folder: string,
    private readonly lock: Database.Database,
  ) {}

  /** Nothing when another host has the folder. */
  static async take(folder: string): Promise<FolderLock | undefined> {
    await createFolder(folder);
    const lock = await lockFile(join(folder, LOCK_FILE));
    if (!lock) return undefined;
    // What a killed host left behind leads nowhere.
    await hideOwner(folder);
    return new FolderLock(folder, lock);
  }

  /** Leads a second start here. Where the disk has no room for that, only the second one fails. */
  async publish(owner: FolderOwner): Promise<void> {
    const spare = join(this.folder, SPARE_FILE);
    try {
      await explained(spare, async () => {
        await overwrite(spare, JSON.stringify(owner));
        await renameFile(spare, join(this.folder, OWNER_FILE));
      });
    } catch (error) {
      if (!isHostFailure(error, 'DISK_FULL')) throw error;
    }
  }

  async release(): Promise<void> {
    if (!this.lock.open) return;
    await hideOwner(this.folder);
    this.lock.close();
  }
}

async function hideOwner(folder: string): Promise<void> {
  const file = join(folder, OWNER_FILE);
  await unlessMissing(file, () => renameFile(file, join(folder, SPARE_FILE)));
}

/** In the room that the file has. Emptied first, it would give that away. */
async function overwrite(path: string, text: string): Promise<void> {
  const file = await open(path, constants.O_WRONLY | constants.O_CREAT, 0o600);
  try {
    await file.writeFile(text);
    await file.truncate(Buffer.byteLength(text));
  } finally {
    await file.close();
  }
}

/** Node's own way to create a folder with its parents never ends in a place that takes none. */
async function createFolder(folder: string): Promise<void> {
  try {
    await mkdir(folder, { mode: 0o700 });
  } catch (error) {
    const { code } = error as NodeJS.ErrnoException;
    if (code === 'EEXIST' && (await stat(folder)).isDirectory()) return;
    const parent = dirname(folder);
    // On Windows a missing disk is its own parent.
    if (code !== 'ENOENT' || parent === folder || existsSync(parent)) throw error;
    await createFolder(parent);
    await createFolder(folder);
  }
}

/** The system itself drops SQLite's lock when a process dies, however it dies. */
async function lockFile(path: string): Promise<Database.Database | undefined> {
  const lock = new Database(path, { timeout: 0 });
  keepPrivate(path);
  try {
    // A journal on the disk would need room there.
    lock.exec('PRAGMA journal_mode = MEMORY; BEGIN EXCLUSIVE');
    return lock;
  } catch (error) {
    lock.close();
    const { code } = error as { code?: string };
    if (code === 'SQLITE_BUSY') return undefined;
    if (code !== 'SQLITE_NOTADB') throw error;
  }
  // Damaged, but it never held anything. Emptied and not replaced, it stays the same lock for all.
  await truncate(path);
  return lockFile(path);
}

/** What the running host wrote about itself, if it got that far. */
export async function readOwner(folder: string): Promise<FolderOwner | undefined> {
  try {
    const owner: unknown = JSON.parse(await readFile(join(folder, OWNER_FILE), 'utf8'));
    return isOwner(owner) ? owner : undefined;
  } catch {
    return undefined; // Not written yet, or the host is just ending.
  }
}

function isOwner(value: unknown): value is FolderOwner {
  const { pid, port, key } = (value ?? {}) as Partial<Record<keyof FolderOwner, unknown>>;
  return typeof pid === 'number' && typeof port === 'number' && typeof key === 'string';
}
