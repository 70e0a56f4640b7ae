import { ensureTable } from '../core/storage/ensure_table.ts';
import type { SqlSession } from '../platform/database/sql_session.ts';
import { EPG_CHANNEL_BINDINGS, FAVORITES, PLAYBACK_PROGRESS } from './watch_state_tables.ts';

const ONE_ROW_INDEX = 'idx_playback_progress_identity_norm';
/** In a primary key two NULL numbers differ, so a film could have many rows. */
const ONE_ROW_KEY =
  'account_id, profile_id, provider, media_type, content_id, IFNULL(season_number, -1), IFNULL(episode_number, -1)';

/** Brings a file of any earlier version, or a new one, to the present tables. */
export async function ensureWatchStateSchema(session: SqlSession): Promise<void> {
  await ensureTable(session, PLAYBACK_PROGRESS);
  await ensureTable(session, FAVORITES);
  await ensureTable(session, EPG_CHANNEL_BINDINGS);
  await ensureOneRowPerTitle(session);
}

async function ensureOneRowPerTitle(session: SqlSession): Promise<void> {
  const known = await session.query(
    "SELECT name FROM sqlite_master WHERE type = 'index' AND name = ?",
    [ONE_ROW_INDEX],
  );
  if (known.length > 0) return;
  await session.batch([
    {
      sql: `DELETE FROM playback_progress WHERE rowid NOT IN
            (SELECT MAX(rowid) FROM playback_progress GROUP BY ${ONE_ROW_KEY})`,
    },
    { sql: `CREATE UNIQUE INDEX ${ONE_ROW_INDEX} ON playback_progress (${ONE_ROW_KEY})` },
  ]);
}
