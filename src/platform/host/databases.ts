export type SqlValue = string | number | null;
export type SqlRow = Readonly<Record<string, SqlValue>>;

export interface SqlStatement {
  readonly sql: string;
  readonly values?: readonly SqlValue[];
}

export interface SqlChange {
  readonly changes: number;
  readonly lastInsertId: number;
}

/**
 * SQLite files with full-text search. A handle runs one statement after the other; `openDatabase` in
 * platform/database is what the app works with.
 */
export interface HostDatabases {
  /** Each opening is a handle of its own, also on the same file. ":memory:" opens one without a file. */
  open(path: string): Promise<number>;
  /** Runs what was asked for before, but rolls an open transaction back. Closing twice is harmless. */
  close(handle: number): Promise<void>;
  query(handle: number, statement: SqlStatement, transaction?: number): Promise<SqlRow[]>;
  execute(handle: number, statement: SqlStatement, transaction?: number): Promise<SqlChange>;
  /** Runs one statement for every row of values, all or none: the fast way to write many rows. */
  executeMany(
    handle: number,
    sql: string,
    rows: readonly (readonly SqlValue[])[],
    transaction?: number,
  ): Promise<SqlChange>;
  /** All statements or none. */
  batch(
    handle: number,
    statements: readonly SqlStatement[],
    transaction?: number,
  ): Promise<SqlChange[]>;
  /** Takes the write lock at once and keeps the handle until the transaction ends. */
  begin(handle: number): Promise<number>;
  commit(handle: number, transaction: number): Promise<void>;
  /** Does nothing when the transaction has ended. */
  rollback(handle: number, transaction: number): Promise<void>;
  exists(path: string): Promise<boolean>;
  /** Closes the handles on the file, and deletes it with what SQLite keeps beside it. */
  delete(path: string): Promise<void>;
  /**
   * Renames a file that is damaged, so that a new one can take its place, and answers its new path.
   * A sound file stays where it is.
   */
  setAside(path: string): Promise<string | undefined>;
}
