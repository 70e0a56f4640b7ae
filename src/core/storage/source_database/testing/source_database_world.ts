/*
 * Gives tests a temporary folder in which source databases work on real files, and helpers that
 * look into them. A test may first leave an older file there, then opens databases through
 * `access`, which shares that folder and the same database host; `end` comes last, because it
 * closes the host and deletes the folder.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createDatabases } from '../../../../../host/databases/databases.ts';
import { createFiles } from '../../../../../host/files/files.ts';
import { openDatabase } from '../../../../platform/database/open_database.ts';
import { readNumber } from '../../../../platform/database/row_readers.ts';
import type { SqlSession } from '../../../../platform/database/sql_session.ts';
import type { SourceDatabase, SourceDatabaseAccess } from '../source_database.ts';

export interface SourceDatabaseWorld {
  readonly folder: string;
  readonly access: SourceDatabaseAccess;
  /** A file as an earlier version of the app left it. */
  leaveFile(fileName: string, version: number, statements: readonly string[]): Promise<void>;
  end(): Promise<void>;
}

/** Databases of sources over real files. */
export async function createSourceDatabaseWorld(): Promise<SourceDatabaseWorld> {
  const folder = await mkdtemp(join(tmpdir(), 'orvy-sources-'));
  const folders = { support: folder, temporary: folder };
  const databases = await createDatabases(folders);
  const files = await createFiles(folders);
  return {
    folder,
    access: { host: { databases, files }, supportPath: async () => folder },
    async leaveFile(fileName, version, statements) {
      const database = await openDatabase(
        { databases },
        {
          path: join(folder, fileName),
          version,
          // The statements run inside the creation step, so the file gets exactly the tables and
          // rows that they make, under the given version.
          async create(transaction) {
            for (const sql of statements) await transaction.execute(sql);
          },
        },
      );
      await database.close();
    },
    async end() {
      // Closing comes first, so that no open handle still holds a file in the folder being
      // removed.
      await databases.close();
      await rm(folder, { recursive: true });
    },
  };
}

/** Fails unless the full-text index says of every row exactly what the row says. */
export async function checkIndex(source: SourceDatabase, index: string): Promise<void> {
  const database = await source.open();
  // With rank 1, FTS5 also compares the index with its content table; without it, an
  // external-content index would only be checked against itself.
  await database.execute(`INSERT INTO ${index}(${index}, rank) VALUES('integrity-check', 1)`);
}

export async function countRows(session: SqlSession, from: string): Promise<number> {
  const [row] = await session.query(`SELECT COUNT(*) AS count FROM ${from}`);
  return (row && readNumber(row, 'count')) ?? 0;
}
