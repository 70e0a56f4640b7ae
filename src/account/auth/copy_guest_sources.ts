import type { Reader } from '../../platform/providers/providers.ts';
import { SourceRecord } from '../../sources/records/source_record.ts';
import { isUnsentCopy } from '../../sources/store/merge_remote_sources.ts';
import { sourceStorageProvider } from '../../sources/store/source_storage.ts';
import { GUEST_KEY, storageKeyOf } from '../../sources/store/storage_keys.ts';

/** Gives an account what was added before it signed in. The guest keeps a copy for the time after. */
export async function copyGuestSourcesToAccount(
  providers: Reader,
  accountId: string,
): Promise<void> {
  const storage = providers.read(sourceStorageProvider);
  const ofGuest = (await storage.read(GUEST_KEY))
    .filter(({ syncState }) => syncState !== 'pendingDelete')
    .toSorted((a, b) => a.sortOrder - b.sortOrder);
  const addedAgain = new Set<string>();
  await storage.change(storageKeyOf(accountId), (records) => {
    const inUse = records.filter(({ syncState }) => syncState !== 'pendingDelete');
    const known = new Set(inUse.map(({ id }) => id));
    // Those that the account's other devices have are left out when its list is read.
    const untold = records.filter((record) => SourceRecord.isOnlyHere(record));
    const missing = ofGuest
      .filter(({ id }) => !known.has(id))
      // They are sent when a profile has been chosen. Until then the backend doesn't know them.
      .map((record) => SourceRecord.added({ ...record, updatedAt: undefined }));
    for (const record of missing) if (isUnsentCopy(record, untold)) addedAgain.add(record.id);
    const added = missing.filter(({ id }) => !addedAgain.has(id));
    if (added.length === 0) return records;
    const others = records.filter((record) => !added.some(({ id }) => id === record.id));
    return [...others, ...added];
  });
  // Once the account deletes its own, the guest's would come back with the next sign-in.
  if (addedAgain.size > 0) {
    await storage.change(GUEST_KEY, (records) => records.filter(({ id }) => !addedAgain.has(id)));
  }
}
