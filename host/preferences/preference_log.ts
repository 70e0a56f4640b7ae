import { constants, open, readFile, rm, truncate } from 'node:fs/promises';
import { isHostFailure } from '../../src/platform/host/errors.ts';
import type { PreferenceValue } from '../../src/platform/host/preferences.ts';
import { damagedCopyOf } from '../files/damaged_copies.ts';
import { explained, unlessMissing } from '../files/file_error.ts';
import { keepPrivate } from '../files/keep_private.ts';
import { replaceFile } from '../files/replace_file.ts';
import { withReserve } from '../files/reserve.ts';
import { formatLines, readLines } from './preference_lines.ts';

/** Old values may hold passwords, and go soon; but not one by one. */
const TIDY_AFTER_MS = 5000;
/** Changes take little, but one comes after the other. */
const RESERVE_BYTES = 64 * 1024;

interface Gathering {
  readonly changes: Map<string, PreferenceValue | undefined>;
  readonly saved: Promise<void>;
}

/**
 * Preferences as a file to which changes are added: each costs its own size, and a crash can only break
 * off the last line. Changes that come while a write is under way go into the next one together.
 */
export class PreferenceLog {
  private gathering: Gathering | undefined;
  private last: Promise<void> = Promise.resolve();
  private tidying: NodeJS.Timeout | undefined;
  private isDamageUntold = false;
  /** What the copy holds may be missing in the file. */
  private isDamaged = false;

  private constructor(
    private readonly path: string,
    readonly values: Map<string, PreferenceValue>,
    private size: number,
    private lineCount: number,
  ) {}

  static async open(path: string): Promise<PreferenceLog> {
    keepPrivate(path);
    const content = (await unlessMissing(path, () => readFile(path))) ?? Buffer.alloc(0);
    const copy = await readFile(copyOf(path)).catch(() => undefined);
    const read = readLines(content);
    // Since the copy was written, the file has only grown.
    const isDamaged = read.damaged || (copy !== undefined && content.length < copy.length);
    const { values, wholeBytes, lineCount } =
      isDamaged && copy ? readLines(content, readLines(copy).values) : read;
    const log = new PreferenceLog(path, values, wholeBytes, lineCount);
    if (isDamaged) await log.replaceDamaged(content);
    else if (!copy && values.size > 0) {
      await log.keepCopy(formatLines(values)).catch(() => undefined); // the file is whole without it
    }
    log.tidy();
    return log;
  }

  change(key: string, value: PreferenceValue | undefined): Promise<void> {
    this.gathering ??= this.gather();
    this.gathering.changes.set(key, value);
    return this.gathering.saved;
  }

  takeDamage(): boolean {
    const isNews = this.isDamageUntold;
    this.isDamageUntold = false;
    return isNews;
  }

  /** Ends when all that was asked so far is done. */
  async close(): Promise<void> {
    clearTimeout(this.tidying);
    this.tidy();
    await this.last;
  }

  private gather(): Gathering {
    const changes = new Map<string, PreferenceValue | undefined>();
    const saved = this.last.then(() => {
      this.gathering = undefined;
      return this.append(changes);
    });
    this.last = saved.catch(() => undefined); // whoever asked for the change hears of it
    return { changes, saved };
  }

  private async append(changes: Gathering['changes']): Promise<void> {
    // An empty line is damage, too: without it a file that was cut short would pass for whole as soon as
    // it is longer than its copy.
    const lines = Buffer.from((this.isDamaged ? '\n' : '') + formatLines(changes));
    await withReserve(this.path, RESERVE_BYTES, () =>
      explained(this.path, () => appendAt(this.path, this.size, lines)),
    );
    this.size += lines.length;
    this.lineCount += changes.size;
    for (const [key, value] of changes) {
      if (value === undefined) this.values.delete(key);
      else this.values.set(key, value);
    }
    this.tidySoon();
  }

  private get holdsOldValues(): boolean {
    return this.isDamaged || this.lineCount > this.values.size;
  }

  private tidySoon(): void {
    if (this.tidying || !this.holdsOldValues) return;
    this.tidying = setTimeout(() => this.tidy(), TIDY_AFTER_MS).unref();
  }

  /** Leaves out what was removed or replaced since. */
  private tidy(): void {
    this.tidying = undefined;
    this.last = this.last
      .then(() => (this.holdsOldValues ? this.rewrite() : undefined))
      .catch(() => undefined); // the long file is as good; a full disk may have room later
  }

  /** The copy first: a file that is shorter than its copy has been cut. */
  private async rewrite(): Promise<void> {
    const lines = Buffer.from(formatLines(this.values));
    await this.keepCopy(lines);
    await this.replace(this.path, lines);
    this.size = lines.length;
    this.lineCount = this.values.size;
    this.isDamaged = false;
  }

  /** For the day on which the file is damaged. */
  private async keepCopy(lines: Buffer | string): Promise<void> {
    const copy = copyOf(this.path);
    await this.replace(copy, lines).catch((error: unknown) => {
      // The old one is all there is of some values, or it would bring back what was removed since.
      if (this.isDamaged) throw error;
      return rm(copy, { force: true, recursive: true });
    });
  }

  private replace(path: string, content: Buffer | string): Promise<void> {
    return withReserve(this.path, RESERVE_BYTES, () =>
      explained(path, () => replaceFile(path, content)),
    );
  }

  private async replaceDamaged(content: Buffer): Promise<void> {
    this.isDamageUntold = true;
    this.isDamaged = true;
    const kept = damagedCopyOf(this.path);
    try {
      if (content.length > 0) await this.replace(kept, content);
      await this.rewrite();
    } catch (error) {
      await rm(kept, { force: true });
      if (!isHostFailure(error, 'DISK_FULL')) throw error;
      // What can be read is in use all the same; the file is mended when there is room.
      console.error('The preferences are damaged, and the disk is too full to mend them.');
      return;
    }
    console.error(
      `The preferences were damaged. ${this.values.size} of them could be read and are used` +
        (content.length > 0 ? `; the damaged file is kept as ${kept}` : ''),
    );
  }
}

function copyOf(path: string): string {
  return `${path}.copy`;
}

async function appendAt(path: string, size: number, lines: Buffer): Promise<void> {
  // What an earlier write left unfinished must not become the start of this line. It is cut off by
  // path: Windows lets nobody cut a file that is open for appending.
  if (size > 0) await truncate(path, size);
  // A file that somebody deleted meanwhile must not come back with a hole.
  const file = await open(path, size > 0 ? constants.O_WRONLY | constants.O_APPEND : 'w', 0o600);
  try {
    await file.appendFile(lines);
    await file.datasync();
  } catch (error) {
    await truncate(path, size).catch(() => undefined); // the next write cuts it off
    throw error;
  } finally {
    await file.close();
  }
}
