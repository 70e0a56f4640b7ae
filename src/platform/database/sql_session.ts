import type {
  HostDatabases,
  SqlChange,
  SqlRow,
  SqlStatement,
  SqlValue,
} from '../host/databases.ts';
import { isHostFailure } from '../host/errors.ts';

/** What statements run on: a database, or one transaction of it. */
export interface SqlSession {
  query(sql: string, values?: readonly SqlValue[]): Promise<SqlRow[]>;
  execute(sql: string, values?: readonly SqlValue[]): Promise<SqlChange>;
  /** Runs one statement for every row of values, all or none: the fast way to write many rows. */
  executeMany(sql: string, rows: readonly (readonly SqlValue[])[]): Promise<SqlChange>;
  /** All statements or none. */
  batch(statements: readonly SqlStatement[]): Promise<SqlChange[]>;
}

/** A handle of the host, shared by a database and its transactions. */
export class DatabaseLink {
  isOpen = true;

  constructor(
    readonly databases: HostDatabases,
    readonly handle: number,
    private readonly onDamaged?: () => void,
  ) {}

  /** Notices when the host has no such handle any more, so that its owner opens the file again. */
  async run<T>(call: (databases: HostDatabases, handle: number) => Promise<T>): Promise<T> {
    try {
      return await call(this.databases, this.handle);
    } catch (error) {
      if (endsHandle(error)) this.isOpen = false;
      if (isHostFailure(error, 'DATABASE_DAMAGED')) this.onDamaged?.();
      throw error;
    }
  }
}

export class LinkedSession implements SqlSession {
  constructor(
    protected readonly link: DatabaseLink,
    private readonly transactionId?: number,
  ) {}

  query(sql: string, values?: readonly SqlValue[]): Promise<SqlRow[]> {
    return this.link.run((databases, handle) =>
      databases.query(handle, { sql, values }, this.transactionId),
    );
  }

  execute(sql: string, values?: readonly SqlValue[]): Promise<SqlChange> {
    return this.link.run((databases, handle) =>
      databases.execute(handle, { sql, values }, this.transactionId),
    );
  }

  executeMany(sql: string, rows: readonly (readonly SqlValue[])[]): Promise<SqlChange> {
    return this.link.run((databases, handle) =>
      databases.executeMany(handle, sql, rows, this.transactionId),
    );
  }

  batch(statements: readonly SqlStatement[]): Promise<SqlChange[]> {
    return this.link.run((databases, handle) =>
      databases.batch(handle, statements, this.transactionId),
    );
  }
}

function endsHandle(error: unknown): boolean {
  return isHostFailure(error, 'DATABASE_CLOSED') || isHostFailure(error, 'HOST_LOST');
}
