export const GUEST_KEY = 'sources.records.v2.guest';
/** Written by earlier versions; only read. */
export const OLDER_KEY = 'sources.records.v1';
export const ACCOUNT_KEY_PREFIX = 'sources.records.v2.account.';

/** Where the sources of an account lie; those of a guest where there is none. */
export function storageKeyOf(accountId: string | undefined): string {
  const id = accountId?.trim();
  return id ? ACCOUNT_KEY_PREFIX + id : GUEST_KEY;
}
