import { type Clock, clockProvider } from '../../core/environment/clock.ts';
import { readCachedDeviceId } from '../../core/environment/device_id.ts';
import type { SyncChange, SyncOpEnqueuer } from '../../core/outbox/queue_sync_op.ts';
import { syncOpEnqueuerProvider } from '../../core/outbox/queue_sync_op.ts';
import { randomHexId } from '../../core/outbox/random_hex_id.ts';
import { type IdReader, readCurrentAccountId } from '../../core/session/user_scope.ts';
import { provider } from '../../platform/providers/providers.ts';
import { Broadcast } from '../../platform/streams/broadcast.ts';
import { SourceRecord } from '../records/source_record.ts';
import { sourceDelete, sourcePut } from '../records/source_sync_change.ts';
import type { SourceChange } from './source_change.ts';
import { type SourceStorage, sourceStorageProvider } from './source_storage.ts';
import { GUEST_KEY, storageKeyOf } from './storage_keys.ts';

export interface SourcesRepositoryOptions {
  readonly storage: SourceStorage;
  /** Whose sources these are: asked at every operation. None for a guest. */
  readonly readAccountId: IdReader;
  readonly clock: Clock;
  /** Without it changes stay on this device. */
  readonly enqueue?: SyncOpEnqueuer;
  readonly readDeviceId?: () => string | undefined;
}

type Edit = (record: SourceRecord) => SourceRecord;

/** The user's sources. What the user changes goes to the other devices; what checks find does not. */
export class SourcesRepository {
  /** What arrived from other devices. */
  readonly changes = new Broadcast<SourceChange>();

  constructor(private readonly options: SourcesRepositoryOptions) {}

  async storageKey(): Promise<string> {
    return storageKeyOf(await this.options.readAccountId());
  }

  /** All of them, also those that are being deleted. */
  async loadRecords(): Promise<readonly SourceRecord[]> {
    return this.options.storage.read(await this.storageKey());
  }

  /** In the user's order. */
  async listSources(): Promise<readonly SourceRecord[]> {
    const records = await this.loadRecords();
    return records.filter(isKept).toSorted((a, b) => a.sortOrder - b.sortOrder);
  }

  async findById(id: string): Promise<SourceRecord | undefined> {
    return (await this.loadRecords()).find((record) => record.id === id && isKept(record));
  }

  /** Every change goes through here. Nothing is written when the very same list comes back. */
  async mutateRecords(
    transform: (records: readonly SourceRecord[]) => readonly SourceRecord[],
  ): Promise<void> {
    await this.options.storage.change(await this.storageKey(), transform);
  }

  /** Adds a source. It takes the place of one with the same id, even of one that is being deleted. */
  async upsertSource(record: SourceRecord): Promise<void> {
    let added = SourceRecord.added(record);
    await this.mutateRecords((records) => {
      const index = records.findIndex(({ id }) => id === record.id);
      const stored = records[index];
      if (!stored) return [...records, added];
      added = SourceRecord.edited(stored, record);
      return records.with(index, added);
    });
    await this.queueSourcePut(added);
  }

  /**
   * Changes a source as it is at that moment, so that nothing done meanwhile is undone. Answers none
   * for a source that is gone.
   */
  async editSource(id: string, edit: Edit): Promise<SourceRecord | undefined> {
    const [edited] = await this.editSources(new Map([[id, edit]]));
    return edited;
  }

  /** The order of these sources is that of their ids. */
  async reorderSources(ids: readonly string[]): Promise<void> {
    const edits = ids.map((id, sortOrder): [string, Edit] => [
      id,
      (record) => SourceRecord.copyWith(record, { sortOrder }),
    ]);
    await this.editSources(new Map(edits));
  }

  async setSourceActive(id: string, isActive: boolean): Promise<void> {
    await this.editSource(id, (record) => SourceRecord.copyWith(record, { isActive }));
  }

  /**
   * Keeps what checking and indexing found, and nothing else of the edited record: the user may change
   * it meanwhile. Answers none for a source that is gone.
   */
  async updateRuntimeState(id: string, edit: Edit): Promise<SourceRecord | undefined> {
    let updated: SourceRecord | undefined;
    const update = (records: readonly SourceRecord[]) => {
      const index = records.findIndex((record) => record.id === id && isKept(record));
      const stored = records[index];
      if (!stored) return records;
      updated = SourceRecord.withRuntimeFacts(stored, edit(stored));
      return records.with(index, updated);
    };
    await this.options.storage.change(await this.storageKey(), update, { isFinding: true });
    return updated;
  }

  /** For what the backend sends of an account: writes its list, then tells what changed in it. */
  async replaceRecords(
    accountId: string,
    edit: (records: readonly SourceRecord[]) => {
      readonly records: readonly SourceRecord[];
      readonly changes: readonly SourceChange[];
    },
  ): Promise<void> {
    let changes: readonly SourceChange[] = [];
    await this.options.storage.change(storageKeyOf(accountId), (before) => {
      const next = edit(before);
      ({ changes } = next);
      return next.records;
    });
    for (const change of changes) this.changes.send(change);
  }

  /** Answers whether the other devices must hear of it: then `queueSourceDelete` tells them. A guest has none. */
  async deleteSource(id: string): Promise<boolean> {
    const key = await this.storageKey();
    let isKnownElsewhere = false;
    await this.options.storage.change(key, (records) => {
      const stored = records.find((record) => record.id === id);
      if (!stored) return records;
      isKnownElsewhere =
        key !== GUEST_KEY &&
        (this.options.enqueue !== undefined ||
          stored.updatedAt !== undefined ||
          stored.syncState === 'synced');
      if (!isKnownElsewhere) return records.filter((record) => record.id !== id);
      const deleted = SourceRecord.deleted(stored);
      return records.map((record) => (record.id === id ? deleted : record));
    });
    return isKnownElsewhere;
  }

  async queueSourcePut(record: SourceRecord): Promise<void> {
    const change = record.syncState === 'synced' ? undefined : sourcePut(record);
    if (change) await this.queue(change);
  }

  queueSourceDelete(id: string): Promise<void> {
    return this.queue(sourceDelete(id));
  }

  private async editSources(edits: ReadonlyMap<string, Edit>): Promise<SourceRecord[]> {
    const edited: SourceRecord[] = [];
    await this.mutateRecords((records) => {
      const next = records.map((record) => {
        const edit = isKept(record) ? edits.get(record.id) : undefined;
        if (!edit) return record;
        const changed = SourceRecord.edited(record, edit(record));
        edited.push(changed);
        return changed;
      });
      return edited.length > 0 ? next : records;
    });
    for (const record of edited) await this.queueSourcePut(record);
    return edited;
  }

  private async queue(change: SyncChange): Promise<void> {
    const { enqueue, clock, readDeviceId } = this.options;
    const deviceId = readDeviceId?.();
    await enqueue?.({ opId: randomHexId(), ...change, createdAt: clock(), deviceId });
  }
}

export const sourcesRepositoryProvider = provider(
  (ref) =>
    new SourcesRepository({
      storage: ref.watch(sourceStorageProvider),
      readAccountId: () => readCurrentAccountId(ref),
      clock: ref.watch(clockProvider),
      enqueue: ref.watch(syncOpEnqueuerProvider),
      readDeviceId: readCachedDeviceId,
    }),
);

function isKept(record: SourceRecord): boolean {
  return record.syncState !== 'pendingDelete';
}
