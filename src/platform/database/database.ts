import type { HostDatabases } from '../host/databases.ts';
import { DatabaseLink, LinkedSession, type SqlSession } from './sql_session.ts';

/** An open SQLite file. */
export class Database extends LinkedSession {
  constructor(databases: HostDatabases, handle: number, onDamaged?: () => void) {
    super(new DatabaseLink(databases, handle, onDamaged));
  }

  /** False once it is closed or its host has gone: then only a new opening helps. */
  get isOpen(): boolean {
    return this.link.isOpen;
  }

  /**
   * Keeps all that the work does, or nothing when it fails. Inside, only the given session may be
   * awaited: statements on the database itself wait for the transaction's end.
   */
  async transaction<T>(work: (transaction: SqlSession) => Promise<T>): Promise<T> {
    const id = await this.link.run((databases, handle) => databases.begin(handle));
    try {
      const result = await work(new LinkedSession(this.link, id));
      await this.link.run((databases, handle) => databases.commit(handle, id));
      return result;
    } catch (error) {
      // What went wrong first is what the caller needs to know.
      await this.link
        .run((databases, handle) => databases.rollback(handle, id))
        .catch(() => undefined);
      throw error;
    }
  }

  async close(): Promise<void> {
    this.link.isOpen = false;
    await this.link.run((databases, handle) => databases.close(handle));
  }
}
