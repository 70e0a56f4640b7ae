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
import { encodeGroupPreferences, GROUP_ORDER_ENTRY } from './encode_group_preferences.ts';

const KEY_PREFIX = 'live.groupPreferences.v1.';
/** Marks those that the backend has yet to send back. */
const UNSENT_PREFIX = 'live.groupPreferences.dirty.v1.';

export interface GroupPreferences {
  /** A group that is missing is shown. */
  readonly visibility: ReadonlyMap<string, boolean>;
  readonly order: readonly string[];
}

interface SaveOptions {
  /** The stored one where none is given. */
  readonly order?: readonly string[];
  readonly queueSync?: boolean;
  /** Whose they are; those of the profile in use when left out. */
  readonly scope?: UserScope;
}

type Edit = (readStored: () => Promise<GroupPreferences>) => Promise<GroupPreferences>;

/** Which groups of a source the user sees, and in what order. Each profile has its own, guests too. */
export class LiveGroupPreferencesRepository {
  /** Tells the source whose preferences were stored. */
  readonly changes = new Broadcast<string>();
  private readonly runSerialised = createWorkQueue();

  constructor(
    private readonly store: KeyValueStore,
    private readonly readScope: ReadUserScope,
    private readonly queueSyncOp: QueueSyncOp,
  ) {}

  async storageKey(sourceId: string): Promise<string> {
    return keyOf(await this.readScope(), sourceId);
  }

  /** With what is being stored. Text that is no JSON is an error: hidden groups must not reappear by accident. */
  async read(sourceId: string): Promise<JsonObject> {
    const key = await this.storageKey(sourceId);
    return this.runSerialised(() => this.load(key));
  }

  async order(sourceId: string): Promise<readonly string[]> {
    return decodeGroupPreferences(await this.read(sourceId)).order;
  }

  async visibilityMap(sourceId: string): Promise<ReadonlyMap<string, boolean>> {
    return decodeGroupPreferences(await this.read(sourceId)).visibility;
  }

  /** Replaces the whole map: groups that are not in it are shown. A damaged text is repaired by it. */
  save(
    sourceId: string,
    visibility: ReadonlyMap<string, boolean>,
    { order, ...options }: SaveOptions = {},
  ): Promise<void> {
    return this.change(
      sourceId,
      async (readStored) => ({
        visibility,
        order: order ?? (await readStored().catch(() => undefined))?.order ?? [],
      }),
      options,
    );
  }

  setGroupVisible(sourceId: string, groupKey: string, visible: boolean): Promise<void> {
    return this.change(sourceId, async (readStored) => {
      const { visibility, order } = await readStored();
      return { visibility: new Map(visibility).set(groupKey, visible), order };
    });
  }

  saveOrder(sourceId: string, order: readonly string[]): Promise<void> {
    return this.change(sourceId, async (readStored) => ({ ...(await readStored()), order }));
  }

  /** The sources of which a profile has preferences. */
  storedSources(scope: UserScope): Promise<readonly string[]> {
    return this.sourcesUnder(KEY_PREFIX, scope);
  }

  /** Stores what the backend sent for a profile; without preferences all groups are shown again. */
  async replace(
    scope: UserScope,
    sourceId: string,
    preferences: GroupPreferences | undefined,
  ): Promise<void> {
    const key = keyOf(scope, sourceId);
    // The stored text is not read: a damaged one is repaired by this.
    await this.runSerialised(async () => {
      if (preferences) await this.write(key, preferences);
      else await this.store.removeStoredKey(key);
      await this.mark(scope, sourceId, false);
    });
    this.changes.send(sourceId);
  }

  /** What the backend may never have heard of. */
  async unsentChanges(scope: UserScope): Promise<readonly SyncChange[]> {
    const sources = await this.sourcesUnder(UNSENT_PREFIX, scope);
    const stored = sources.map(async (sourceId) => {
      const preferences = await this.load(keyOf(scope, sourceId)).catch(() => undefined);
      return preferences ? [putOf(sourceId, preferences)] : [];
    });
    return (await Promise.all(stored)).flat();
  }

  private async change(
    sourceId: string,
    edit: Edit,
    { queueSync = true, scope: owner }: SaveOptions = {},
  ): Promise<void> {
    const scope = owner ?? (await this.readScope());
    const key = keyOf(scope, sourceId);
    await this.runSerialised(async () => {
      const next = await edit(async () => decodeGroupPreferences(await this.load(key)));
      await this.mark(scope, sourceId, queueSync);
      // Whatever ends the app in between, the backend sends the change back.
      if (queueSync) await this.queueSyncOp(putOf(sourceId, encoded(next)), scope);
      await this.write(key, next);
    });
    this.changes.send(sourceId);
  }

  private async mark(
    scope: UserScope | undefined,
    sourceId: string,
    isUnsent: boolean,
  ): Promise<void> {
    if (!scope) return;
    const key = keyOf(scope, sourceId, UNSENT_PREFIX);
    const isMarked = (await this.store.storedKeys()).has(key);
    if (isUnsent && !isMarked) await this.store.writeStoredBool(key, true);
    if (!isUnsent && isMarked) await this.store.removeStoredKey(key);
  }

  private async sourcesUnder(keyPrefix: string, scope: UserScope): Promise<readonly string[]> {
    const prefix = keyOf(scope, '', keyPrefix);
    const keys = [...(await this.store.storedKeys())].filter((key) => key.startsWith(prefix));
    return keys.map((key) => key.slice(prefix.length));
  }

  private write(key: string, preferences: GroupPreferences): Promise<void> {
    return this.store.writeStoredString(key, JSON.stringify(encoded(preferences)));
  }

  private async load(key: string): Promise<JsonObject> {
    const text = await this.store.readStoredString(key);
    const json: unknown = text ? JSON.parse(text) : {};
    return isJsonObject(json) ? json : {};
  }
}

export const liveGroupPreferencesRepositoryProvider = provider(
  (ref) =>
    new LiveGroupPreferencesRepository(
      ref.watch(keyValueStoreProvider),
      ref.watch(userScopeReaderProvider),
      ref.watch(queueSyncOpProvider),
    ),
);

function keyOf(scope: UserScope | undefined, sourceId: string, prefix = KEY_PREFIX): string {
  return prefix + (scope ? `${scope.accountId}.${scope.profileId}.${sourceId}` : sourceId);
}

function putOf(sourceId: string, preferences: JsonObject): SyncChange {
  const identity = SyncIdentity.fromValues({ source_id: sourceId });
  return { entity: 'liveGroup', action: 'put', identity, data: { preferences } };
}

function encoded({ visibility, order }: GroupPreferences): JsonObject {
  return encodeGroupPreferences(visibility, order);
}

export function decodeGroupPreferences(json: JsonObject): GroupPreferences {
  const { [GROUP_ORDER_ENTRY]: order, ...groups } = json;
  return {
    visibility: new Map(Object.entries(groups).map(([key, value]) => [key, value === true])),
    order: Array.isArray(order) ? order.filter((key) => typeof key === 'string') : [],
  };
}
