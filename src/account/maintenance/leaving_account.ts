import { hostProvider } from '../../core/environment/host_provider.ts';
import { reportHandledError } from '../../core/reporting/report_handled_error.ts';
import { readCurrentAccountId } from '../../core/session/user_scope.ts';
import { keyValueStoreProvider } from '../../core/storage/key_value_store.ts';
import { isJsonObject } from '../../platform/json/json_object.ts';
import { provider, type Ref } from '../../platform/providers/providers.ts';
import { sourceStorageProvider } from '../../sources/store/source_storage.ts';
import { sourcesNotifierProvider } from '../../sources/store/sources_notifier.ts';
import { GUEST_KEY, OLDER_KEY, storageKeyOf } from '../../sources/store/storage_keys.ts';
import { runPausedProvider } from '../sync/run_paused.ts';

const KEY = 'account.leaving.v1';

/** What a sign-out is to delete. */
export interface AccountTraces {
  readonly accountId: string;
  /** Of the account, and of guests before it. */
  readonly sourceIds: readonly string[];
  /** Nobody signs in to it again, so what was never sent goes, too. */
  readonly isAccountDeleted: boolean;
}

/** Deletes what an account that signs out leaves on this device, also when the app ends in the middle of it. */
export class LeavingAccount {
  private deletion: Promise<void> = Promise.resolve();

  constructor(private readonly ref: Ref) {}

  /**
   * Ends when nothing is being deleted any more. To be awaited before the backend lets somebody in: the next
   * start would take his session for that of the account which was leaving, and keep its data.
   */
  get whenGone(): Promise<void> {
    return this.deletion;
  }

  /** To be awaited before the session is forgotten: then the next start can go on. */
  async findTraces(accountId: string, isAccountDeleted: boolean): Promise<AccountTraces> {
    const storage = this.ref.read(sourceStorageProvider);
    const keys = [storageKeyOf(accountId), GUEST_KEY, OLDER_KEY];
    const lists = await Promise.all(keys.map((key) => storage.readOwn(key)));
    const sourceIds = new Set(lists.flat().map(({ id }) => id.trim()));
    const ids = [...sourceIds].filter((id) => id !== '');
    const traces = { accountId, sourceIds: ids, isAccountDeleted };
    const text = JSON.stringify(traces);
    await this.ref.read(keyValueStoreProvider).writeStoredString(KEY, text).catch(reportFailure);
    return traces;
  }

  /** A failure is reported: it keeps nobody signed in. */
  deleteTraces(traces: AccountTraces): Promise<void> {
    this.deletion = this.delete(traces);
    return this.deletion;
  }

  /** Goes on where the last run of the app ended. */
  resume(): void {
    this.deletion = this.deleteRest().catch(reportFailure);
  }

  private async deleteRest(): Promise<void> {
    const preferences = this.ref.read(keyValueStoreProvider);
    const traces = readTraces(await preferences.readStoredString(KEY));
    if (!traces) return;
    // Without them nobody seems to be signed in, and a source that was never sent isn't found.
    await this.ref.read(hostProvider).secrets.readAll();
    // Whoever is still signed in did not get as far as leaving.
    if (await readCurrentAccountId(this.ref)) await preferences.removeStoredKey(KEY);
    else await this.delete(traces);
  }

  private async delete(traces: AccountTraces): Promise<void> {
    const { ref } = this;
    try {
      const { purgeAccountLocalData } = await import('./purge_account_local_data.ts');
      await ref.read(runPausedProvider)(() => purgeAccountLocalData(ref, traces));
    } catch (error) {
      reportFailure(error);
    }
    // The next start does the rest.
    if (!ref.isCurrent) return;
    ref.invalidate(sourcesNotifierProvider);
    await ref.read(keyValueStoreProvider).removeStoredKey(KEY).catch(reportFailure);
  }
}

export const leavingAccountProvider = provider((ref) => new LeavingAccount(ref));

function reportFailure(error: unknown): void {
  reportHandledError(error, { message: 'Failed to delete the data of an account' });
}

function readTraces(text = ''): AccountTraces | undefined {
  const json: unknown = text === '' ? undefined : JSON.parse(text);
  if (!isJsonObject(json) || typeof json.accountId !== 'string') return undefined;
  const { accountId, sourceIds, isAccountDeleted } = json;
  const ids = Array.isArray(sourceIds) ? sourceIds : [];
  return {
    accountId,
    sourceIds: ids.filter((id) => typeof id === 'string'),
    isAccountDeleted: isAccountDeleted === true,
  };
}
