/*
 * Stores which guide channel a live channel was bound to by hand, per account and profile, and
 * reports changes to the backend. A change made here is queued first and then written with a
 * pending state; what the backend sent is written as 'synced' and is not queued. The source id
 * decides the path: without one a binding is queued nowhere and is deleted outright, with one its
 * removal leaves a 'pendingDelete' row. Some methods work on the scope in use, others on a given
 * scope or across profiles.
 */
import type { SyncChange } from '../core/outbox/queue_sync_op.ts';
import { SyncIdentity } from '../core/outbox/sync_identity.ts';
import type { SyncAction } from '../core/outbox/sync_op.ts';
import type { SyncState } from '../core/outbox/sync_state.ts';
import type { UserScope } from '../core/session/user_scope.ts';
import { replaceRow } from '../core/storage/replace_row.ts';
import { readTime, timeText } from '../core/storage/time_columns.ts';
import { placeholders } from '../platform/database/placeholders.ts';
import { readText } from '../platform/database/row_readers.ts';
import type { SqlRow, SqlStatement } from '../platform/host/databases.ts';
import { provider } from '../platform/providers/providers.ts';
import type { EpgChannelBinding } from './epg_channel_binding.ts';
import { type WatchStateAccess, watchStateAccessProvider } from './watch_state_access.ts';

/**
 * Empty strings rather than NULL, because `OF_SCOPE` compares with `=`, which NULL would never
 * satisfy.
 */
const GUEST: UserScope = { accountId: '', profileId: '' };
const OF_SCOPE = 'account_id = ? AND profile_id = ?';
/**
 * Values must come in the order account, profile, channel; `idsOf` supplies the first two.
 */
const OF_CHANNEL = `${OF_SCOPE} AND channel_id = ?`;

export interface StoredEpgBinding extends EpgChannelBinding {
  readonly updatedAt: Date;
}

interface NamedChannel {
  readonly id: string;
  readonly name: string;
  readonly groupName: string;
}

/** The guide bindings made by hand. Guests have theirs too. */
export class EpgBindingRepository {
  constructor(private readonly access: WatchStateAccess) {}

  async scope(): Promise<UserScope> {
    return (await this.access.readScope()) ?? GUEST;
  }

  /** The latest one last. */
  async bindingsByChannel(): Promise<Map<string, EpgChannelBinding>> {
    const database = await this.access.database.open();
    const rows = await database.query(
      `SELECT * FROM epg_channel_bindings
       WHERE ${OF_SCOPE} AND sync_state != 'pendingDelete' ORDER BY updated_at`,
      idsOf(await this.scope()),
    );
    // Rows that lack one of the three required ids are skipped instead of failing the whole list.
    const bindings = rows.map(rowToBinding).filter((binding) => binding !== undefined);
    return new Map(bindings.map((binding) => [binding.channelId, binding]));
  }

  async setBinding(binding: EpgChannelBinding): Promise<void> {
    const scope = await this.scope();
    // ' s1 ' becomes 's1'. A source of nothing but spaces becomes '', which `queue` treats as no
    // source.
    const made = { ...binding, sourceId: binding.sourceId?.trim(), updatedAt: this.access.clock() };
    await this.queue(scope, made, 'put');
    // Bindings without a source get this state too, but `unsentChanges` leaves them out by their
    // empty `source_id`.
    const row = replacement(scope, made, 'pendingUpsert');
    await (await this.access.database.open()).batch([row]);
  }

  async removeBinding(channelId: string): Promise<void> {
    const scope = await this.scope();
    const database = await this.access.database.open();
    const values = [...idsOf(scope), channelId];
    const [row] = await database.query(
      `SELECT * FROM epg_channel_bindings WHERE ${OF_CHANNEL} LIMIT 1`,
      values,
    );
    const stored = row && rowToBinding(row);
    // Without a source no backend needs to hear of it, so the row can go at once. This branch also
    // takes a channel that has no row, where the DELETE matches nothing, and a row that
    // `rowToBinding` can't read.
    if (!stored?.sourceId) {
      await database.execute(`DELETE FROM epg_channel_bindings WHERE ${OF_CHANNEL}`, values);
      return;
    }
    await this.queue(scope, stored, 'delete');
    // The row stays, hidden from `bindingsByChannel`, so that `unsentChanges` can still report the
    // removal.
    await database.execute(
      `UPDATE epg_channel_bindings SET sync_state = ?, updated_at = ? WHERE ${OF_CHANNEL}`,
      ['pendingDelete', timeText(this.access.clock()), ...values],
    );
  }

  /**
   * Gives bindings without a source the one of these that their channel's id begins with. Answers how many
   * gained one. Nothing is queued: the next change of a binding tells the backend.
   */
  async backfillSources(sourceIds: readonly string[]): Promise<number> {
    if (sourceIds.length === 0) return 0;
    const database = await this.access.database.open();
    // The part before the first colon: for 's1:7' `instr` gives 3, so two characters are taken,
    // 's1'. Without a colon the length is -1 and the result is empty.
    const sourceId = "substr(channel_id, 1, instr(channel_id, ':') - 1)";
    // Only an empty `source_id` is filled, so a source chosen earlier stays. The expression
    // appears twice, to set the value and to admit only the given sources. The state and time of
    // the row are left as they were.
    const { changes } = await database.execute(
      `UPDATE epg_channel_bindings SET source_id = ${sourceId}
       WHERE ${OF_SCOPE} AND source_id = '' AND ${sourceId} IN (${placeholders(sourceIds)})`,
      [...idsOf(await this.scope()), ...sourceIds],
    );
    return changes;
  }

  /** The channels of a source that somebody has bound, in whichever profile. */
  async boundChannels(sourceId: string): Promise<EpgChannelBinding[]> {
    const database = await this.access.database.open();
    // Compares the beginning including the colon: for 's1' the first three characters must be
    // 's1:', so 's10:4' is not taken. Unlike LIKE, this gives '%' and '_' in an id no special
    // meaning. The source id is bound twice, once for its length and once for its text.
    const rows = await database.query(
      `SELECT * FROM epg_channel_bindings
       WHERE substr(channel_id, 1, length(?) + 1) = ? || ':'`,
      [sourceId, sourceId],
    );
    return rows.flatMap((row) => rowToBinding(row) ?? []);
  }

  /** Keeps what bound channels are called now, in every profile. */
  async nameChannels(channels: readonly NamedChannel[]): Promise<void> {
    const database = await this.access.database.open();
    // Matches by channel id alone, which is how it reaches every profile. `sync_state` and
    // `updated_at` stay untouched, so a new name doesn't make a binding look changed.
    await database.executeMany(
      'UPDATE epg_channel_bindings SET channel_name = ?, group_name = ? WHERE channel_id = ?',
      channels.map(({ id, name, groupName }) => [name, groupName, id]),
    );
  }

  /** Also those that wait to be removed on the backend. */
  async listStored(scope: UserScope): Promise<StoredEpgBinding[]> {
    const database = await this.access.database.open();
    const rows = await database.query(
      `SELECT * FROM epg_channel_bindings WHERE ${OF_SCOPE}`,
      idsOf(scope),
    );
    return rows.flatMap((row) => {
      const binding = rowToBinding(row);
      // A row without a readable time counts as from 1970, and so as older than any recent change.
      return binding ? [{ ...binding, updatedAt: readTime(row, 'updated_at') ?? new Date(0) }] : [];
    });
  }

  /** What the backend may never have heard of. */
  async unsentChanges(scope: UserScope): Promise<readonly SyncChange[]> {
    const database = await this.access.database.open();
    // Rows without a source are left out, since they are not meant for the backend.
    const rows = await database.query(
      `SELECT * FROM epg_channel_bindings
       WHERE ${OF_SCOPE} AND sync_state != 'synced' AND source_id != ''`,
      idsOf(scope),
    );
    return rows.flatMap((row) => {
      const binding = rowToBinding(row);
      // Any other state that is not 'synced' is sent as a 'put'.
      const isDeleted = row['sync_state'] === 'pendingDelete';
      return binding ? [syncChangeOf(binding, isDeleted ? 'delete' : 'put')] : [];
    });
  }

  /** Writes what the backend sent of a profile, and removes the bindings of other channels. Names stay. */
  async store(
    scope: UserScope,
    written: readonly StoredEpgBinding[],
    unboundChannels: readonly string[],
  ): Promise<void> {
    const database = await this.access.database.open();
    // Read before the batch, because the rows written below replace the stored ones and the names
    // would be lost with them.
    const stored = await this.listStored(scope);
    const known = new Map(stored.map((binding) => [binding.channelId, binding]));
    // Deletions come first, so a channel in both lists ends up written.
    await database.batch([
      ...unboundChannels.map((channelId) => ({
        sql: `DELETE FROM epg_channel_bindings WHERE ${OF_CHANNEL}`,
        values: [...idsOf(scope), channelId],
      })),
      ...written.map((binding) => {
        // For a channel not stored before, both names are undefined and are written as NULL, even
        // if the given binding carries some.
        const { channelName, groupName } = known.get(binding.channelId) ?? {};
        return replacement(scope, { ...binding, channelName, groupName }, 'synced');
      }),
    ]);
  }

  /** Of every profile, save those without a source: nobody else has them. The backend is told nothing. */
  async deleteAllForAccount(accountId: string): Promise<void> {
    const account = accountId.trim();
    // Those of guests lie under no account.
    if (account === '') return;
    const database = await this.access.database.open();
    await database.execute(
      "DELETE FROM epg_channel_bindings WHERE account_id = ? AND source_id != ''",
      [account],
    );
  }

  /** Before the row is written: whatever ends the app in between, the backend sends the change back. */
  private async queue(
    scope: UserScope,
    binding: EpgChannelBinding,
    action: SyncAction,
  ): Promise<void> {
    // Undefined and '' both mean no source, and then nothing is queued.
    if (binding.sourceId) await this.access.queueSyncOp(syncChangeOf(binding, action), scope);
  }
}

export const epgBindingRepositoryProvider = provider(
  (ref) => new EpgBindingRepository(ref.watch(watchStateAccessProvider)),
);

/**
 * Source 's1' and channel 'c1' give the key 'channel_id=c1|source_id=s1'. The account and profile
 * are not part of it; the scope is passed along when the change is queued.
 */
export function epgBindingSyncIdentity(sourceId: string, channelId: string): SyncIdentity {
  return SyncIdentity.fromValues({ source_id: sourceId, channel_id: channelId });
}

function syncChangeOf(binding: EpgChannelBinding, action: SyncAction): SyncChange {
  const { sourceId = '', channelId, guideChannelKey, guideId } = binding;
  const identity = epgBindingSyncIdentity(sourceId, channelId);
  const data = { epg_channel_id: guideChannelKey, epg_guide_id: guideId };
  // For a delete the spread value is false, which adds nothing, so the change has no `data` key at
  // all.
  return { entity: 'epgBinding', action, identity, ...(action === 'put' && { data }) };
}

function idsOf({ accountId, profileId }: UserScope): [string, string] {
  return [accountId, profileId];
}

/**
 * Builds a complete row, so whatever the binding leaves out is overwritten with '' or NULL. A
 * missing source must be '' and not NULL, because the queries here test `source_id` against ''.
 */
function replacement(
  { accountId, profileId }: UserScope,
  binding: StoredEpgBinding,
  syncState: SyncState,
): SqlStatement {
  return replaceRow('epg_channel_bindings', {
    account_id: accountId,
    profile_id: profileId,
    channel_id: binding.channelId,
    guide_id: binding.guideId,
    guide_channel_key: binding.guideChannelKey,
    source_id: binding.sourceId ?? '',
    channel_name: binding.channelName ?? null,
    group_name: binding.groupName ?? null,
    updated_at: timeText(binding.updatedAt),
    sync_state: syncState,
  });
}

/**
 * Answers undefined when an id of the channel, the guide or the guide's channel is missing;
 * callers drop such rows.
 */
function rowToBinding(row: SqlRow): EpgChannelBinding | undefined {
  const channelId = readText(row, 'channel_id');
  const guideId = readText(row, 'guide_id');
  const guideChannelKey = readText(row, 'guide_channel_key');
  if (channelId === undefined || guideId === undefined || guideChannelKey === undefined) {
    return undefined;
  }
  // Turns the stored '' back into undefined, the reverse of what `replacement` does.
  const sourceId = readText(row, 'source_id')?.trim() || undefined;
  const channelName = readText(row, 'channel_name');
  const groupName = readText(row, 'group_name');
  return { channelId, guideId, guideChannelKey, sourceId, channelName, groupName };
}
