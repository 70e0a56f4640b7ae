import type { Database } from '../../../platform/database/database.ts';
import { readNumber } from '../../../platform/database/row_readers.ts';
import type { SqlSession } from '../../../platform/database/sql_session.ts';
import type { SqlRow } from '../../../platform/host/databases.ts';
import { isHostFailure } from '../../../platform/host/errors.ts';
import { forgetDeletedRows } from '../forget_deleted_rows.ts';
import { rowPieces } from '../row_pieces.ts';
import { clauseFor, type SourceRows } from './full_text_index.ts';
import { INDEXED_SOURCES, LEFT_OVER_ROWS, type SourceDatabase } from './source_database.ts';
import { type CompleteRow, WaitingRows } from './waiting_rows.ts';
import { writePatiently } from './write_patiently.ts';
import { pieces } from './write_rows.ts';

export interface ReplacedRows extends SourceRows {
  /**
   * Rows keep the order of their list; or new ones come before all others, so that those who take the first that they
   * find don't miss them.
   */
  readonly order: 'asListed' | 'newFirst';
  /** Why nothing at all may take the place of so many rows; none if they are really gone. */
  readonly refusal: (existing: number) => Error | undefined;
  readonly complete?: CompleteRow;
}

type RowSink = (rows: readonly SqlRow[]) => Promise<void>;

/**
 * Replaces rows of a source, and writes only what has changed. Everybody sees the old ones until the new ones are
 * complete, and keeps them where there are no new ones: a source that has trouble says that it has nothing.
 */
export async function replaceSourceRows(
  source: SourceDatabase,
  replaced: ReplacedRows,
  produce: (write: RowSink) => Promise<void>,
): Promise<void> {
  await discardStagedRows(source);
  const database = await source.open();
  const waiting = new WaitingRows(source.fullText.table, replaced);
  let isEmpty = true;
  const write: RowSink = async (rows) => {
    for (const piece of pieces(rows)) {
      isEmpty = false;
      await source.ensureRoom();
      await writePatiently(database, (transaction) =>
        waiting.add(transaction, piece, replaced.complete),
      );
    }
  };

  try {
    await waiting.create(database);
    await produce(write);
    const existing = isEmpty ? await countRows(source, database, replaced) : 0;
    const refusal = existing > 0 ? replaced.refusal(existing) : undefined;
    if (refusal) throw refusal;
    await changeRows(source, database, (transaction) =>
      takeOver(source, transaction, replaced, waiting),
    );
  } catch (error) {
    // Words can be searched again all the same; what went wrong first is what people need to know.
    await changeRows(source, database, async () => undefined).catch(() => undefined);
    throw error;
  } finally {
    // What is to be saved is saved by now.
    await waiting.drop(database).catch(() => undefined);
    await forgetDeletedRows(database).catch(() => undefined);
  }
}

async function takeOver(
  source: SourceDatabase,
  transaction: SqlSession,
  replaced: ReplacedRows,
  waiting: WaitingRows,
): Promise<void> {
  const { sourceId, part = 'TRUE' } = replaced;
  const ensureRoom = () => source.ensureRoomFor(transaction);
  await forgetSource(transaction, sourceId);
  const gone = { sourceId, part: `${part} AND ${waiting.isGone}` };
  for (const rows of await source.fullText.piecesOf(transaction, gone)) {
    await deleteRows(source, transaction, rows);
    await ensureRoom();
  }
  const stored = await countRows(source, transaction, replaced);
  if (stored < (await waiting.countStored(transaction))) {
    throw new Error('Rows of the source were deleted while it was read.');
  }
  const places =
    replaced.order === 'newFirst'
      ? { areNewFirst: stored > 0 }
      : { movedFrom: await waiting.findMisplaced(transaction) };
  await waiting.store(transaction, places, ensureRoom);
  await transaction.execute(`INSERT INTO ${INDEXED_SOURCES} VALUES (?)`, [sourceId]);
}

export async function deleteSourceRows(source: SourceDatabase, sourceId: string): Promise<void> {
  // A large source takes seconds, in which the shared handle would answer nobody.
  const database = await source.openAnother();
  try {
    // After a kill the source is read anew, and doesn't stay half empty.
    await changeRows(source, database, (transaction) => forgetSource(transaction, sourceId));
    // Each piece makes room for the next: in one transaction, all of them would first take as much again.
    for (const piece of await source.fullText.piecesOf(database, { sourceId })) {
      await changeRows(source, database, async (transaction) => {
        // It may have been read again meanwhile, and some of that goes with the piece.
        await forgetSource(transaction, sourceId);
        await deleteRows(source, transaction, piece);
      });
      await forgetDeletedRows(database);
    }
  } finally {
    await database.close();
  }
}

async function forgetSource(transaction: SqlSession, sourceId: string): Promise<void> {
  await transaction.execute(`DELETE FROM ${INDEXED_SOURCES} WHERE source_id = ?`, [sourceId]);
}

async function deleteRows(
  { fullText }: SourceDatabase,
  transaction: SqlSession,
  rows: SourceRows,
): Promise<void> {
  await transaction.execute(`DELETE FROM ${fullText.table} WHERE ${clauseFor(rows)}`, [
    rows.sourceId,
  ]);
}

async function countRows(
  { fullText }: SourceDatabase,
  session: SqlSession,
  rows: SourceRows,
): Promise<number> {
  const [row = {}] = await session.query(
    `SELECT COUNT(*) AS total FROM ${fullText.table} WHERE ${clauseFor(rows)}`,
    [rows.sourceId],
  );
  return readNumber(row, 'total') ?? 0;
}

/** Changes rows, and the index with them. */
async function changeRows(
  source: SourceDatabase,
  database: Database,
  change: (transaction: SqlSession) => Promise<void>,
): Promise<void> {
  const attempt = (isTrusted: boolean): Promise<void> =>
    writePatiently(database, async (transaction) => {
      const work = () => change(transaction);
      source.ftsReady = await source.fullText.follow(transaction, work, isTrusted);
    });
  try {
    await attempt(true);
  } catch (error) {
    // An index that an earlier version left behind its table can't forget rows it never had.
    if (!isHostFailure(error, 'DATABASE_FAILED')) throw error;
    await attempt(false);
  }
}

/** New rows that an earlier version was killed with: it let them wait in the table itself. */
export async function discardStagedRows(source: SourceDatabase): Promise<void> {
  const database = await source.open();
  const { fullText } = source;
  const left = await rowPieces(database, fullText.table, LEFT_OVER_ROWS, []);
  if (left.length === 0) return;
  // The index may have their words or not: without its triggers it is built anew, also after a kill.
  await writePatiently(database, (transaction) => fullText.abandon(transaction));
  for (const piece of left) {
    await writePatiently(database, (transaction) =>
      transaction.execute(`DELETE FROM ${fullText.table} WHERE ${LEFT_OVER_ROWS} AND ${piece}`),
    );
    await forgetDeletedRows(database);
  }
  await changeRows(source, database, async () => undefined);
}
