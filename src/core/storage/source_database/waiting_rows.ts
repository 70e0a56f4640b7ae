import { placeholders } from '../../../platform/database/placeholders.ts';
import { readNumber, readText } from '../../../platform/database/row_readers.ts';
import type { SqlSession } from '../../../platform/database/sql_session.ts';
import type { SqlRow } from '../../../platform/host/databases.ts';
import { rowPieces } from '../row_pieces.ts';
import { clauseFor, type SourceRows } from './full_text_index.ts';
import { writeRows } from './write_rows.ts';

/** Tells when a source brought a row: what changes about it later makes it no news. */
const TIME = 'last_indexed_at';
const IS_STORED = 'place IS NOT NULL';
/** New rows fit before the first ones: earlier versions, to which people go back, find none below zero. */
const FIRST_PLACE = 2 ** 40;
/** Rows of earlier versions have none, and are written anew once: the full-text index may lack their words, too. */
const HAS_ROOM_BEFORE = `rowid > ${FIRST_PLACE / 2}`;

/** Gives a new row what only the stored one knows, whose `place` is told besides. */
export type CompleteRow = (row: SqlRow, stored: SqlRow) => SqlRow;

interface RowPlaces {
  /** New rows go before all others, not behind them. */
  readonly areNewFirst?: boolean;
  /** From this row of the list on, those that are stored go behind all others, too. */
  readonly movedFrom?: number;
}

let lastNumber = 0;

/**
 * The new rows of a source in the order of their list. They wait in a table that only this handle sees, and that ends
 * with it. Of a row that is stored it has the place in the file, and nothing else unless something has changed.
 */
export class WaitingRows {
  private readonly name = `waiting_rows_${++lastNumber}`;
  /** The columns in which any row differs from the stored one: others have indexes that need not be written, too. */
  private readonly changed = new Set<string>();

  constructor(
    private readonly table: string,
    private readonly replaced: SourceRows,
  ) {}

  async create(session: SqlSession): Promise<void> {
    const { name, table } = this;
    const columns = `SELECT rowid AS place, * FROM ${table} WHERE FALSE`;
    // What a search sorts stays in memory, where a whole list may not fit.
    await session.query('PRAGMA temp_store = FILE');
    await session.batch([
      { sql: `CREATE TEMP TABLE ${name} AS ${columns}` },
      { sql: `CREATE UNIQUE INDEX temp.${name}_places ON ${name}(place) WHERE ${IS_STORED}` },
    ]);
  }

  async drop(session: SqlSession): Promise<void> {
    await session.execute(`DROP TABLE IF EXISTS ${this.name}`);
  }

  /** Of two rows with one id the last one counts. */
  async add(
    session: SqlSession,
    rows: readonly SqlRow[],
    complete: CompleteRow = (row) => row,
  ): Promise<void> {
    const stored = await this.findStored(session, rows);
    const columns = Object.keys(rows[0] ?? {});
    const nothing = Object.fromEntries(columns.map((column) => [column, null]));
    const added = rows.map((row) => {
      const old = stored.get(readText(row, 'id'));
      if (!old) return { place: null, ...row };
      const whole = complete(row, old);
      const changed = columns.filter((column) => column !== TIME && whole[column] !== old[column]);
      for (const column of changed) this.changed.add(column);
      const news = changed.length > 0 ? whole : nothing;
      return { place: readNumber(old, 'place') ?? null, ...news };
    });
    await writeRows(session, this.name, added);
  }

  /** A condition on stored rows: whether none that waits is the same or a newer one. */
  get isGone(): string {
    return `NOT EXISTS (SELECT 1 FROM ${this.name} WHERE place = ${this.table}.rowid)`;
  }

  async countStored(session: SqlSession): Promise<number> {
    const [row = {}] = await session.query(`SELECT COUNT(place) AS total FROM ${this.name}`);
    return readNumber(row, 'total') ?? 0;
  }

  /** The first row of the list that is stored before the one it follows, or follows a new one. */
  async findMisplaced(session: SqlSession): Promise<number | undefined> {
    const [row = {}] = await session.query(
      `SELECT MIN(number) AS first FROM (
         SELECT rowid AS number, place,
           lag(ifnull(place, ${Number.MAX_SAFE_INTEGER})) OVER (ORDER BY rowid) AS before
         FROM ${this.name})
       WHERE place < before`,
    );
    return readNumber(row, 'first');
  }

  /** Brings to the table what is new or has changed, in pieces that are awaited in between. */
  async store(
    session: SqlSession,
    { areNewFirst = false, movedFrom }: RowPlaces,
    afterPiece: () => Promise<void>,
  ): Promise<void> {
    const { name, table } = this;
    const names = (await columnsOf(session, table)).join(', ');
    const moves = movedFrom === undefined ? [] : ['rowid = new.next'];
    const changes = [...this.changed].map((column) => `${column} = new.${column}`);
    const newPlace = `${await this.findRoom(session, areNewFirst)} + rowid`;
    const next = `iif(rowid < ${movedFrom ?? 0}, place, ${newPlace})`;
    for (const piece of await rowPieces(session, name, 'TRUE', [])) {
      const update = async (isMeant: string, news: readonly string[]): Promise<void> => {
        if (news.length === 0) return;
        await session.execute(
          `UPDATE ${table} SET ${news.join(', ')}
           FROM (SELECT *, ${next} AS next FROM ${name}
                 WHERE ${piece} AND ${IS_STORED} AND ${isMeant}) AS new
           WHERE ${table}.rowid = new.place`,
        );
      };
      await update(`id IS NULL AND rowid >= ${movedFrom ?? 0}`, moves);
      await update('id IS NOT NULL', [...moves, ...changes]);
      await session.execute(
        `INSERT OR REPLACE INTO ${table} (rowid, ${names}) SELECT ${newPlace}, ${names} FROM ${name}
         WHERE ${piece} AND NOT ${IS_STORED} ORDER BY rowid`,
      );
      await afterPiece();
    }
  }

  /** The place behind which the whole list fits, before all rows or behind them. */
  private async findRoom(session: SqlSession, isBeforeAll: boolean): Promise<number> {
    const { name, table } = this;
    const [row = {}] = await session.query(
      isBeforeAll
        ? `SELECT (SELECT MIN(rowid) FROM ${table} WHERE ${HAS_ROOM_BEFORE})
             - (SELECT MAX(rowid) FROM ${name}) - 1 AS place`
        : `SELECT max(ifnull(MAX(rowid), 0), ${FIRST_PLACE}) AS place FROM ${table}`,
    );
    return readNumber(row, 'place') ?? 0;
  }

  private async findStored(
    session: SqlSession,
    rows: readonly SqlRow[],
  ): Promise<ReadonlyMap<string | undefined, SqlRow>> {
    const { sourceId, part } = this.replaced;
    const ids = rows.map((row) => readText(row, 'id') ?? '');
    const piece = `id IN (${placeholders(ids)}) AND ${HAS_ROOM_BEFORE}`;
    const stored = await session.query(
      `SELECT rowid AS place, * FROM ${this.table} WHERE ${clauseFor({ sourceId, part, piece })}`,
      [sourceId, ...ids],
    );
    return new Map(stored.map((row) => [readText(row, 'id'), row]));
  }
}

async function columnsOf(session: SqlSession, table: string): Promise<string[]> {
  const rows = await session.query('SELECT name FROM pragma_table_info(?)', [table]);
  return rows.map((row) => readText(row, 'name') ?? '');
}
