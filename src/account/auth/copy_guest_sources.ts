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
  await storage.change(storageKeyOf(accountId), (records) => {
    const known = new Set(records.map(({ id }) => id));
    // Those that the account's other devices have are left out when its list is read.
    const untold = records.filter((record) => SourceRecord.isOnlyHere(record));
    const added = ofGuest
      .filter(({ id }) => !known.has(id))
      // They are sent when a profile has been chosen. Until then the backend doesn't know them.
      .map((record) => SourceRecord.added({ ...record, updatedAt: undefined }))
      .filter((record) => !isUnsentCopy(record, untold));
    return added.length > 0 ? [...records, ...added] : records;
  });
}
