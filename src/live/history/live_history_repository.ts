import { type Clock, clockProvider } from '../../core/environment/clock.ts';
import { type QueueSyncOp, queueSyncOpProvider } from '../../core/outbox/queue_sync_op.ts';
import { SyncIdentity } from '../../core/outbox/sync_identity.ts';
import { type ReadUserScope, userScopeReaderProvider } from '../../core/session/user_scope.ts';
import { type KeyValueStore, keyValueStoreProvider } from '../../core/storage/key_value_store.ts';
import { createWorkQueue } from '../../core/storage/work_queue.ts';
import { isJsonObject, type JsonObject } from '../../platform/json/json_object.ts';
import { provider } from '../../platform/providers/providers.ts';
import { Broadcast } from '../../platform/streams/broadcast.ts';
import {
  type LastChannelRecord,
  readLastChannel,
  readZapHistoryEntry,
  type ZapHistoryEntry,
} from './watched_channel.ts';

const LAST_CHANNEL = 'live.lastChannel.v1.';
const LAST_CHANNEL_BY_SOURCE = 'live.lastChannel.bySource.v1.';
const ZAP_HISTORY = 'live.zapHistory.v1.';
const MAX_ENTRIES = 20;

/** For each source, its last channel: `channelId`, `channelName` and `watchedAt`. */
export type LastChannelMap = ReadonlyMap<string, JsonObject>;

export interface LiveHistoryAccess {
  readonly store: KeyValueStore;
  readonly readScope: ReadUserScope;
  readonly queueSyncOp: QueueSyncOp;
  readonly clock: Clock;
}

/** The live channels that were watched last. Each profile has its own, guests too. */
export class LiveHistoryRepository {
  readonly zapHistoryChanges = new Broadcast();
  private readonly runSerialised = createWorkQueue();

  constructor(private readonly access: LiveHistoryAccess) {}

  lastChannelKey(): Promise<string> {
    return this.keyOf(LAST_CHANNEL);
  }

  async loadLastChannel(): Promise<LastChannelRecord | undefined> {
    return readLastChannel(await this.load(await this.lastChannelKey()));
  }

  async saveLastChannel(record: LastChannelRecord): Promise<void> {
    const [key, mapKey] = await Promise.all([
      this.lastChannelKey(),
      this.keyOf(LAST_CHANNEL_BY_SOURCE),
    ]);
    await this.runSerialised(() => this.write(key, record));
    const sourceId = record.sourceId?.trim();
    if (!sourceId) return;
    const { channelId, channelName } = record;
    const watchedAt = this.access.clock().toISOString();
    await this.changeMap(mapKey, (channels) =>
      new Map(channels).set(sourceId, { channelId, channelName, watchedAt }),
    );
    await this.access.queueSyncOp({
      entity: 'liveLastChannel',
      action: 'put',
      identity: SyncIdentity.fromValues({ source_id: sourceId }),
      data: { channel_id: channelId, channel_name: channelName },
    });
  }

  async loadLastChannelMap(): Promise<LastChannelMap> {
    return this.loadMap(await this.keyOf(LAST_CHANNEL_BY_SOURCE));
  }

  async changeLastChannelMap(edit: (channels: LastChannelMap) => LastChannelMap): Promise<void> {
    await this.changeMap(await this.keyOf(LAST_CHANNEL_BY_SOURCE), edit);
  }

  saveLastChannelMap(channels: LastChannelMap): Promise<void> {
    return this.changeLastChannelMap(() => channels);
  }

  /** The newest first. */
  async loadZapHistory(): Promise<readonly ZapHistoryEntry[]> {
    return this.loadEntries(await this.keyOf(ZAP_HISTORY));
  }

  async recentZapHistory(): Promise<readonly ZapHistoryEntry[]> {
    return (await this.loadZapHistory()).slice(0, MAX_ENTRIES);
  }

  async addZapHistoryEntry(entry: ZapHistoryEntry): Promise<void> {
    const newest = { ...entry, watchedAt: entry.watchedAt ?? this.access.clock() };
    const { channelId, channelName } = entry;
    await this.changeZapHistory((entries) =>
      cut([newest, ...entries.filter((other) => other.channelId !== channelId)]),
    );
    const sourceId = entry.sourceId?.trim();
    if (!sourceId) return;
    await this.access.queueSyncOp({
      entity: 'zapHistory',
      action: 'put',
      identity: SyncIdentity.fromValues({ source_id: sourceId, channel_id: channelId }),
      data: { channel_name: channelName },
    });
  }

  saveZapHistory(entries: readonly ZapHistoryEntry[]): Promise<void> {
    return this.changeZapHistory(() => entries);
  }

  async changeZapHistory(
    edit: (entries: readonly ZapHistoryEntry[]) => readonly ZapHistoryEntry[],
  ): Promise<void> {
    const key = await this.keyOf(ZAP_HISTORY);
    await this.runSerialised(async () => this.write(key, edit(await this.loadEntries(key))));
    this.zapHistoryChanges.send();
  }

  private changeMap(key: string, edit: (channels: LastChannelMap) => LastChannelMap) {
    return this.runSerialised(async () => {
      const channels = edit(await this.loadMap(key));
      if (channels.size === 0) await this.access.store.removeStoredKey(key);
      else await this.write(key, Object.fromEntries(channels));
    });
  }

  private async loadEntries(key: string): Promise<readonly ZapHistoryEntry[]> {
    const list = await this.load(key);
    if (!Array.isArray(list)) return [];
    return list.map(readZapHistoryEntry).filter((entry) => entry !== undefined);
  }

  private async loadMap(key: string): Promise<LastChannelMap> {
    const json = await this.load(key);
    const entries = isJsonObject(json) ? Object.entries(json) : [];
    return new Map(
      entries.filter((entry): entry is [string, JsonObject] => isJsonObject(entry[1])),
    );
  }

  /** Nothing for a text that can't be read: the next write replaces it. */
  private async load(key: string): Promise<unknown> {
    const text = await this.access.store.readStoredString(key);
    try {
      return text ? JSON.parse(text) : undefined;
    } catch {
      return undefined;
    }
  }

  private write(key: string, value: unknown): Promise<void> {
    return this.access.store.writeStoredString(key, JSON.stringify(value));
  }

  private async keyOf(prefix: string): Promise<string> {
    const scope = await this.access.readScope();
    return prefix + (scope ? `${scope.accountId}.${scope.profileId}` : 'unscoped');
  }
}

export const liveHistoryRepositoryProvider = provider(
  (ref) =>
    new LiveHistoryRepository({
      store: ref.watch(keyValueStoreProvider),
      readScope: ref.watch(userScopeReaderProvider),
      queueSyncOp: ref.watch(queueSyncOpProvider),
      clock: ref.watch(clockProvider),
    }),
);

function cut(entries: readonly ZapHistoryEntry[]): readonly ZapHistoryEntry[] {
  if (entries.length <= MAX_ENTRIES) return entries;
  console.log(
    `[Orvy][live] zap history truncated from ${entries.length} to ${MAX_ENTRIES} entries`,
  );
  return entries.slice(0, MAX_ENTRIES);
}
