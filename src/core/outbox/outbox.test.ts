/*
 * Runs the outbox on a temporary host with files of its own, so that stored bytes, secrets and
 * preferences can be looked at from outside. Changes go in through the queueing provider or
 * straight into the store, and are read back through the store. The overridden scope reader looks
 * `user` up at each call, so a test changes profiles by assigning it. Time moves by the fake
 * clock, which makes the order of changes predictable.
 */
import { readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { startTemporaryHost, type TemporaryHost } from '../../../test/temporary_host.ts';
import { overrideValue, ProviderContainer } from '../../platform/providers/providers.ts';
import { hostProvider } from '../environment/host_provider.ts';
import { FakeTime } from '../environment/testing/fake_time.ts';
import * as reports from '../reporting/report_handled_error.ts';
import { type UserScope, userScopeReaderProvider } from '../session/user_scope.ts';
import {
  queueSyncOpProvider,
  type SyncChange,
  syncOpOf,
  syncTriggerProvider,
} from './queue_sync_op.ts';
import { SyncCursor } from './sync_cursor.ts';
import { SyncIdentity } from './sync_identity.ts';
import { SYNC_QUEUE_FILE } from './sync_queue_database.ts';
import { type SyncQueueStore, syncQueueStoreProvider } from './sync_queue_store.ts';

vi.mock(import('../reporting/report_handled_error.ts'), { spy: true });

const kids: UserScope = { accountId: 'anna', profileId: 'kids' };
const parents: UserScope = { accountId: 'anna', profileId: 'parents' };
const bob: UserScope = { accountId: 'bob', profileId: 'kids' };

let device: TemporaryHost;
let app: ProviderContainer;
let store: SyncQueueStore;
let time: FakeTime;
let user: UserScope | undefined;

/**
 * Leaves device, clock and user as they are, so a second call within a test acts as a restart: a
 * new container and store on the same files. The old store has to be closed before.
 */
function startApp(): void {
  app = new ProviderContainer({
    overrides: [
      ...time.overrides,
      overrideValue(hostProvider, device.host),
      overrideValue(userScopeReaderProvider, async () => user),
    ],
  });
  store = app.read(syncQueueStoreProvider);
}

beforeEach(async () => {
  device = await startTemporaryHost();
  time = new FakeTime();
  user = kids;
  startApp();
});

afterEach(() => device.end());

const queue = (change: SyncChange, scope?: UserScope) =>
  app.read(queueSyncOpProvider)(change, scope);

const favorite = (id: string, action: SyncChange['action'] = 'put'): SyncChange => ({
  entity: 'favorite',
  action,
  identity: SyncIdentity.fromValues({ provider: 'tmdb', media_type: 'movie', content_id: id }),
});

const source = (password: string): SyncChange => ({
  entity: 'source',
  action: 'put',
  identity: SyncIdentity.fromValues({ source_id: 's1' }),
  data: { name: 'Panel', config_values: { username: 'u', password } },
});

/**
 * Shows a change as its action and the first value of its identity. Names are sorted there, so a
 * favourite shows its `content_id`, although `provider` was written first.
 */
const waiting = async (scope = kids) =>
  (await store.outboxBatch(scope, 200)).map(({ action, identity }) => [
    action,
    Object.values(identity.values)[0],
  ]);
const secrets = async () => Object.values(await device.host.secrets.readAll());

test('only the last change of a record waits, behind all older ones', async () => {
  const woken = vi.fn<() => void>();
  app.read(syncTriggerProvider).listen(woken);
  await queue(favorite('603'));
  await queue(favorite('604'));
  // Shares its coalesce key with the first change, as the action is no part of it, and so replaces
  // that row. Among rows of the same time the rowid decides, which puts the new one behind 604.
  await queue(favorite('603', 'delete'));
  expect(await waiting()).toEqual([
    ['put', '604'],
    ['delete', '603'],
  ]);
  expect(await store.pendingKeys(kids)).toContain(
    'favorite|content_id=603|media_type=movie|provider=tmdb',
  );
  expect(woken).toHaveBeenCalledTimes(3);

  // Sets the clock back a minute. The batch is ordered by the time of the change and not by when
  // it was queued, so 605 comes first.
  await time.pass(-60_000);
  await queue(favorite('605'));
  const [oldest] = await store.outboxBatch(kids, 1);
  expect(oldest?.identity.values.content_id).toBe('605');
  // An empty list returns before the database is touched. One id then removes one of the three
  // rows.
  await store.deleteAccepted(kids, []);
  await store.deleteAccepted(kids, [oldest!.opId]);
  expect(await waiting()).toHaveLength(2);
});

/**
 * The names stand in the data and not in the identity, so all changes for this source are one
 * record.
 */
const hidden = (...names: readonly string[]): SyncChange => ({
  entity: 'liveGroup',
  action: 'put',
  identity: SyncIdentity.fromValues({ source_id: 's1' }),
  data: { preferences: Object.fromEntries(names.map((name) => [name, false])) },
});

test.each<[string, SyncChange, SyncChange]>([
  ['the deletion of a source', source('old'), { ...source(''), action: 'delete', data: undefined }],
  ['a favourite that is one again', favorite('603', 'delete'), favorite('603')],
  ['one more hidden group', hidden('News'), hidden('News', 'Sports')],
])(
  '%s that missed the outbox takes the place of what was changed before, not since',
  async (_, before, after) => {
    const last = async () =>
      (await store.outboxBatch(kids, 200)).map(({ action, data }) => [action, data]);
    await queue(before);
    await time.pass(1000);
    // Made at second 1, but not queued. The row waiting since second 0 is older and differs in
    // action or, for the hidden groups, in data, so the missed change replaces it.
    const missed = syncOpOf(after, time.now);
    await store.enqueueMissing(kids, [missed]);
    expect(await last()).toEqual([[after.action, after.data]]);
    await time.pass(1000);
    await queue(before);
    // The waiting row now dates from second 2: later than the op and not ahead of the clock. The
    // op is skipped, although its action or data differ again.
    await store.enqueueMissing(kids, [missed]);
    expect(await last()).toEqual([[before.action, before.data]]);
  },
);

test('a deletion that missed the outbox counts although the clock was ahead before it', async () => {
  // Dated an hour ahead. A waiting time that is still to come doesn't hold an op back, so the
  // actions are compared instead, and a delete differs from a put.
  await store.enqueue(kids, syncOpOf(source('old'), new Date(time.now.getTime() + 3_600_000)));
  const deletion = syncOpOf({ ...source(''), action: 'delete', data: undefined }, time.now);
  await store.enqueueMissing(kids, [deletion]);
  expect(await store.outboxBatch(kids, 200)).toMatchObject([{ action: 'delete' }]);
});

test('each profile has its own changes, and one of the account is made once for all', async () => {
  await queue(source('old'));
  await queue(favorite('603'));
  // Made in the other profile, and queued when that one is no longer in use.
  await queue(favorite('604'), parents);
  expect(await waiting()).toHaveLength(2);
  expect(await waiting(parents)).toEqual([['put', '604']]);
  // Unlike the batch, the pending keys take in account-wide kinds queued in other profiles: the
  // source waits under `kids` and is still listed here.
  expect([...(await store.pendingKeys(parents))].toSorted()).toEqual([
    'favorite|content_id=604|media_type=movie|provider=tmdb',
    'source|source_id=s1',
  ]);
  expect(await store.pendingKeys(bob)).toEqual(new Set());

  user = parents;
  // An account-wide change first deletes the account's earlier row of that record, whichever
  // profile queued it. The cleanup then drops the secret 'old', as no row has its op id any more.
  await queue(source('new'));
  expect(await waiting()).toEqual([['put', '603']]);
  expect(await secrets()).toEqual(['new']);

  user = undefined;
  // Nobody is signed in, so the change is dropped before it reaches the store. The three are 603
  // for `kids`, and 604 and the source for `parents`.
  await queue(favorite('605'));
  expect([await waiting(), await waiting(parents)].flat()).toHaveLength(3);
});

test('the password of a waiting source lies among the secrets, and goes with the change', async () => {
  await queue(source('hunter2'));
  const files = await Promise.all(
    ['', '-wal'].map((end) =>
      readFile(join(device.folder, 'support', SYNC_QUEUE_FILE + end), 'latin1'),
    ),
  );
  // Finding the name proves that the row lies in the bytes that were read; otherwise the absent
  // password would prove nothing.
  expect(files.join('')).toContain('Panel');
  expect(files.join('')).not.toContain('hunter2');
  const [op] = await store.outboxBatch(kids, 200);
  expect(op?.data).toEqual(source('hunter2').data);

  await store.quarantine(kids, op!, 'rejected by server');
  expect(await secrets()).toEqual([]);

  await queue(source('hunter3'));
  const [key = ''] = Object.keys(await device.host.secrets.readAll());
  // Leaves a row whose password is null and can't be filled in. Reading the batch moves it to
  // quarantine, so the pending keys are empty only after that read.
  await device.host.secrets.change({ [key]: null });
  // The other devices keep theirs.
  expect(await waiting()).toEqual([]);
  expect(await store.pendingKeys(kids)).toEqual(new Set());
});

test('each profile goes on reading where it stopped, until all begin anew', async () => {
  expect(await store.loadCursor(kids)).toBe(SyncCursor.initial);
  await store.saveCursor(kids, new SyncCursor('c7'));
  // Stores a row with a null cursor: it still reads as initial, but has a sync time, which a
  // profile without a row lacks.
  await store.saveCursor(parents, SyncCursor.initial);
  expect(await store.loadCursor(kids)).toEqual(new SyncCursor('c7'));
  expect((await store.loadCursor(parents)).isInitial).toBe(true);
  expect(await store.lastSyncTime(parents)).toEqual(time.now);
  expect(String(await store.loadCursor(kids))).toBe('SyncCursor(set)');
  expect(await store.moveCursor(kids, new SyncCursor('c7'), new SyncCursor('c8'))).toBe(true);
  await store.clearAllCursors();
  // The cursor was cleared meanwhile, so the stored null no longer matches 'c8' and nothing is
  // written. A move from the initial cursor does match it, even with no row.
  expect(await store.moveCursor(kids, new SyncCursor('c8'), new SyncCursor('c9'))).toBe(false);
  expect((await store.loadCursor(kids)).isInitial).toBe(true);
  expect(await store.lastSyncTime(kids)).toBeUndefined();
  expect(await store.moveCursor(kids, SyncCursor.initial, new SyncCursor('c1'))).toBe(true);
});

test('a damaged outbox is begun anew, and its changes are to be queued again', async () => {
  const flag = 'sync.v2.legacyRequeued.anna.kids';
  await queue(favorite('603'));
  await device.host.preferences.write(flag, true);
  await store.close();
  await writeFile(join(device.folder, 'support', SYNC_QUEUE_FILE), 'no database'.repeat(999));
  startApp();
  expect(await waiting()).toEqual([]);
  // Beginning the file anew removes the flag. The file is opened at first use, so the read above
  // has to come before this check.
  expect(await device.host.preferences.readAll()).toEqual({});
  await queue(favorite('604'));
  expect(await waiting()).toHaveLength(1);
});

test('a change that could not be queued is reported, and its writer goes on', async () => {
  const full = new Error('disk full');
  vi.spyOn(device.host.databases, 'open').mockRejectedValue(full);
  const woken = vi.fn<() => void>();
  app.read(syncTriggerProvider).listen(woken);
  await queue(favorite('603'));
  expect(reports.reportHandledError).toHaveBeenCalledWith(full, {
    message: 'Failed to queue a sync op',
  });
  // The trigger is sent only after a successful enqueue; the failure returns before it.
  expect(woken).not.toHaveBeenCalled();
});
