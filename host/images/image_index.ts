import { readFile } from 'node:fs/promises';
import { replaceFile } from '../files/replace_file.ts';

interface ImageEntry {
  readonly fetchedAt: number;
  readonly usedAt: number;
}

/** Each view of a picture changes the file, which is written whole; flash is slow, and wears out. */
const WRITE_DELAY_MS = 30_000;

/** Which pictures the folder holds, in a JSON file beside it. Losing it only costs downloads. */
export class ImageIndex {
  private timer: NodeJS.Timeout | undefined;
  private writing = Promise.resolve();

  private constructor(
    private readonly path: string,
    private readonly entries: Map<string, ImageEntry>,
  ) {}

  static async open(path: string): Promise<ImageIndex> {
    return new ImageIndex(path, new Map(await readEntries(path)));
  }

  get names(): string[] {
    return [...this.entries.keys()];
  }

  get(name: string): ImageEntry | undefined {
    return this.entries.get(name);
  }

  set(name: string, entry: ImageEntry): void {
    this.entries.set(name, entry);
    this.writeSoon();
  }

  delete(name: string): void {
    this.entries.delete(name);
    this.writeSoon();
  }

  /** Names beyond the maximum, those unused for the longest time first. */
  surplus(maxEntries: number): string[] {
    const count = this.entries.size - maxEntries;
    if (count <= 0) return [];
    const byUse = [...this.entries].toSorted(([, a], [, b]) => a.usedAt - b.usedAt);
    return byUse.slice(0, count).map(([name]) => name);
  }

  async close(): Promise<void> {
    if (this.timer) this.writeNow();
    await this.writing;
  }

  private writeSoon(): void {
    this.timer ??= setTimeout(() => this.writeNow(), WRITE_DELAY_MS).unref();
  }

  private writeNow(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
    const text = JSON.stringify(Object.fromEntries(this.entries));
    // On a full disk the pictures are fetched again next time.
    this.writing = replaceFile(this.path, text).catch(() => {});
  }
}

async function readEntries(path: string): Promise<[string, ImageEntry][]> {
  try {
    const value: unknown = JSON.parse(await readFile(path, 'utf8'));
    return Object.entries(value ?? {}).filter((entry): entry is [string, ImageEntry] =>
      isEntry(entry[1]),
    );
  } catch {
    return [];
  }
}

function isEntry(value: unknown): value is ImageEntry {
  const { fetchedAt, usedAt } = (value ?? {}) as Partial<Record<keyof ImageEntry, unknown>>;
  return typeof fetchedAt === 'number' && typeof usedAt === 'number';
}
