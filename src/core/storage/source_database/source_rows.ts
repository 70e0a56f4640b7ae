import type { Database } from '../../../platform/database/database.ts';
import { readNumber } from '../../../platform/database/row_readers.ts';
import type { SqlSession } from '../../../platform/database/sql_session.ts';
import type { SqlRow } from '../../../platform/host/databases.ts';
import { isHostFailure } from '../../../platform/host/errors.ts';
import { forgetDeletedRows } from '../forget_deleted_rows.ts';
import type { SourceRows } from './full_text_index.ts';
import { INDEXED_SOURCES, type SourceDatabase } from './source_database.ts';
import { STAGED_ROWS, stagingIdPrefix, stagingSourceId } from './staging_ids.ts';
import { writePatiently } from './write_patiently.ts';
import { pieces, writeRows } from './write_rows.ts';

const DAY_MS = 24 * 60 * 60 * 1000;
const ROWS_RENAMED_AT_ONCE = 5000;

/** Takes the new rows of a source, which carry these ids until they take the place of the old ones. */
export interface Staging {
  readonly sourceId: string;
  readonly idPrefix: string;
  write(rows: readonly SqlRow[]): Promise<void>;
}

export interface ReplacedRows extends SourceRows {
  /** Why nothing at all may take the place of so many rows; none if they are really gone. */
  readonly refusal: (existing: number) => Error | undefined;
}

/**
 * Replaces rows of a source. Everybody sees the old ones until the new ones are complete, and keeps
 * them where there are no new ones: a source that has trouble says that it has nothing.
 */
export async function replaceSourceRows(
  source: SourceDatabase,
  replaced: ReplacedRows,
  produce: (staging: Staging) => Promise<void>,
): Promise<void> {
  const database = await source.open();
  const { fullText } = source;
  const { table } = fullText;
  const { sourceId } = replaced;
  let isEmpty = true;
  const staging: Staging = {
    sourceId: stagingSourceId(sourceId),
    idPrefix: stagingIdPrefix(sourceId),
    async write(rows) {
      for (const piece of pieces(rows)) {
        isEmpty = false;
        await writePatiently(database, (transaction) =>
          fullText.suspend(transaction, () => writeRows(transaction, table, piece)),
        );
      }
    },
  };

  await discardLeftOvers(source, database, staging.sourceId);
  try {
    await produce(staging);
    const existing = isEmpty ? await countRows(source, database, replaced) : 0;
    const refusal = existing > 0 ? replaced.refusal(existing) : undefined;
    if (refusal) throw refusal;
    await swapRows(source, database, replaced, async (transaction) => {
      await renameStagedRows(transaction, table, staging, sourceId);
      await transaction.execute(`INSERT INTO ${INDEXED_SOURCES} VALUES (?)`, [sourceId]);
    });
  } catch (error) {
    // What stays is discarded by the next run; what went wrong first is what people need to know.
    await writePatiently(database, (transaction) =>
      changeBesideIndex(source, transaction, () =>
        deleteRows(source, transaction, { sourceId: staging.sourceId }),
      ),
    ).catch(() => undefined);
    throw error;
  }
}

/** In one statement, SQLite would hold a copy of every page it changes in memory until the end. */
async function renameStagedRows(
  transaction: SqlSession,
  table: string,
  staging: Staging,
  sourceId: string,
): Promise<void> {
  const [range = {}] = await transaction.query(
    `SELECT min(rowid) AS first, max(rowid) AS last FROM ${table} WHERE source_id = ?`,
    [staging.sourceId],
  );
  const last = readNumber(range, 'last') ?? 0;
  for (let row = readNumber(range, 'first') ?? 1; row <= last; row += ROWS_RENAMED_AT_ONCE) {
    await transaction.execute(
      `UPDATE ${table} SET id = substr(id, length(?) + 1), source_id = ?
       WHERE +source_id = ? AND rowid >= ? AND rowid < ?`,
      [staging.idPrefix, sourceId, staging.sourceId, row, row + ROWS_RENAMED_AT_ONCE],
    );
  }
}

export async function deleteSourceRows(source: SourceDatabase, sourceId: string): Promise<void> {
  // A large source takes seconds, in which the shared handle would answer nobody.
  const database = await source.openAnother();
  try {
    await swapRows(source, database, { sourceId }, async () => undefined);
    await forgetDeletedRows(database);
  } finally {
    await database.close();
  }
}

async function countRows(
  { fullText }: SourceDatabase,
  database: Database,
  rows: SourceRows,
): Promise<number> {
  const [row = {}] = await database.query(
    `SELECT COUNT(*) AS total FROM ${fullText.table} WHERE ${fullText.clauseFor(rows)}`,
    [rows.sourceId],
  );
  return readNumber(row, 'total') ?? 0;
}

/** Puts other rows in the place of these, and the index with them. */
async function swapRows(
  source: SourceDatabase,
  database: Database,
  rows: SourceRows,
  addRows: (transaction: SqlSession) => Promise<void>,
): Promise<void> {
  const { fullText } = source;
  const change = async (transaction: SqlSession): Promise<void> => {
    await deleteRows(source, transaction, rows);
    await transaction.execute(`DELETE FROM ${INDEXED_SOURCES} WHERE source_id = ?`, [
      rows.sourceId,
    ]);
    await addRows(transaction);
  };
  try {
    await writePatiently(database, (transaction) =>
      changeBesideIndex(source, transaction, async (isInStep) => {
        if (isInStep) await fullText.forget(transaction, rows);
        await change(transaction);
        if (isInStep) await fullText.learn(transaction, rows);
      }),
    );
  } catch (error) {
    // An index that an earlier version left behind its table can't forget rows it never had.
    if (!isHostFailure(error, 'DATABASE_FAILED')) throw error;
    await writePatiently(database, async (transaction) => {
      await fullText.suspend(transaction, () => change(transaction));
      source.ftsReady = await fullText.rebuild(transaction);
    });
  }
}

/** For changes that the index needn't follow row by row. One that was out of step is built anew. */
async function changeBesideIndex(
  source: SourceDatabase,
  transaction: SqlSession,
  change: (isInStep: boolean) => Promise<void>,
): Promise<void> {
  const isInStep = await source.fullText.suspend(transaction, change);
  source.ftsReady = isInStep || (await source.fullText.rebuild(transaction));
}

/** Of a run that was killed: the last one of this source, or one of a source that never ran again. */
async function discardLeftOvers(
  source: SourceDatabase,
  database: Database,
  stagedSourceId: string,
): Promise<void> {
  const { fullText } = source;
  const leftOver = `FROM ${fullText.table}
    WHERE source_id = ? OR (${STAGED_ROWS} AND last_indexed_at < ?)`;
  const yesterday = new Date(Date.now() - DAY_MS).toISOString();
  const values = [stagedSourceId, yesterday];
  if ((await database.query(`SELECT 1 ${leftOver} LIMIT 1`, values)).length === 0) return;
  await writePatiently(database, async (transaction) => {
    await fullText.suspend(transaction, async () => {
      await transaction.execute(`DELETE ${leftOver}`, values);
    });
    // Earlier versions may have left words of them in the index.
    source.ftsReady = await fullText.rebuild(transaction);
  });
}

async function deleteRows(
  { fullText }: SourceDatabase,
  transaction: SqlSession,
  rows: SourceRows,
): Promise<void> {
  const { table } = fullText;
  await transaction.execute(`DELETE FROM ${table} WHERE ${fullText.clauseFor(rows)}`, [
    rows.sourceId,
  ]);
}
