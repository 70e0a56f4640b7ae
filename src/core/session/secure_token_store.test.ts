/*
 * Runs the token store over real preferences and secrets in a temporary folder, made anew for each
 * test, and swaps in failing or watched secrets where a test needs them. Together the tests hold
 * the store to a few rules: a pair is saved whole or not at all, an older copy in the preferences
 * is moved out, and failures are reported instead of thrown. The last two tables check how a
 * backend answer becomes tokens.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createPreferences } from '../../../host/preferences/preferences.ts';
import { createSecrets } from '../../../host/secrets/secrets.ts';
import { temporaryFolder } from '../../../test/temporary_folder.ts';
import type { HostSecrets } from '../../platform/host/secrets.ts';
import { AppErrorReporter } from '../reporting/report_handled_error.ts';
import { KeyValueStore } from '../storage/key_value_store.ts';
import { AuthTokens, parseAuthTokens } from './auth_tokens.ts';
import { SecureTokenStore } from './secure_token_store.ts';

const now = new Date('2026-12-24T20:00:00Z');
const tokens = new AuthTokens('access', 'refresh', 'Bearer', now);
const PREFIX = 'secure.session.fallback.';
/**
 * The expiry has six digits of fraction, more than a Date can hold, and must still be readable.
 */
const copy = {
  'session.accessToken': 'old access',
  'session.refreshToken': 'old refresh',
  'session.tokenType': 'Bearer',
  'session.expiresAt': '2026-01-05T18:30:00.123456Z',
};

const fail = () => Promise.reject(new Error('locked'));

let folder: string;
let secrets: HostSecrets;
let preferences: KeyValueStore;
let store: SecureTokenStore;

beforeEach(async () => {
  folder = await temporaryFolder();
  // A key ring that holds nothing and refuses to keep anything; the secrets made with it must
  // still work, as the tests read back through them.
  const noKeyRing = { read: async () => undefined, keep: fail };
  secrets = await createSecrets(folder, noKeyRing);
  preferences = new KeyValueStore(await createPreferences(folder));
  store = storeOver(secrets);
});

afterEach(() => {
  vi.restoreAllMocks();
});

function storeOver(given: HostSecrets): SecureTokenStore {
  return new SecureTokenStore({ secrets: given, jobs: { run: fail } }, preferences);
}

async function leaveCopy(): Promise<void> {
  for (const [key, value] of Object.entries(copy)) {
    await preferences.writeStoredString(PREFIX + key, value);
  }
}

test('a pair comes back as it was saved, and a clear right behind a save leaves nothing', async () => {
  await store.saveTokens(tokens);
  expect(await store.readTokens()).toEqual(tokens);
  // Both calls start without waiting for each other, so the clear must take effect after the save
  // that was called first.
  await Promise.all([store.saveTokens(tokens), store.clear()]);
  expect(await store.readTokens()).toBeUndefined();
  expect(await secrets.readAll()).toEqual({});
});

// The secrets hold a different pair beforehand, which shows that the copy replaces it and doesn't
// just fill a gap.
test('a copy left in the preferences wins and moves to the secrets', async () => {
  await store.saveTokens(tokens);
  await leaveCopy();
  expect(await store.readTokens()).toMatchObject({ accessToken: 'old access' });
  expect(await secrets.readAll()).toMatchObject({ 'session.refreshToken': 'old refresh' });
  expect(await preferences.storedKeys()).toEqual(new Set());
});

test('a set with a broken expiry is no session', async () => {
  await store.saveTokens(tokens);
  // V8's Date reads a word followed by a small number as a month, so a check for an invalid Date
  // alone would let this text pass.
  await secrets.change({ 'session.expiresAt': 'device 12' });
  expect(await store.readTokens()).toBeUndefined();
});

test('where the secrets fail, nothing is written elsewhere and each failure is reported', async () => {
  const report = vi.spyOn(AppErrorReporter, 'report');
  store = storeOver({ readAll: fail, read: fail, change: fail, takeDamage: fail });
  await leaveCopy();
  // The copy is handed out once although it can't be moved, and it is gone from the preferences
  // afterwards, so the second read finds nothing. The first read accounts for two reports, one for
  // reading and one for the failed move.
  expect(await store.readTokens()).toMatchObject({ accessToken: 'old access' });
  expect(await store.readTokens()).toBeUndefined();
  await store.saveTokens(tokens);
  await store.clear();
  expect(await preferences.storedKeys()).toEqual(new Set());
  expect(report.mock.calls.map(([, origin]) => origin)).toEqual([
    'secure_storage_read_session',
    'secure_storage_write_session',
    'secure_storage_read_session',
    'secure_storage_write_session',
    'secure_storage_clear_session',
  ]);
});

test('whatever write of a save is the last one before a crash, no pair is mixed', async () => {
  await store.saveTokens(tokens);
  const next = new AuthTokens('next', 'next', 'Next', now);
  const found: unknown[] = [];
  const watched: HostSecrets = {
    ...secrets,
    async change(values) {
      const isDone = await secrets.change(values);
      // Reads through a fresh store after each write, as a restart at that point would. Finding
      // exactly one result, the new pair, proves that a save is a single change; one write per
      // member would show mixed pairs here.
      found.push(await storeOver(secrets).readTokens());
      return isDone;
    },
  };
  await storeOver(watched).saveTokens(next);
  expect(found).toEqual([next]);
});

test('a pair that can not be saved leaves no older one, which nobody takes any more', async () => {
  await store.saveTokens(tokens);
  // Only the first change fails and later ones get through, so the store is able to remove the
  // older pair after its save has failed.
  const change = vi
    .fn((values: Parameters<HostSecrets['change']>[0]) => secrets.change(values))
    .mockImplementationOnce(fail);
  await storeOver({ ...secrets, change }).saveTokens(tokens);
  expect(await secrets.readAll()).toEqual({});
});

// A missing lifetime counts as 900 seconds and 59.9 is cut to 59. The pair is still good at the
// exact end and expired one millisecond later.
test.each([
  [{ access_token: 'a', refresh_token: 'r' }, 'Bearer', 900],
  [{ expires_in: 59.9, token_type: 'Token' }, 'Token', 59],
])('the answer %j lasts as long as it says', (json, tokenType, seconds) => {
  const parsed = parseAuthTokens(json, now);
  expect(parsed.tokenType).toBe(tokenType);
  const end = now.getTime() + seconds * 1000;
  expect([parsed.isExpired(new Date(end)), parsed.isExpired(new Date(end + 1))]).toEqual([
    false,
    true,
  ]);
});

// Defaults stand in for absent members only; one of the wrong type throws, even a number written
// as text.
test.each([{ access_token: 1 }, { expires_in: '900' }])('the answer %j is refused', (json) => {
  expect(() => parseAuthTokens(json, now)).toThrow(TypeError);
});
