import { signedInSessionProvider } from '../../core/session/account_session.ts';
import { userScopeReaderProvider } from '../../core/session/user_scope.ts';
import { keyValueStoreProvider } from '../../core/storage/key_value_store.ts';
import { createWorkQueue } from '../../core/storage/work_queue.ts';
import { appLocaleProvider } from '../../core/texts/app_locale.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { startupProfileSyncProvider } from '../sync/startup_profile_sync.ts';
import { renewSnapshots } from './enrich_snapshots.ts';

const LANGUAGE = 'account.titlesLanguage.v1.';

const runInTurn = createWorkQueue();

/** What a profile watches and likes is kept with names in one language: a change looks them up anew. */
export function followTitlesLanguage(providers: Reader): Promise<void> {
  // Names of an earlier language must not come after those of the latest.
  return runInTurn(() => renewNames(providers));
}

async function renewNames(providers: Reader): Promise<void> {
  // Until then the settings may be those of the profile before.
  if (providers.read(startupProfileSyncProvider).status !== 'ready') return;
  if (providers.read(signedInSessionProvider).value?.offline !== false) return;
  const scope = await providers.read(userScopeReaderProvider)();
  if (!scope) return;
  const key = `${LANGUAGE}${scope.accountId}.${scope.profileId}`;
  const store = providers.read(keyValueStoreProvider);
  const locale = providers.read(appLocaleProvider);
  const known = await store.readStoredString(key);
  if (known === locale) return;
  if (known !== undefined) await renewSnapshots(providers);
  await store.writeStoredString(key, locale);
}
