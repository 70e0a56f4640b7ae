import { existsSync } from 'node:fs';
import type {
  SqlChange,
  SqlRow,
  SqlStatement,
  SqlValue,
} from '../../src/platform/host/databases.ts';
import { HostError } from '../../src/platform/host/errors.ts';
import { withReserve } from '../files/reserve.ts';
import { SqliteConnection } from './sqlite_connection.ts';
import { closedError } from './sqlite_error.ts';

export const IN_MEMORY = ':memory:';
/** What the handles of a file share lies beside it: without room for that nobody can even read. */
const SHARED_MEMORY_BYTES = 32 * 1024;

/** One opening of a database file, in this thread or in another. */
export interface DatabaseHandle {
  open(): Promise<void>;
  close(): Promise<void>;
  query(statement: SqlStatement, transaction?: number): Promise<SqlRow[]>;
  execute(statement: SqlStatement, transaction?: number): Promise<SqlChange>;
  executeMany(
    sql: string,
    rows: readonly (readonly SqlValue[])[],
    transaction?: number,
  ): Promise<SqlChange>;
  batch(statements: readonly SqlStatement[], transaction?: number): Promise<SqlChange[]>;
  begin(): Promise<number>;
  commit(transaction: number): Promise<void>;
  rollback(transaction: number): Promise<void>;
}

/** Runs its statements in this thread; while a transaction is open, those of others wait. */
export class LocalDatabaseHandle implements DatabaseHandle {
  private connection?: SqliteConnection;
  private transaction?: number;
  private lastTransaction = 0;
  private closing = false;
  private readonly waiting: (() => void)[] = [];

  constructor(private readonly path: string) {}

  async open(): Promise<void> {
    await this.withRoom(() => {
      if (this.closing) throw closedError(this.path);
      this.connection = new SqliteConnection(this.path);
    });
  }

  async close(): Promise<void> {
    this.closing = true;
    try {
      if (this.transaction !== undefined) await this.rollback(this.transaction);
    } finally {
      const { connection } = this;
      this.connection = undefined;
      // The last one to close a file gives its room back.
      await this.withRoom(() => connection?.close());
    }
  }

  query(statement: SqlStatement, transaction?: number): Promise<SqlRow[]> {
    return this.run((connection) => connection.query(statement), transaction);
  }

  execute(statement: SqlStatement, transaction?: number): Promise<SqlChange> {
    return this.run((connection) => connection.execute(statement), transaction);
  }

  executeMany(
    sql: string,
    rows: readonly (readonly SqlValue[])[],
    transaction?: number,
  ): Promise<SqlChange> {
    return this.run((connection) => connection.executeMany(sql, rows), transaction);
  }

  batch(statements: readonly SqlStatement[], transaction?: number): Promise<SqlChange[]> {
    return this.run((connection) => connection.batch(statements), transaction);
  }

  begin(): Promise<number> {
    return this.run((connection) => {
      // Nobody could end it any more, and the statements behind it would never run.
      if (this.closing) throw closedError(this.path);
      connection.begin();
      this.transaction = ++this.lastTransaction;
      return this.transaction;
    });
  }

  commit(transaction: number): Promise<void> {
    return this.run((connection) => connection.commit(), transaction);
  }

  async rollback(transaction: number): Promise<void> {
    if (transaction !== this.transaction) return;
    await this.run((connection) => connection.rollback(), transaction);
  }

  private async withRoom<T>(work: () => T): Promise<T> {
    if (this.path === IN_MEMORY) return work();
    // Twice what it takes, since others may be faster; but not the room that they gave up for theirs.
    const reserve = () => SHARED_MEMORY_BYTES * (existsSync(`${this.path}-shm`) ? 1 : 2);
    return withReserve(this.path, reserve, async () => work());
  }

  private run<T>(work: (connection: SqliteConnection) => T, transaction?: number): Promise<T> {
    return new Promise((resolve, reject) => {
      const attempt = (): void => {
        try {
          if (!this.connection) throw closedError(this.path);
          resolve(work(this.connection));
        } catch (error) {
          reject(error);
        }
      };
      if (transaction === undefined) {
        if (this.transaction === undefined) attempt();
        else this.waiting.push(attempt);
      } else if (transaction === this.transaction) {
        attempt();
        // Besides commit and rollback, SQLite ends a transaction by itself when the disk is full.
        if (!this.connection?.inTransaction) this.endTransaction();
      } else {
        reject(new HostError('TRANSACTION_ENDED', 'The transaction has ended'));
      }
    });
  }

  private endTransaction(): void {
    this.transaction = undefined;
    while (this.transaction === undefined) {
      const next = this.waiting.shift();
      if (!next) return;
      next();
    }
  }
}
