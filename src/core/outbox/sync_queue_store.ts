import type { Database } from '../../platform/database/database.ts';
import { placeholders } from '../../platform/database/placeholders.ts';
import { readText } from '../../platform/database/row_readers.ts';
import type { SqlRow, SqlStatement } from '../../platform/host/databases.ts';
import { provider } from '../../platform/providers/providers.ts';
import { type Clock, clockProvider } from '../environment/clock.ts';
import { hostProvider } from '../environment/host_provider.ts';
import type { UserScope } from '../session/user_scope.ts';
import { replaceRow } from '../storage/replace_row.ts';
import type { SharedDatabase } from '../storage/shared_database.ts';
import { readTime, timeText } from '../storage/time_columns.ts';
import { createWorkQueue } from '../storage/work_queue.ts';
import { SyncCursor } from './sync_cursor.ts';
import { scopeOf, SyncEntity } from './sync_entity.ts';
import { SyncAction, type SyncOp, syncOpCoalesceKey } from './sync_op.ts';
import { lacksPassword, SyncOpPasswords } from './sync_op_passwords.ts';
import { coalesceKeyOf, rowToSyncOp, syncOpToRow } from './sync_op_row.ts';
import { syncQueueDatabaseProvider } from './sync_queue_database.ts';

const OF_SCOPE = 'account_id = ? AND profile_id = ?';
const ACCOUNT_WIDE = SyncEntity.values
  .filter((entity) => scopeOf(entity) === 'account')
  .map((entity) => SyncEntity.textOf(entity));
/** Ends the key of a change that is on its way, so that a later one of the same record waits beside it. */
const SENT = '|sent';
const OF_SCOPE_OR_ACCOUNT = `account_id = ? AND (profile_id = ? OR entity IN (${placeholders(ACCOUNT_WIDE)}))`;

/**
 * The changes of this device that the backend has yet to hear of, and how far the backend's own were
 * read. Each profile of each account has its own, also while another one is in use.
 */
export class SyncQueueStore {
  /** An op and its password are written and removed together. */
  private readonly runExclusive = createWorkQueue();

  constructor(
    private readonly database: SharedDatabase,
    private readonly passwords: SyncOpPasswords,
    private readonly clock: Clock,
  ) {}

  /** Takes the place of an earlier change of the same record. */
  enqueue(scope: UserScope, op: SyncOp): Promise<void> {
    return this.change(async (database) => database.batch(await this.insertion(scope, op)));
  }

  /** Queues what was changed after all that waits of the same record. What was changed since stays. */
  enqueueMissing(scope: UserScope, ops: readonly SyncOp[]): Promise<void> {
    return this.change(async (database) => {
      const rows = await database.query(
        `SELECT coalesce_key, action, data, created_at FROM sync_outbox
         WHERE ${OF_SCOPE_OR_ACCOUNT} ORDER BY created_at ASC, rowid ASC`,
        [...idsOf(scope), ...ACCOUNT_WIDE],
      );
      const last = new Map(rows.map((row) => [keyOf(row), row]));
      const insertions: SqlStatement[] = [];
      for (const op of ops) {
        const waiting = last.get(syncOpCoalesceKey(op));
        if (waiting && !isNewer(op, waiting, this.clock())) continue;
        insertions.push(...(await this.insertion(scope, op)));
      }
      await database.batch(insertions);
    });
  }

  /** What was changed in the account while another profile was in use goes with this one. */
  async takeOverAccountOps({ accountId, profileId }: UserScope): Promise<void> {
    const database = await this.database.open();
    const ofOthers = `account_id = ? AND profile_id != ? AND entity IN (${placeholders(ACCOUNT_WIDE)})`;
    const values = [accountId, profileId, ...ACCOUNT_WIDE];
    await database.batch([
      {
        sql: `UPDATE OR IGNORE sync_outbox SET profile_id = ? WHERE ${ofOthers}`,
        values: [profileId, ...values],
      },
      // This profile has a newer change of the same record.
      { sql: `DELETE FROM sync_outbox WHERE ${ofOthers}`, values },
    ]);
  }

  /** The oldest first. */
  outboxBatch(
    scope: UserScope,
    limit: number,
    kinds: readonly SyncEntity[] = SyncEntity.values,
  ): Promise<readonly SyncOp[]> {
    return this.readOps(scope, limit, {
      sql: `entity IN (${placeholders(kinds)})`,
      values: kinds.map((kind) => SyncEntity.textOf(kind)),
    });
  }

  /**
   * The oldest change of each source, to be sent. It stays as it is until it is answered, whatever is
   * changed meanwhile: when its answer gets lost, nobody knows whether it arrived.
   */
  async takeSourceOps(scope: UserScope, limit: number): Promise<readonly SyncOp[]> {
    await this.runExclusive(async () => {
      const database = await this.database.open();
      // Ignored where an older change of the source is on its way.
      const sql = `UPDATE OR IGNORE sync_outbox SET coalesce_key = coalesce_key || '${SENT}'
        WHERE ${OF_SCOPE} AND entity = 'source' AND action = 'put' AND coalesce_key NOT LIKE '%${SENT}'`;
      await database.execute(sql, idsOf(scope));
    });
    // A deletion stays alone: it settles all that was changed before.
    return this.readOps(scope, limit, {
      sql: `entity = 'source' AND (action = 'delete' OR coalesce_key LIKE '%${SENT}')`,
    });
  }

  /** Whether a change of the account's sources has yet to be answered. */
  async hasSourceOps({ accountId }: UserScope): Promise<boolean> {
    const database = await this.database.open();
    const sql = `SELECT 1 FROM sync_outbox WHERE account_id = ? AND entity = 'source' LIMIT 1`;
    return (await database.query(sql, [accountId])).length > 0;
  }

  /** The keys of all records that this device changed last, also for the account's other profiles. */
  async pendingKeys(
    scope: UserScope,
    actions: readonly SyncAction[] = SyncAction.values,
  ): Promise<ReadonlySet<string>> {
    const database = await this.database.open();
    const rows = await database.query(
      `SELECT coalesce_key FROM sync_outbox
       WHERE ${OF_SCOPE_OR_ACCOUNT} AND action IN (${placeholders(actions)})`,
      [...idsOf(scope), ...ACCOUNT_WIDE, ...actions.map((action) => SyncAction.textOf(action))],
    );
    return new Set(rows.map(keyOf));
  }

  /** The keys of all records of which such a change was given up. */
  async refusedKeys(scope: UserScope, action: SyncAction): Promise<ReadonlySet<string>> {
    const database = await this.database.open();
    const rows = await database.query(
      `SELECT entity, identity FROM sync_quarantine WHERE ${OF_SCOPE_OR_ACCOUNT} AND action = ?`,
      [...idsOf(scope), ...ACCOUNT_WIDE, SyncAction.textOf(action)],
    );
    return new Set(rows.flatMap((row) => coalesceKeyOf(row) ?? []));
  }

  async deleteAccepted(scope: UserScope, opIds: readonly string[]): Promise<void> {
    if (opIds.length === 0) return;
    await this.change((database) =>
      database.execute(
        `DELETE FROM sync_outbox WHERE ${OF_SCOPE} AND op_id IN (${placeholders(opIds)})`,
        [...idsOf(scope), ...opIds],
      ),
    );
  }

  /** Gives a change up that the backend refuses, and keeps a note of it. */
  quarantine(scope: UserScope, op: SyncOp, reason: string): Promise<void> {
    const note = replaceRow('sync_quarantine', {
      account_id: scope.accountId,
      profile_id: scope.profileId,
      op_id: op.opId,
      entity: SyncEntity.textOf(op.entity),
      action: SyncAction.textOf(op.action),
      identity: JSON.stringify(op.identity.values),
      reason,
      quarantined_at: timeText(this.clock()),
    });
    return this.change((database) =>
      database.batch([
        note,
        {
          sql: `DELETE FROM sync_outbox WHERE ${OF_SCOPE} AND op_id = ?`,
          values: [...idsOf(scope), op.opId],
        },
      ]),
    );
  }

  /** Gives up all that waits for an account that is gone. */
  forgetAccount(accountId: string): Promise<void> {
    const tables = ['sync_outbox', 'sync_quarantine'];
    return this.change((database) =>
      database.batch(
        tables.map((table) => ({
          sql: `DELETE FROM ${table} WHERE account_id = ?`,
          values: [accountId],
        })),
      ),
    );
  }

  async loadCursor(scope: UserScope): Promise<SyncCursor> {
    const row = await this.readCursorRow(scope);
    return row ? new SyncCursor(readText(row, 'cursor')) : SyncCursor.initial;
  }

  async saveCursor({ accountId, profileId }: UserScope, cursor: SyncCursor): Promise<void> {
    const database = await this.database.open();
    const row = replaceRow('sync_cursor', {
      account_id: accountId,
      profile_id: profileId,
      cursor: cursor.value ?? null,
      updated_at: timeText(this.clock()),
    });
    await database.batch([row]);
  }

  /** Does nothing, and says so, when another cursor is stored by now: all may be read anew. */
  async moveCursor(scope: UserScope, from: SyncCursor, to: SyncCursor): Promise<boolean> {
    const database = await this.database.open();
    const { changes } = await database.execute(
      `INSERT OR REPLACE INTO sync_cursor (account_id, profile_id, cursor, updated_at)
       SELECT ?, ?, ?, ? WHERE (SELECT cursor FROM sync_cursor WHERE ${OF_SCOPE}) IS ?`,
      [
        ...idsOf(scope),
        to.value ?? null,
        timeText(this.clock()),
        ...idsOf(scope),
        from.value ?? null,
      ],
    );
    return changes > 0;
  }

  async lastSyncTime(scope: UserScope): Promise<Date | undefined> {
    const row = await this.readCursorRow(scope);
    return row && readTime(row, 'updated_at');
  }

  /** Every profile reads the backend's changes from the beginning again. */
  async clearAllCursors(): Promise<void> {
    await (await this.database.open()).execute('DELETE FROM sync_cursor');
  }

  /** The next use opens the file again. */
  close(): Promise<void> {
    return this.database.close();
  }

  private async readOps(
    scope: UserScope,
    limit: number,
    { sql, values = [] }: SqlStatement,
  ): Promise<readonly SyncOp[]> {
    const ops = await this.runExclusive(async () => {
      const database = await this.database.open();
      const rows = await database.query(
        `SELECT * FROM sync_outbox WHERE ${OF_SCOPE} AND ${sql}
         ORDER BY created_at ASC, rowid ASC LIMIT ?`,
        [...idsOf(scope), ...values, limit],
      );
      return this.passwords.join(rows.map(rowToSyncOp).filter((op) => op !== undefined));
    });
    // Without its password a source would work on no device any more.
    for (const op of ops.filter(lacksPassword)) await this.quarantine(scope, op, 'password lost');
    return ops.filter((op) => !lacksPassword(op));
  }

  private async insertion(scope: UserScope, op: SyncOp): Promise<SqlStatement[]> {
    const row = replaceRow('sync_outbox', syncOpToRow(scope, await this.passwords.hide(op)));
    return scopeOf(op.entity) === 'account' ? [withdrawal(scope, op), row] : [row];
  }

  private async readCursorRow(scope: UserScope) {
    const database = await this.database.open();
    const [row] = await database.query(
      `SELECT cursor, updated_at FROM sync_cursor WHERE ${OF_SCOPE} LIMIT 1`,
      idsOf(scope),
    );
    return row;
  }

  private change(work: (database: Database) => Promise<unknown>): Promise<void> {
    return this.runExclusive(async () => {
      const database = await this.database.open();
      await work(database);
      await this.passwords.forgetOthers(async () => {
        const rows = await database.query('SELECT op_id FROM sync_outbox');
        return new Set(rows.map((row) => readText(row, 'op_id') ?? ''));
      });
    });
  }
}

export const syncQueueStoreProvider = provider((ref) => {
  const store = new SyncQueueStore(
    ref.watch(syncQueueDatabaseProvider),
    new SyncOpPasswords(ref.watch(hostProvider).secrets),
    ref.watch(clockProvider),
  );
  ref.onDispose(() => void store.close());
  return store;
});

/** Or the older change, made in another profile of the account, would be sent last. */
function withdrawal({ accountId }: UserScope, op: SyncOp): SqlStatement {
  // Whether what was sent before has arrived makes no difference to a deletion.
  const key = syncOpCoalesceKey(op);
  const keys = op.action === 'delete' ? [key, key + SENT] : [key];
  return {
    sql: `DELETE FROM sync_outbox WHERE account_id = ? AND coalesce_key IN (${placeholders(keys)})`,
    values: [accountId, ...keys],
  };
}

function keyOf(row: SqlRow): string {
  const key = readText(row, 'coalesce_key') ?? '';
  return key.endsWith(SENT) ? key.slice(0, -SENT.length) : key;
}

/** Whether the op tells something else than what waits, and was made later. */
function isNewer(op: SyncOp, waiting: SqlRow, now: Date): boolean {
  const waitsSince = readTime(waiting, 'created_at');
  // A clock that was ahead once leaves a time that is still to come.
  if (waitsSince && waitsSince > op.createdAt && waitsSince <= now) return false;
  if (readText(waiting, 'action') !== SyncAction.textOf(op.action)) return true;
  // What else was changed of a source is sent after what waits.
  return op.entity !== 'source' && readText(waiting, 'data') !== JSON.stringify(op.data);
}

function idsOf({ accountId, profileId }: UserScope): [string, string] {
  return [accountId, profileId];
}
