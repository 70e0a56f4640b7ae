import { constants, copyFile, open, readFile } from 'node:fs/promises';
import type { PreferenceValue } from '../../src/platform/host/preferences.ts';
import { explained, unlessMissing } from '../files/file_error.ts';
import { replaceFile } from '../files/replace_file.ts';
import { formatLines, readLines } from './preference_lines.ts';

const SPARE_BYTES = 8 * 1024 * 1024;

interface Gathering {
  readonly changes: Map<string, PreferenceValue | undefined>;
  readonly saved: Promise<void>;
}

/**
 * Preferences as a file that only grows: a change costs its own size, and a crash can only break off
 * the last line. Changes that come while a write is under way go into the next one together.
 */
export class PreferenceLog {
  private gathering: Gathering | undefined;
  private last: Promise<void> = Promise.resolve();
  private compactAbove = SPARE_BYTES;

  private constructor(
    private readonly path: string,
    readonly values: Map<string, PreferenceValue>,
    private size: number,
  ) {}

  static async open(path: string): Promise<PreferenceLog> {
    const content = (await unlessMissing(path, () => readFile(path))) ?? Buffer.alloc(0);
    const { values, wholeBytes, damaged } = readLines(content);
    const log = new PreferenceLog(path, values, wholeBytes);
    if (damaged) await log.replaceDamaged();
    return log;
  }

  change(key: string, value: PreferenceValue | undefined): Promise<void> {
    this.gathering ??= this.gather();
    this.gathering.changes.set(key, value);
    return this.gathering.saved;
  }

  /** Waits for all that was asked so far. */
  settle(): Promise<void> {
    return this.last;
  }

  private gather(): Gathering {
    const changes = new Map<string, PreferenceValue | undefined>();
    const saved = this.last.then(() => {
      this.gathering = undefined;
      return this.append(changes);
    });
    this.last = saved.then(
      () => this.compact(),
      () => undefined, // whoever asked for the change hears of it
    );
    return { changes, saved };
  }

  private async append(changes: Gathering['changes']): Promise<void> {
    const lines = Buffer.from(formatLines(changes));
    await explained(this.path, () => appendAt(this.path, this.size, lines));
    this.size += lines.length;
    for (const [key, value] of changes) {
      if (value === undefined) this.values.delete(key);
      else this.values.set(key, value);
    }
  }

  /** Leaves out what was overwritten since, once that is worth the work. */
  private async compact(): Promise<void> {
    if (this.size <= this.compactAbove) return;
    try {
      await this.rewrite();
    } catch {
      // The long file is as good; a full disk may have room later.
    }
    this.compactAbove = 2 * this.size + SPARE_BYTES;
  }

  private async rewrite(): Promise<void> {
    const lines = Buffer.from(formatLines(this.values));
    await replaceFile(this.path, lines);
    this.size = lines.length;
  }

  private async replaceDamaged(): Promise<void> {
    const kept = `${this.path}.damaged-${Date.now()}`;
    await explained(this.path, async () => {
      await copyFile(this.path, kept);
      await this.rewrite();
    });
    console.error(
      `The preferences were damaged. ${this.values.size} of them could be read and are used; ` +
        `the damaged file is kept as ${kept}`,
    );
  }
}

async function appendAt(path: string, size: number, lines: Buffer): Promise<void> {
  // A file that somebody deleted meanwhile must not come back with a hole.
  const file = await open(path, size === 0 ? 'a' : constants.O_WRONLY | constants.O_APPEND);
  try {
    // What an earlier write left unfinished must not become the start of this line.
    await file.truncate(size);
    await file.appendFile(lines);
    await file.datasync();
  } catch (error) {
    await file.truncate(size).catch(() => undefined); // the next write cuts it off
    throw error;
  } finally {
    await file.close();
  }
}
