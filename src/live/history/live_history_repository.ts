/*
 * Keeps what was watched last as JSON text in the key-value store: one last channel, a map of last
 * channels by source, and a zap history, under keys that depend on the user scope. Edits that
 * build on stored data read, change and write inside one task of a shared work queue, so that two
 * of them can't overwrite each other's result. Saving a watched channel also hands a change to the
 * sync outbox when its source is known, while the methods that take in the backend's data only
 * write locally. Text or entries that can't be read count as absent instead of failing.
 */
import { type Clock, clockProvider } from '../../core/environment/clock.ts';
import {
  type QueueSyncOp,
  queueSyncOpProvider,
  type SyncChange,
} from '../../core/outbox/queue_sync_op.ts';
import { SyncIdentity } from '../../core/outbox/sync_identity.ts';
import {
  type ReadUserScope,
  type UserScope,
  userScopeReaderProvider,
} from '../../core/session/user_scope.ts';
import { type KeyValueStore, keyValueStoreProvider } from '../../core/storage/key_value_store.ts';
import { createWorkQueue } from '../../core/storage/work_queue.ts';
import { isJsonObject, type JsonObject } from '../../platform/json/json_object.ts';
import { provider } from '../../platform/providers/providers.ts';
import { Broadcast } from '../../platform/streams/broadcast.ts';
import { lastChannelOf, type LastChannelMap, newestFirst } from './latest_channels.ts';
import {
  type LastChannelRecord,
  readLastChannel,
  readZapHistoryEntry,
  type ZapHistoryEntry,
} from './watched_channel.ts';

const LAST_CHANNEL = 'live.lastChannel.v1.';
const LAST_CHANNEL_BY_SOURCE = 'live.lastChannel.bySource.v1.';
const ZAP_HISTORY = 'live.zapHistory.v1.';
/** What each key of the history begins with. */
export const LIVE_HISTORY_PREFIXES = [LAST_CHANNEL, LAST_CHANNEL_BY_SOURCE, ZAP_HISTORY];
/**
 * Holds for the stored history when an entry is added or the backend's list is taken in, and again
 * for what recentZapHistory returns.
 */
const MAX_ENTRIES = 20;

export interface LiveHistoryAccess {
  readonly store: KeyValueStore;
  readonly readScope: ReadUserScope;
  readonly queueSyncOp: QueueSyncOp;
  readonly clock: Clock;
}

/** The live channels that were watched last. Each profile has its own, guests too. */
export class LiveHistoryRepository {
  /**
   * Sent after a write of the zap history, with no data: a listener loads the list again. The last
   * channels don't send it.
   */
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
    // Read once and used for both keys and the sync change, so that a profile switch during the
    // awaits can't split one save between two profiles.
    const scope = await this.access.readScope();
    // Queued although it reads nothing, since replaceLastChannels reads and writes this key within
    // a task of its own.
    await this.runSerialised(() => this.write(keyOf(LAST_CHANNEL, scope), record));
    const sourceId = record.sourceId?.trim();
    // A missing or blank source still leaves the last channel stored above, but there is nothing
    // to file it under in the map or to sync it by.
    if (!sourceId) return;
    const { channelId, channelName } = record;
    const watchedAt = this.access.clock().toISOString();
    await this.changeMap(keyOf(LAST_CHANNEL_BY_SOURCE, scope), (channels) =>
      new Map(channels).set(sourceId, { channelId, channelName, watchedAt }),
    );
    const change: SyncChange = {
      entity: 'liveLastChannel',
      action: 'put',
      identity: SyncIdentity.fromValues({ source_id: sourceId }),
      data: { channel_id: channelId, channel_name: channelName },
    };
    await this.access.queueSyncOp(change, scope);
  }

  async loadLastChannelMap(): Promise<LastChannelMap> {
    return this.loadMap(await this.keyOf(LAST_CHANNEL_BY_SOURCE));
  }

  /**
   * Replaces the whole map whatever was stored. The single last channel stays as it is, and no
   * sync change is queued.
   */
  async saveLastChannelMap(channels: LastChannelMap): Promise<void> {
    await this.changeMap(await this.keyOf(LAST_CHANNEL_BY_SOURCE), () => channels);
  }

  /**
   * For what the backend sends of a profile: its last channel follows from those of its sources. Nothing
   * is written when the very same map comes back.
   */
  replaceLastChannels(
    scope: UserScope | undefined,
    edit: (channels: LastChannelMap) => LastChannelMap,
  ): Promise<void> {
    const key = keyOf(LAST_CHANNEL, scope);
    const mapKey = keyOf(LAST_CHANNEL_BY_SOURCE, scope);
    // Both keys are handled in one task, so no other queued edit comes between the map and the
    // last channel that is derived from it.
    return this.runSerialised(async () => {
      const before = await this.loadMap(mapKey);
      const channels = edit(before);
      // Compared by identity: loadMap builds a new Map each time, so only an edit that returns its
      // own argument stops here. An equal copy is written.
      if (channels === before) return;
      await this.writeMap(mapKey, channels);
      const last = lastChannelOf(channels, readLastChannel(await this.load(key)));
      if (last) await this.write(key, last);
      else await this.access.store.removeStoredKey(key);
    });
  }

  /** The newest first. */
  async loadZapHistory(): Promise<readonly ZapHistoryEntry[]> {
    return this.loadEntries(await this.keyOf(ZAP_HISTORY));
  }

  async recentZapHistory(): Promise<readonly ZapHistoryEntry[]> {
    return (await this.loadZapHistory()).slice(0, MAX_ENTRIES);
  }

  async addZapHistoryEntry(entry: ZapHistoryEntry): Promise<void> {
    const scope = await this.access.readScope();
    // A time that the entry brings along is kept; the clock only fills in a missing one.
    const newest = { ...entry, watchedAt: entry.watchedAt ?? this.access.clock() };
    const { channelId, channelName } = entry;
    // The channel's earlier entry goes before the new one is put in front, so a channel that is
    // watched again moves up instead of appearing twice.
    await this.changeZapHistory(scope, (entries) =>
      cut([newest, ...entries.filter((other) => other.channelId !== channelId)]),
    );
    const sourceId = entry.sourceId?.trim();
    if (!sourceId) return;
    const change: SyncChange = {
      entity: 'zapHistory',
      action: 'put',
      identity: SyncIdentity.fromValues({ source_id: sourceId, channel_id: channelId }),
      data: { channel_name: channelName },
    };
    await this.access.queueSyncOp(change, scope);
  }

  /** For what the backend sends of a profile. */
  replaceZapHistory(
    scope: UserScope,
    edit: (entries: readonly ZapHistoryEntry[]) => readonly ZapHistoryEntry[],
  ): Promise<void> {
    // Sorted before it is cut, so the entries beyond the limit are the oldest ones, in whatever
    // order the edit returned them.
    return this.changeZapHistory(scope, (entries) =>
      newestFirst(edit(entries)).slice(0, MAX_ENTRIES),
    );
  }

  /** For one that a guest deleted: the id of a playlist's channel is its address, password included. */
  async forgetGuestSource(sourceId: string): Promise<void> {
    // The undefined scope stands for the guest's keys. Returning the same map when the source
    // isn't in it leaves the last channel untouched.
    await this.replaceLastChannels(undefined, (channels) =>
      channels.has(sourceId) ? new Map([...channels].filter(([id]) => id !== sourceId)) : channels,
    );
    await this.changeZapHistory(undefined, (entries) =>
      entries.filter((entry) => entry.sourceId !== sourceId),
    );
  }

  private async changeZapHistory(
    scope: UserScope | undefined,
    edit: (entries: readonly ZapHistoryEntry[]) => readonly ZapHistoryEntry[],
  ): Promise<void> {
    const key = keyOf(ZAP_HISTORY, scope);
    // The load belongs inside the task: read before it, the list could lack an entry that a
    // waiting task is about to add.
    await this.runSerialised(async () => this.write(key, edit(await this.loadEntries(key))));
    this.zapHistoryChanges.send();
  }

  private changeMap(key: string, edit: (channels: LastChannelMap) => LastChannelMap) {
    return this.runSerialised(async () => this.writeMap(key, edit(await this.loadMap(key))));
  }

  /**
   * An empty map is stored as no key at all, which loadMap reads back as an empty map.
   */
  private writeMap(key: string, channels: LastChannelMap): Promise<void> {
    return channels.size === 0
      ? this.access.store.removeStoredKey(key)
      : this.write(key, Object.fromEntries(channels));
  }

  private async loadEntries(key: string): Promise<readonly ZapHistoryEntry[]> {
    const list = await this.load(key);
    if (!Array.isArray(list)) return [];
    // Each entry is judged alone, so one that is broken costs only itself and not the whole
    // history.
    return list.map(readZapHistoryEntry).filter((entry) => entry !== undefined);
  }

  private async loadMap(key: string): Promise<LastChannelMap> {
    const json = await this.load(key);
    const entries = isJsonObject(json) ? Object.entries(json) : [];
    // Values that aren't objects are dropped: of {"s1": {…}, "s2": 5} only s1 remains.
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

  /**
   * JSON leaves out undefined fields and turns a Date into ISO text, which is why the readers
   * accept missing fields and parse watchedAt again.
   */
  private write(key: string, value: unknown): Promise<void> {
    return this.access.store.writeStoredString(key, JSON.stringify(value));
  }

  private async keyOf(prefix: string): Promise<string> {
    return keyOf(prefix, await this.access.readScope());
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

/**
 * Account a1 with profile p2 gives "live.zapHistory.v1.a1.p2"; without a scope it is
 * "live.zapHistory.v1.unscoped". Changing this format would leave stored histories behind under
 * their old keys.
 */
function keyOf(prefix: string, scope: UserScope | undefined): string {
  return prefix + (scope ? `${scope.accountId}.${scope.profileId}` : 'unscoped');
}

/**
 * With 20 entries stored, a new channel makes 21 and the last one falls off; one that was already
 * among them makes 20 again, and nothing is cut or logged.
 */
function cut(entries: readonly ZapHistoryEntry[]): readonly ZapHistoryEntry[] {
  if (entries.length <= MAX_ENTRIES) return entries;
  console.log(
    `[Orvy][live] zap history truncated from ${entries.length} to ${MAX_ENTRIES} entries`,
  );
  return entries.slice(0, MAX_ENTRIES);
}
