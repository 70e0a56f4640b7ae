import type { Database } from '../../../platform/database/database.ts';
import type { SqlSession } from '../../../platform/database/sql_session.ts';
import type { GuideProgramme } from '../xmltv/guide_snapshot.ts';

const COLUMNS = 'channel_key, title, description, genre, episode, rating, start_ms, end_ms';
const BATCH_SIZE = 500;
const MOVED_AT_ONCE = 2000;
const INSERT = `INSERT INTO temp.arriving_programs (${COLUMNS}) VALUES (?, ?, ?, ?, ?, ?, ?, ?)`;

/**
 * Programmes of a guide that is still arriving, in a temporary table of the job's own connection. It
 * is on disk and goes with the connection, whatever ends that.
 */
export class ArrivingProgrammes {
  private waiting: GuideProgramme[] = [];

  private constructor(
    private readonly database: Database,
    /** Fails when there would be too little left. */
    private readonly keepRoom: () => Promise<void>,
  ) {}

  static async begin(
    database: Database,
    keepRoom: () => Promise<void>,
  ): Promise<ArrivingProgrammes> {
    await database.execute(`CREATE TEMP TABLE arriving_programs (${COLUMNS})`);
    return new ArrivingProgrammes(database, keepRoom);
  }

  async add(programmes: readonly GuideProgramme[]): Promise<void> {
    for (const programme of programmes) this.waiting.push(programme);
    if (this.waiting.length >= BATCH_SIZE) await this.write();
  }

  /** Sorts them: before `moveTo`, whose transaction is shorter so. */
  async finish(): Promise<void> {
    await this.write();
    await this.database.execute(
      'CREATE INDEX temp.arriving_order ON arriving_programs (channel_key, start_ms)',
    );
  }

  /** Channel by channel: a job that is ended can't stop in the middle of a statement. */
  async moveTo(transaction: SqlSession, guideId: string): Promise<void> {
    const channels = await transaction.query(
      'SELECT DISTINCT channel_key FROM temp.arriving_programs ORDER BY channel_key',
    );
    for (const { channel_key: key = null } of channels) {
      let moved = 0;
      let changes: number;
      do {
        ({ changes } = await transaction.execute(
          `INSERT INTO epg_programs (guide_id, ${COLUMNS}) SELECT ?, ${COLUMNS}
           FROM temp.arriving_programs WHERE channel_key = ? ORDER BY start_ms
           LIMIT ${MOVED_AT_ONCE} OFFSET ?`,
          [guideId, key, moved],
        ));
        moved += changes;
        await this.keepRoom();
      } while (changes === MOVED_AT_ONCE);
    }
  }

  private async write(): Promise<void> {
    await this.keepRoom();
    await this.database.executeMany(INSERT, this.waiting.map(valuesOf));
    this.waiting = [];
  }
}

function valuesOf(programme: GuideProgramme): (string | number | null)[] {
  const { channelKey, title, description, genre, episode, rating, startMs, endMs } = programme;
  return [
    channelKey,
    title,
    description ?? null,
    genre ?? null,
    episode ?? null,
    rating ?? null,
    startMs,
    endMs,
  ];
}
