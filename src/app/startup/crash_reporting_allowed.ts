import type { KeyValueStore } from '../storage/key_value_store.ts';

/** The terms in force. */
export const LEGAL_VERSION = '2026-09-30';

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
