import Sqlite from 'better-sqlite3';
import type {
  SqlChange,
  SqlRow,
  SqlStatement,
  SqlValue,
} from '../../src/platform/host/databases.ts';
import { keepPrivate } from '../files/keep_private.ts';
import { databaseError } from './sqlite_error.ts';

const BUSY_LIMIT_MS = 5000;
const MAX_CACHED_STATEMENTS = 200;

type Prepared = Sqlite.Statement<unknown[], SqlRow>;

/** One SQLite connection, used in the thread it was made in. */
export class SqliteConnection {
  private readonly database: Sqlite.Database;
  private readonly statements = new Map<string, Prepared>();

  constructor(private readonly path: string) {
    this.database = this.guard(() => new Sqlite(path, { timeout: BUSY_LIMIT_MS }));
    // What SQLite puts beside the file gets the same rights.
    if (!this.database.memory) keepPrivate(path);
    try {
      // SQLite opens anything; only the first read shows whether it is a database.
      this.query({ sql: 'SELECT 1 FROM sqlite_master LIMIT 1' });
    } catch (error) {
      this.database.close();
      throw error;
    }
  }

  get inTransaction(): boolean {
    return this.database.inTransaction;
  }

  query({ sql, values = [] }: SqlStatement): SqlRow[] {
    return this.guard(() => {
      const prepared = this.prepare(sql);
      if (prepared.reader) return prepared.all(bindable(values));
      prepared.run(bindable(values));
      return [];
    });
  }

  execute({ sql, values = [] }: SqlStatement): SqlChange {
    return this.guard(() => this.run(this.prepare(sql), values));
  }

  executeMany(sql: string, rows: readonly (readonly SqlValue[])[]): SqlChange {
    return this.atomically(() => {
      const prepared = this.prepare(sql);
      let changes = 0;
      let lastInsertId = 0;
      for (const row of rows) {
        const change = this.run(prepared, row);
        changes += change.changes;
        lastInsertId = change.lastInsertId;
      }
      return { changes, lastInsertId };
    });
  }

  batch(statements: readonly SqlStatement[]): SqlChange[] {
    return this.atomically(() =>
      statements.map(({ sql, values = [] }) => this.run(this.prepare(sql), values)),
    );
  }

  begin(): void {
    this.execute({ sql: 'BEGIN IMMEDIATE' });
  }

  commit(): void {
    this.execute({ sql: 'COMMIT' });
  }

  rollback(): void {
    this.execute({ sql: 'ROLLBACK' });
  }

  /** Rolls back what is open. */
  close(): void {
    this.guard(() => this.database.close());
  }

  private run(prepared: Prepared, values: readonly SqlValue[]): SqlChange {
    if (prepared.reader) {
      const rows = prepared.all(bindable(values));
      return { changes: prepared.readonly ? 0 : rows.length, lastInsertId: 0 };
    }
    const { changes, lastInsertRowid } = prepared.run(bindable(values));
    return { changes, lastInsertId: Number(lastInsertRowid) };
  }

  /** In a transaction of its own, or as a part of the open one that can be undone alone. */
  private atomically<T>(work: () => T): T {
    return this.guard(() => this.database.transaction(work).immediate());
  }

  private prepare(sql: string): Prepared {
    const known = this.statements.get(sql);
    if (known) return known;
    const prepared = this.database.prepare<unknown[], SqlRow>(sql);
    const [oldest] = this.statements.keys();
    if (oldest !== undefined && this.statements.size >= MAX_CACHED_STATEMENTS) {
      this.statements.delete(oldest);
    }
    this.statements.set(sql, prepared);
    return prepared;
  }

  private guard<T>(work: () => T): T {
    try {
      return work();
    } catch (error) {
      throw databaseError(error, this.path);
    }
  }
}

/** The binding writes every number as a decimal one, 5 into a text column as "5.0"; not so a bigint. */
function bindable(values: readonly SqlValue[]): readonly (SqlValue | bigint)[] {
  let bound: (SqlValue | bigint)[] | undefined;
  for (let index = 0; index < values.length; index++) {
    const value = values[index];
    if (typeof value !== 'number' || !Number.isSafeInteger(value)) continue;
    bound ??= values.slice();
    bound[index] = BigInt(value);
  }
  return bound ?? values;
}
