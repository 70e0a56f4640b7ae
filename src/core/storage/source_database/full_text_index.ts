import type { Database } from '../../../platform/database/database.ts';
import { readText } from '../../../platform/database/row_readers.ts';
import type { SqlSession } from '../../../platform/database/sql_session.ts';
import type { SqlStatement } from '../../../platform/host/databases.ts';
import { rowPieces } from '../row_pieces.ts';

export interface FullTextDefinition {
  /** Has a column `source_id`, and is written by many hands. */
  readonly table: string;
  /** Whose words are searched. */
  readonly column: string;
  readonly index: string;
  /** What the log says, as each database has always said it. */
  readonly log: {
    readonly ready: string;
    readonly probeFailed: string;
    readonly unusable: string;
    readonly dropFailed: string;
    /** Followed by what came of the repair; not every database tells it. */
    readonly repair?: string;
    readonly createFailed: string;
    readonly rebuildFailed: string;
    readonly triggersRemain: string;
  };
}

/** All rows of a source, or some of them. */
export interface SourceRows {
  readonly sourceId: string;
  /** Both are SQL conditions that take no value. */
  readonly part?: string;
  readonly piece?: string;
}

/** For a condition on rows; it takes the source's id as its value. */
export function clauseFor({ part = 'TRUE', piece }: SourceRows): string {
  // A piece is found by its place in the file.
  return piece ? `+source_id = ? AND ${part} AND ${piece}` : `source_id = ? AND ${part}`;
}

/**
 * The words of one column, in an index that triggers keep in step with its table. All three triggers
 * are there exactly when the index is in step: whoever finds one missing rebuilds it.
 */
export class FullTextIndex {
  readonly table: string;
  private readonly name: string;
  private readonly columns: string;
  private readonly triggers: Readonly<Record<string, string>>;

  constructor(private readonly definition: FullTextDefinition) {
    const { table, column, index } = definition;
    this.table = table;
    this.name = index;
    this.columns = `rowid, ${column}`;
    const forget = `INSERT INTO ${index}(${index}, ${this.columns}) VALUES ('delete', old.rowid, old.${column});`;
    const learn = `INSERT INTO ${index}(${this.columns}) VALUES (new.rowid, new.${column});`;
    this.triggers = {
      [`${index}_ai`]: `AFTER INSERT ON ${table} BEGIN ${learn} END`,
      [`${index}_ad`]: `AFTER DELETE ON ${table} BEGIN ${forget} END`,
      [`${index}_au`]: `AFTER UPDATE ON ${table}
        WHEN new.rowid <> old.rowid OR new.${column} IS NOT old.${column} BEGIN ${forget} ${learn} END`,
    };
  }

  /** For a condition on the table's rows; it takes the words to find as its value. */
  get matchClause(): string {
    return `rowid IN (SELECT rowid FROM ${this.name} WHERE ${this.name} MATCH ?)`;
  }

  /** Cuts rows into pieces, to be changed one by one. */
  async piecesOf(session: SqlSession, rows: SourceRows): Promise<SourceRows[]> {
    const pieces = await rowPieces(session, this.table, clauseFor(rows), [rows.sourceId]);
    return pieces.map((piece) => ({ ...rows, piece }));
  }

  async exists(session: SqlSession): Promise<boolean> {
    return (await this.findParts(session)).hasIndex;
  }

  /** Where it can't be created the table works without it. */
  async create(session: SqlSession, backfill: boolean): Promise<boolean> {
    const { table, column } = this.definition;
    try {
      await session.batch([
        {
          sql: `CREATE VIRTUAL TABLE IF NOT EXISTS ${this.name} USING fts5(${column}, content='${table}', content_rowid='rowid')`,
        },
        ...this.triggerCreations(),
        ...(backfill ? this.rebuilding() : []),
      ]);
      this.log(`${this.definition.log.ready} (backfill=${backfill})`);
      return true;
    } catch (error) {
      this.log(this.definition.log.createFailed, error);
      return false;
    }
  }

  /** Whether words can be searched. It first mends what a crash or an earlier version left. */
  async check(database: Database): Promise<boolean> {
    const { hasIndex, triggerCount } = await this.findParts(database);
    if (!hasIndex && triggerCount === 0) return false;
    if (this.isWhole({ hasIndex, triggerCount }) && (await this.answers(database))) return true;
    try {
      return await database.transaction((transaction) => this.mend(transaction));
    } catch (error) {
      this.log(this.definition.log.createFailed, error);
      return false;
    }
  }

  /** Reads all rows anew. Where that fails, the table stays writable and words are not searched. */
  async rebuild(transaction: SqlSession): Promise<boolean> {
    if (await this.create(transaction, false)) {
      try {
        await transaction.batch(this.rebuilding());
        if (await this.answers(transaction)) return true;
      } catch (error) {
        this.log(this.definition.log.rebuildFailed, error);
      }
    }
    await this.dropTriggers(transaction);
    return false;
  }

  /**
   * Lets the work change rows, whose words the triggers bring to the index; one that is out of step, or not to be
   * trusted, is built anew afterwards. Answers whether words can be searched.
   */
  async follow(
    transaction: SqlSession,
    work: () => Promise<void>,
    isTrusted = true,
  ): Promise<boolean> {
    if (isTrusted && this.isWhole(await this.findParts(transaction))) {
      // Those of earlier versions also write words that stay the same.
      await transaction.batch([...this.triggerDrops(), ...this.triggerCreations()]);
      await work();
      return true;
    }
    await this.abandon(transaction);
    await work();
    return this.rebuild(transaction);
  }

  /** Until it is built anew, no row reaches the index. */
  async abandon(transaction: SqlSession): Promise<void> {
    await transaction.batch(this.triggerDrops());
  }

  private async mend(transaction: SqlSession): Promise<boolean> {
    // Looked at again: until it had the lock, another connection may have mended it.
    const parts = await this.findParts(transaction);
    if (!parts.hasIndex) {
      await this.dropTriggers(transaction);
      return false;
    }
    if (await this.answers(transaction)) {
      return this.isWhole(parts) || this.rebuild(transaction);
    }
    this.log(this.definition.log.unusable);
    try {
      await transaction.execute(`DROP TABLE IF EXISTS ${this.name}`);
    } catch (error) {
      this.log(this.definition.log.dropFailed, error);
    }
    const isMended = await this.rebuild(transaction);
    const { repair } = this.definition.log;
    if (repair) this.log(`${repair} ${isMended ? 'succeeded' : 'failed (using LIKE)'}`);
    return isMended;
  }

  private async answers(session: SqlSession): Promise<boolean> {
    try {
      await session.query(`SELECT rowid FROM ${this.name} WHERE ${this.name} MATCH ? LIMIT 1`, [
        'a*',
      ]);
      return true;
    } catch (error) {
      this.log(this.definition.log.probeFailed, error);
      return false;
    }
  }

  private async dropTriggers(transaction: SqlSession): Promise<void> {
    try {
      await transaction.batch(this.triggerDrops());
    } catch (error) {
      this.log(this.definition.log.triggersRemain, error);
    }
  }

  private async findParts(session: SqlSession): Promise<Parts> {
    const names = [this.name, ...Object.keys(this.triggers)];
    const rows = await session.query(
      'SELECT name FROM sqlite_master WHERE name IN (?, ?, ?, ?)',
      names,
    );
    const hasIndex = rows.some((row) => readText(row, 'name') === this.name);
    return { hasIndex, triggerCount: rows.length - (hasIndex ? 1 : 0) };
  }

  private isWhole({ hasIndex, triggerCount }: Parts): boolean {
    return hasIndex && triggerCount === Object.keys(this.triggers).length;
  }

  private rebuilding(): SqlStatement[] {
    return [{ sql: `INSERT INTO ${this.name}(${this.name}) VALUES('rebuild')` }];
  }

  private triggerCreations(): SqlStatement[] {
    return Object.entries(this.triggers).map(([name, definition]) => ({
      sql: `CREATE TRIGGER IF NOT EXISTS ${name} ${definition}`,
    }));
  }

  private triggerDrops(): SqlStatement[] {
    return Object.keys(this.triggers).map((name) => ({ sql: `DROP TRIGGER IF EXISTS ${name}` }));
  }

  private log(text: string, ...details: unknown[]): void {
    console.log(`[Orvy][sqlite] ${text}`, ...details);
  }
}

interface Parts {
  readonly hasIndex: boolean;
  readonly triggerCount: number;
}
