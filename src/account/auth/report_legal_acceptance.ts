import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { LEGAL_VERSION } from '../../core/settings/legal_version.ts';
import { keyValueStoreProvider } from '../../core/storage/key_value_store.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { legalApiProvider } from './legal_api.ts';

/** Tells the backend once that an account accepted the terms. It never fails; the next call tries again. */
export async function reportLegalAcceptance(
  providers: Reader,
  accountId: string,
  accepted?: boolean,
): Promise<void> {
  try {
    const isAccepted = accepted ?? (await providers.read(appSettingsProvider).future).legalAccepted;
    if (!isAccepted) return;
    const store = providers.read(keyValueStoreProvider);
    const key = legalReportedVersionKey(accountId);
    if ((await store.readStoredString(key)) === LEGAL_VERSION) return;
    await providers.read(legalApiProvider).recordAcceptance(LEGAL_VERSION);
    await store.writeStoredString(key, LEGAL_VERSION);
  } catch (error) {
    console.error('[Orvy][legal] acceptance not recorded yet:', error);
  }
}

/** For an account that told it with its registration. It never fails. */
export async function storeReportedLegalVersion(
  providers: Reader,
  accountId: string,
): Promise<void> {
  const store = providers.read(keyValueStoreProvider);
  // Otherwise it is told once more.
  await store.writeStoredString(legalReportedVersionKey(accountId), LEGAL_VERSION).catch(() => {});
}

function legalReportedVersionKey(accountId: string): string {
  return `legal.reportedVersion.${accountId}`;
}
