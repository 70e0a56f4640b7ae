/*
 * Checks how the stored list and the account's list become one: which copy of a source wins, and
 * when a guest's addition counts as one the account already has. The merge is called directly with
 * made-up records, so no storage takes part.
 */
import { expect, test } from 'vitest';
import { sourceOf } from '../testing/source_of.ts';
import { mergeRemoteSources } from './merge_remote_sources.ts';

const askedAt = new Date('2026-07-01T20:00:00Z');

// A push at 19:59:59 is already in the answer, so the remote 'Old' wins; one at 20:00:01 came too
// late for it, so the own 'New' stays.
test.each([
  ['before', 'Old', '2026-07-01T19:59:59.000Z'],
  ['after', 'New', '2026-07-01T20:00:01.000Z'],
])("a source that was sent %s the account's list was asked for is %j", (_, name, lastPushedAt) => {
  const own = sourceOf('s1', { name: 'New', syncState: 'synced', lastPushedAt });
  const remote = [sourceOf('s1', { name: 'Old', syncState: 'synced' })];
  const { records } = mergeRemoteSources([own], remote, { askedAt, isNewSignIn: false });
  expect(records).toMatchObject([{ name }]);
});

// Here s2 reaches the same as s1 and is dropped as a copy, except where s1 waits for its deletion:
// then s2 is the only one in use, and both records stay.
test.each([
  ['the account has', 'synced', ['s1']],
  ['the account has in another order here', 'pendingUpsert', ['s1']],
  ['was deleted here', 'pendingDelete', ['s1', 's2']],
] as const)('what a guest added again and %s is there as it should', (_, syncState, expected) => {
  const remote = [sourceOf('s1', { syncState: 'synced' })];
  const stored = [sourceOf('s1', { syncState }), sourceOf('s2', { syncState: 'pendingUpsert' })];
  const { records } = mergeRemoteSources(stored, remote, { askedAt, isNewSignIn: true });
  expect(records.map(({ id }) => id)).toEqual(expected);
});

const login = { username: 'anna', password: 'lamp' };

// Each row holds an earlier spelling, today's spelling, and a source that really differs. Host and
// scheme ignore capitals, but a path does not: List.m3u and list.m3u are two playlists. The
// differing recordId of an addon plays no part, as only its address is compared.
test.each([
  [
    'xtream',
    { baseUrl: 'http://tv.test:8080/get.php?username=anna&password=lamp', ...login },
    { baseUrl: 'http://TV.test:8080', ...login },
    { baseUrl: 'http://tv.test:8080', ...login, username: 'ben' },
  ],
  [
    'm3u',
    { m3uUrl: 'Http://tv.test:80/List.m3u' },
    { m3uUrl: 'http://tv.test/List.m3u' },
    { m3uUrl: 'http://tv.test/list.m3u' },
  ],
  [
    'stremio',
    { baseUrl: 'Https://addon.test/a', recordId: 'stremio:_ttps___addon_test_a' },
    { baseUrl: 'https://addon.test/a', recordId: 'stremio:https___addon_test_a' },
    { baseUrl: 'https://addon.test/b', recordId: 'stremio:https___addon_test_b' },
  ],
])(
  'what a guest added is the same %s as in the account, also where one of both is from an earlier version',
  (type, earlier, present, another) => {
    const idsWith = (account: object, guest: object) => {
      const remote = sourceOf('s1', { type, configValues: { ...account }, syncState: 'synced' });
      const own = sourceOf('s2', { type, configValues: { ...guest }, syncState: 'pendingUpsert' });
      const { records } = mergeRemoteSources([own], [remote], { askedAt, isNewSignIn: true });
      return records.map(({ id }) => id);
    };
    expect(idsWith(earlier, present)).toEqual(['s1']);
    // Either side may hold the earlier spelling, so both directions are tried.
    expect(idsWith(present, earlier)).toEqual(['s1']);
    expect(idsWith(present, another)).toEqual(['s1', 's2']);
  },
);
