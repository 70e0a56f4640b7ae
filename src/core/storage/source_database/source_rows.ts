import type { Database } from '../../../platform/database/database.ts';
import { readNumber, readText } from '../../../platform/database/row_readers.ts';
import type { SqlSession } from '../../../platform/database/sql_session.ts';
import type { SqlRow } from '../../../platform/host/databases.ts';
import { isHostFailure } from '../../../platform/host/errors.ts';
import { forgetDeletedRows } from '../forget_deleted_rows.ts';
import { clauseFor, type SourceRows } from './full_text_index.ts';
import { INDEXED_SOURCES, type SourceDatabase } from './source_database.ts';
import { STAGED_ROWS, stagingIdPrefix, stagingSourceId } from './staging_ids.ts';
import { writePatiently } from './write_patiently.ts';
import { pieces, writeRows } from './write_rows.ts';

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

/** Changes rows that the index doesn't follow by itself. Tells whether it was in step until then. */
type Change = (transaction: SqlSession, isInStep: boolean) => Promise<unknown>;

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
  const { sourceId } = replaced;
  let isEmpty = true;
  const staging: Staging = {
    sourceId: stagingSourceId(sourceId),
    idPrefix: stagingIdPrefix(sourceId),
    async write(rows) {
      for (const piece of pieces(rows)) {
        isEmpty = false;
        await source.ensureRoom();
        await writePatiently(database, (transaction) =>
          fullText.suspend(transaction, () => writeRows(transaction, fullText.table, piece)),
        );
      }
    },
  };

  await discardLeftOvers(source, database, 'source_id = ?', [staging.sourceId]);
  try {
    await produce(staging);
    const existing = isEmpty ? await countRows(source, database, replaced) : 0;
    const refusal = existing > 0 ? replaced.refusal(existing) : undefined;
    if (refusal) throw refusal;
    await changeRows(source, database, async (transaction, isInStep) => {
      await forgetSource(transaction, sourceId);
      for (const piece of await fullText.piecesOf(transaction, replaced)) {
        await deleteRows(source, transaction, piece, isInStep);
        await source.ensureRoom();
      }
      await moveStagedRows(source, transaction, { staging, replaced, isInStep });
      await transaction.execute(`INSERT INTO ${INDEXED_SOURCES} VALUES (?)`, [sourceId]);
    });
  } catch (error) {
    // What stays is discarded by the next run; what went wrong first is what people need to know.
    await deleteInPieces(source, database, staging.sourceId).catch(() => undefined);
    throw error;
  }
  // All is saved by now.
  await forgetDeletedRows(database).catch(() => undefined);
}

/** Puts the new rows in the place of the old ones. */
async function moveStagedRows(
  source: SourceDatabase,
  transaction: SqlSession,
  { staging, replaced, isInStep }: { staging: Staging; replaced: SourceRows; isInStep: boolean },
): Promise<void> {
  const { fullText } = source;
  const staged = { sourceId: staging.sourceId };
  for (const rows of await fullText.piecesOf(transaction, staged)) {
    await transaction.execute(
      `UPDATE ${fullText.table} SET id = substr(id, length(?) + 1), source_id = ?
       WHERE ${clauseFor(rows)}`,
      [staging.idPrefix, replaced.sourceId, staging.sourceId],
    );
    if (isInStep) await fullText.learn(transaction, { ...replaced, piece: rows.piece });
    await source.ensureRoom();
  }
}

export async function deleteSourceRows(source: SourceDatabase, sourceId: string): Promise<void> {
  // A large source takes seconds, in which the shared handle would answer nobody.
  const database = await source.openAnother();
  try {
    await deleteInPieces(source, database, sourceId);
  } finally {
    await database.close();
  }
}

/** Each piece makes room for the next: in one transaction, all of them would first take as much again. */
async function deleteInPieces(
  source: SourceDatabase,
  database: Database,
  sourceId: string,
): Promise<void> {
  // After a kill the source is read anew, and doesn't stay half empty.
  await changeRows(source, database, (transaction) => forgetSource(transaction, sourceId));
  for (const piece of await source.fullText.piecesOf(database, { sourceId })) {
    await changeRows(source, database, async (transaction, isInStep) => {
      // It may have been read again meanwhile, and some of that goes with the piece.
      await forgetSource(transaction, sourceId);
      await deleteRows(source, transaction, piece, isInStep);
    });
    await forgetDeletedRows(database);
  }
}

async function forgetSource(transaction: SqlSession, sourceId: string): Promise<void> {
  await transaction.execute(`DELETE FROM ${INDEXED_SOURCES} WHERE source_id = ?`, [sourceId]);
}

async function deleteRows(
  { fullText }: SourceDatabase,
  transaction: SqlSession,
  rows: SourceRows,
  isInStep: boolean,
): Promise<void> {
  if (isInStep) await fullText.forget(transaction, rows);
  await transaction.execute(`DELETE FROM ${fullText.table} WHERE ${clauseFor(rows)}`, [
    rows.sourceId,
  ]);
}

async function countRows(
  { fullText }: SourceDatabase,
  database: Database,
  rows: SourceRows,
): Promise<number> {
  const [row = {}] = await database.query(
    `SELECT COUNT(*) AS total FROM ${fullText.table} WHERE ${clauseFor(rows)}`,
    [rows.sourceId],
  );
  return readNumber(row, 'total') ?? 0;
}

/** Changes rows, and the index with them. One that was out of step is built anew. */
async function changeRows(
  source: SourceDatabase,
  database: Database,
  change: Change,
): Promise<void> {
  const { fullText } = source;
  try {
    await writePatiently(database, async (transaction) => {
      const isInStep = await fullText.suspend(transaction, async (isInStepBefore) => {
        await change(transaction, isInStepBefore);
      });
      source.ftsReady = isInStep || (await fullText.rebuild(transaction));
    });
  } catch (error) {
    // An index that an earlier version left behind its table can't forget rows it never had.
    if (!isHostFailure(error, 'DATABASE_FAILED')) throw error;
    await writePatiently(database, async (transaction) => {
      await fullText.suspend(transaction, async () => {
        await change(transaction, false);
      });
      source.ftsReady = await fullText.rebuild(transaction);
    });
  }
}

/** Of runs that were killed. To be called while no source is being read. */
export async function discardStagedRows(source: SourceDatabase): Promise<void> {
  await discardLeftOvers(source, await source.open(), STAGED_ROWS);
}

async function discardLeftOvers(
  source: SourceDatabase,
  database: Database,
  condition: string,
  values: readonly string[] = [],
): Promise<void> {
  const { fullText } = source;
  const leftOver = await database.query(
    `SELECT DISTINCT source_id FROM ${fullText.table} WHERE ${condition}`,
    values,
  );
  if (leftOver.length === 0) return;
  for (const row of leftOver) {
    await deleteInPieces(source, database, readText(row, 'source_id') ?? '');
  }
  // Earlier versions may have left words of them in the index.
  await writePatiently(database, async (transaction) => {
    source.ftsReady = await fullText.rebuild(transaction);
  });
}
