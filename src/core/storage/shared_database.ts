import type { Database } from '../../platform/database/database.ts';

/** One handle for all who use a file: opened when first needed, and again after it was closed or lost. */
export class SharedDatabase {
  private database?: Database;
  private opening?: Promise<Database>;

  constructor(private readonly openFile: () => Promise<Database>) {}

  async open(): Promise<Database> {
    if (this.database?.isOpen) return this.database;
    this.opening ??= this.openAnew();
    return this.opening;
  }

  /** The next use opens the file again. */
  async close(): Promise<void> {
    await this.opening?.catch(() => undefined);
    const { database } = this;
    this.database = undefined;
    if (database?.isOpen) await database.close();
  }

  private async openAnew(): Promise<Database> {
    try {
      this.database = await this.openFile();
      return this.database;
    } finally {
      this.opening = undefined;
    }
  }
}
