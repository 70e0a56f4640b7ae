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

/** Gives a new row what only the stored one knows, whose `place` is told besides. */
export type CompleteRow = (row: SqlRow, stored: SqlRow) => SqlRow;

/** Where new rows go: behind all others, before them, or into the order of their list together with all that are stored. */
export type RowOrder = 'newLast' | 'newFirst' | 'asListed';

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

  /** Whether those that are stored come one after the other, and all new ones behind them. */
  async areInOrder(session: SqlSession): Promise<boolean> {
    const misplaced = await session.query(
      `SELECT 1 FROM (
         SELECT place, lag(ifnull(place, ${Number.MAX_SAFE_INTEGER})) OVER (ORDER BY rowid) AS before
         FROM ${this.name})
       WHERE place < before LIMIT 1`,
    );
    return misplaced.length === 0;
  }

  /** Brings to the table what is new or has changed, in pieces that are awaited in between. */
  async store(
    session: SqlSession,
    order: RowOrder,
    afterPiece: () => Promise<void>,
  ): Promise<void> {
    const { name, table } = this;
    const names = (await columnsOf(session, table)).join(', ');
    const changes = [...this.changed].map((column) => `${column} = new.${column}`).join(', ');
    const [row = {}] = await session.query(`SELECT MAX(rowid) AS last FROM ${table}`);
    const behindAll = `${readNumber(row, 'last') ?? 0} + rowid`;
    const beforeAll = `(SELECT MIN(rowid) FROM ${table}) - row_number() OVER (ORDER BY rowid DESC)`;
    const pieces = await rowPieces(session, name, 'TRUE', []);
    for (const piece of order === 'newFirst' ? pieces.toReversed() : pieces) {
      if (changes !== '') {
        await session.execute(
          `UPDATE ${table} SET ${changes}
           FROM (SELECT * FROM ${name} WHERE ${piece} AND ${IS_STORED} AND id IS NOT NULL) AS new
           WHERE ${table}.rowid = new.place`,
        );
      }
      if (order === 'asListed') {
        await session.execute(
          `UPDATE ${table} SET rowid = new.next
           FROM (SELECT place, ${behindAll} AS next FROM ${name} WHERE ${piece} AND ${IS_STORED}) AS new
           WHERE ${table}.rowid = new.place`,
        );
      }
      // Whichever of two with one id is written last or first is the last one of the list.
      const [how, place, direction] =
        order === 'newFirst' ? ['IGNORE', beforeAll, 'DESC'] : ['REPLACE', behindAll, 'ASC'];
      await session.execute(
        `INSERT OR ${how} INTO ${table} (rowid, ${names}) SELECT ${place}, ${names} FROM ${name}
         WHERE ${piece} AND NOT ${IS_STORED} ORDER BY rowid ${direction}`,
      );
      await afterPiece();
    }
  }

  private async findStored(
    session: SqlSession,
    rows: readonly SqlRow[],
  ): Promise<ReadonlyMap<string | undefined, SqlRow>> {
    const { sourceId, part } = this.replaced;
    const ids = rows.map((row) => readText(row, 'id') ?? '');
    const piece = `id IN (${placeholders(ids)})`;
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
