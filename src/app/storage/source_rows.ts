import type { Database } from '../../platform/database/database.ts';
import type { SqlSession } from '../../platform/database/sql_session.ts';
import type { SqlRow } from '../../platform/host/databases.ts';
import { HostError, type HostErrorCode } from '../../platform/host/errors.ts';
import type { SourceDatabase } from './source_database.ts';
import { STAGED_ROWS, stagingIdPrefix, stagingSourceId } from './staging_ids.ts';
import { pieces, writeRows } from './write_rows.ts';

const DAY_MS = 24 * 60 * 60 * 1000;
/** Each waits for five seconds. */
const MAX_WRITE_ATTEMPTS = 24;

/** Takes the new rows of a source, which carry these ids until they take the place of the old ones. */
export interface Staging {
  readonly sourceId: string;
  readonly idPrefix: string;
  write(rows: readonly SqlRow[]): Promise<void>;
}

/** Replaces all rows of a source. Everybody sees the old ones until the new ones are complete. */
export async function replaceSourceRows(
  source: SourceDatabase,
  sourceId: string,
  produce: (staging: Staging) => Promise<void>,
): Promise<void> {
  const database = await source.open();
  const { fullText } = source;
  const { table } = fullText;
  const staging: Staging = {
    sourceId: stagingSourceId(sourceId),
    idPrefix: stagingIdPrefix(sourceId),
    async write(rows) {
      for (const piece of pieces(rows)) {
        await write(database, (transaction) =>
          fullText.suspend(transaction, () => writeRows(transaction, table, piece)),
        );
      }
    },
  };

  await discardLeftOvers(source, database, staging.sourceId);
  try {
    await produce(staging);
    await changeSource(source, database, sourceId, async (transaction) => {
      await deleteRows(transaction, table, sourceId);
      await transaction.execute(
        `UPDATE ${table} SET id = substr(id, length(?) + 1), source_id = ? WHERE source_id = ?`,
        [staging.idPrefix, sourceId, staging.sourceId],
      );
    });
  } catch (error) {
    // What stays is discarded by the next run; what went wrong first is what people need to know.
    await write(database, (transaction) =>
      fullText.suspend(transaction, () => deleteRows(transaction, table, staging.sourceId)),
    ).catch(() => undefined);
    throw error;
  }
}

export async function deleteSourceRows(source: SourceDatabase, sourceId: string): Promise<void> {
  await changeSource(source, await source.open(), sourceId, (transaction) =>
    deleteRows(transaction, source.fullText.table, sourceId),
  );
}

/** Changes all rows of a source at once, and the index with them. */
async function changeSource(
  source: SourceDatabase,
  database: Database,
  sourceId: string,
  change: (transaction: SqlSession) => Promise<void>,
): Promise<void> {
  const { fullText } = source;
  try {
    await write(database, async (transaction) => {
      const isInStep = await fullText.suspend(transaction, async (indexed) => {
        if (indexed) await fullText.forgetSource(transaction, sourceId);
        await change(transaction);
        if (indexed) await fullText.learnSource(transaction, sourceId);
      });
      source.ftsReady = isInStep || (await fullText.rebuild(transaction));
    });
  } catch (error) {
    // An index that an earlier version left behind its table can't forget rows it never had.
    if (!hasCode(error, 'DATABASE_FAILED')) throw error;
    await write(database, async (transaction) => {
      await fullText.suspend(transaction, () => change(transaction));
      source.ftsReady = await fullText.rebuild(transaction);
    });
  }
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
  await write(database, async (transaction) => {
    await fullText.suspend(transaction, async () => {
      await transaction.execute(`DELETE ${leftOver}`, values);
    });
    // Earlier versions may have left words of them in the index.
    source.ftsReady = await fullText.rebuild(transaction);
  });
}

/** Another handle may be replacing a large source, which takes longer than SQLite waits for it. */
async function write(
  database: Database,
  work: (transaction: SqlSession) => Promise<unknown>,
): Promise<void> {
  for (let attempt = 1; ; attempt++) {
    try {
      await database.transaction(work);
      return;
    } catch (error) {
      if (!hasCode(error, 'DATABASE_BUSY') || attempt === MAX_WRITE_ATTEMPTS) throw error;
    }
  }
}

function hasCode(error: unknown, code: HostErrorCode): boolean {
  return error instanceof HostError && error.code === code;
}

async function deleteRows(transaction: SqlSession, table: string, sourceId: string): Promise<void> {
  await transaction.execute(`DELETE FROM ${table} WHERE source_id = ?`, [sourceId]);
}
