import { SyncIdentity } from '../core/outbox/sync_identity.ts';
import type { UserScope } from '../core/session/user_scope.ts';
import { replaceRow } from '../core/storage/replace_row.ts';
import { timeText } from '../core/storage/time_columns.ts';
import { readText } from '../platform/database/row_readers.ts';
import type { SqlRow } from '../platform/host/databases.ts';
import { provider } from '../platform/providers/providers.ts';
import type { EpgChannelBinding } from './epg_channel_binding.ts';
import { type WatchStateAccess, watchStateAccessProvider } from './watch_state_access.ts';

const GUEST: UserScope = { accountId: '', profileId: '' };
const OF_CHANNEL = 'account_id = ? AND profile_id = ? AND channel_id = ?';

/** The guide bindings made by hand. Guests have theirs too. */
export class EpgBindingRepository {
  constructor(private readonly access: WatchStateAccess) {}

  async scope(): Promise<UserScope> {
    return (await this.access.readScope()) ?? GUEST;
  }

  async bindingsByChannel(): Promise<Map<string, EpgChannelBinding>> {
    const { accountId, profileId } = await this.scope();
    const database = await this.access.database.open();
    const rows = await database.query(
      `SELECT channel_id, guide_id, guide_channel_key, source_id FROM epg_channel_bindings
       WHERE account_id = ? AND profile_id = ? AND sync_state != ?`,
      [accountId, profileId, 'pendingDelete'],
    );
    const bindings = rows.map(rowToBinding).filter((binding) => binding !== undefined);
    return new Map(bindings.map((binding) => [binding.channelId, binding]));
  }

  async setBinding(binding: EpgChannelBinding): Promise<void> {
    const { accountId, profileId } = await this.scope();
    const database = await this.access.database.open();
    const sourceId = binding.sourceId?.trim() ?? '';
    const row = replaceRow('epg_channel_bindings', {
      account_id: accountId,
      profile_id: profileId,
      channel_id: binding.channelId,
      guide_id: binding.guideId,
      guide_channel_key: binding.guideChannelKey,
      source_id: sourceId,
      updated_at: timeText(this.access.clock()),
      sync_state: 'pendingUpsert',
    });
    await database.batch([row]);
    if (sourceId === '') return;
    await this.access.queueSyncOp({
      entity: 'epgBinding',
      action: 'put',
      identity: identityOf(sourceId, binding.channelId),
      data: { epg_channel_id: binding.guideChannelKey, epg_guide_id: binding.guideId },
    });
  }

  async removeBinding(channelId: string): Promise<void> {
    const { accountId, profileId } = await this.scope();
    const database = await this.access.database.open();
    const row = [accountId, profileId, channelId];
    const [stored] = await database.query(
      `SELECT source_id FROM epg_channel_bindings WHERE ${OF_CHANNEL} LIMIT 1`,
      row,
    );
    const sourceId = (stored && readText(stored, 'source_id')?.trim()) ?? '';
    if (sourceId === '') {
      await database.execute(`DELETE FROM epg_channel_bindings WHERE ${OF_CHANNEL}`, row);
      return;
    }
    await database.execute(
      `UPDATE epg_channel_bindings SET sync_state = ?, updated_at = ? WHERE ${OF_CHANNEL}`,
      ['pendingDelete', timeText(this.access.clock()), ...row],
    );
    await this.access.queueSyncOp({
      entity: 'epgBinding',
      action: 'delete',
      identity: identityOf(sourceId, channelId),
    });
  }
}

export const epgBindingRepositoryProvider = provider(
  (ref) => new EpgBindingRepository(ref.watch(watchStateAccessProvider)),
);

function identityOf(sourceId: string, channelId: string): SyncIdentity {
  return SyncIdentity.fromValues({ source_id: sourceId, channel_id: channelId });
}

function rowToBinding(row: SqlRow): EpgChannelBinding | undefined {
  const channelId = readText(row, 'channel_id');
  const guideId = readText(row, 'guide_id');
  const guideChannelKey = readText(row, 'guide_channel_key');
  if (channelId === undefined || guideId === undefined || guideChannelKey === undefined) {
    return undefined;
  }
  const sourceId = readText(row, 'source_id')?.trim() || undefined;
  return { channelId, guideId, guideChannelKey, sourceId };
}
