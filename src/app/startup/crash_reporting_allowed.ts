import { LEGAL_VERSION } from '../../core/settings/legal_version.ts';
import type { KeyValueStore } from '../../core/storage/key_value_store.ts';

/** Only with the present terms accepted, and unless the user declined reports. */
export async function isCrashReportingAllowed(store: KeyValueStore): Promise<boolean> {
  try {
    const accepted = await store.readStoredString('settings.legal.acceptedVersion');
    if (accepted !== LEGAL_VERSION) return false;
    return (await store.readStoredBool('settings.privacy.crashReports')) ?? true;
  } catch {
    // Who can't be asked did not agree.
    return false;
  }
}
