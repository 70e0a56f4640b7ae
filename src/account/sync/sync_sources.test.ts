/*
 * Plays out how sources stay in step between simulated devices and one backend. A test usually
 * lets the devices share one panel, makes trouble for a path of the server, changes the source on
 * either side and then compares the lists of the devices with the record at the backend. What
 * disturb returns ends the trouble, so the calls between the two run under it. The order of the
 * syncs is part of each story: a change reaches another device when its own device has sent it and
 * the other one syncs afterwards.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { syncTriggerProvider } from '../../core/outbox/queue_sync_op.ts';
import { syncQueueStoreProvider } from '../../core/outbox/sync_queue_store.ts';
import { selectedProfileIdProvider } from '../../core/session/selected_profile_id.ts';
import { HostError } from '../../platform/host/errors.ts';
import { SourceRecord } from '../../sources/records/source_record.ts';
import { sourceStorageProvider } from '../../sources/store/source_storage.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { sourceOf } from '../../sources/testing/source_of.ts';
import { favoritesRepositoryProvider } from '../../watch_state/favorites_repository.ts';
import { favoriteOf } from '../../watch_state/testing/records.ts';
import { accountBootstrapProvider } from '../auth/account_bootstrap.ts';
import { accountSessionProvider } from '../auth/account_session.ts';
import { syncApiProvider } from './sync_api.ts';
import { createSyncWorld, type SyncDevice, type SyncWorld } from './testing/sync_world.ts';

let world: SyncWorld;
let tv: SyncDevice;
// Several tests count records or requests from nothing, so neither may be carried over from the
// test before.
beforeEach(async () => {
  world = await createSyncWorld();
  tv = await world.startDevice();
});
afterEach(() => world.end());

/**
 * Gives the whole of configValues, because an edit replaces that object and doesn't merge into it.
 * Two panels made by this differ in the password alone.
 */
const panelWith = (password: string) => ({
  configValues: { baseUrl: 'http://panel.test', username: 'u', password },
});
/**
 * The name and the password both begin as old, so a test can tell for each of the two fields whose
 * change has won.
 */
const panel = sourceOf('s1', { name: 'Old', ...panelWith('old') });

const sourcesOf = ({ app }: SyncDevice) => app.read(sourcesRepositoryProvider);
/**
 * The changes are laid over the source as it is stored at that moment, so fields that aren't named
 * keep what a sync has brought.
 */
const edit = (device: SyncDevice, changes: Partial<SourceRecord>) =>
  sourcesOf(device).editSource('s1', (source) => ({ ...source, ...changes }));
/**
 * Gives undefined when the backend has no source, which is how the tests recognise a deletion.
 */
const atBackend = () => world.backend.account.records.existing('', 'source')[0]?.data;

/** The devices have the panel and nothing to tell. */
async function share(...others: SyncDevice[]): Promise<void> {
  await sourcesOf(tv).upsertSource(panel);
  // The tv goes first because it alone has the panel: its sync sends it, and the syncs of the
  // others then find it.
  for (const device of [tv, ...others]) await device.sync();
}

test('a copy that was sent already never comes back from another profile', async () => {
  const phone = await world.startDevice();
  await share(phone);
  // The slow answer leaves time to change the profile after the edit was sent and before it is
  // read back.
  const undisturbed = world.backend.server.disturb('/v1/sync/changes', { delayMs: 400 });
  await edit(tv, { name: 'Newer' });
  // No sync is called for here: the edit gets sent by itself.
  await vi.waitFor(() => expect(atBackend()?.name).toBe('Newer'));
  // Before the change has been read back.
  await tv.openProfile('ben');
  await tv.openProfile('anna');
  undisturbed();
  await phone.sync();
  await edit(phone, { name: 'Newest' });
  await phone.sync();
  await tv.sync();
  expect(await sourcesOf(tv).findById('s1')).toMatchObject({ name: 'Newest' });
  // If a copy named Newer were still waiting under the other profile, this sync would send it over
  // Newest.
  await tv.openProfile('ben');
  await tv.sync();
  expect(atBackend()?.name).toBe('Newest');
});

test('whichever profile is in use sends what was changed in the account', async () => {
  await share();
  await tv.openProfile('ben');
  const { server, account } = world.backend;
  const repaired = server.disturb('/v1/sync/mutations', { hangUp: true });
  await edit(tv, { name: 'New' });
  // A favorite belongs to the profile, a source to the account. Of these two unsent changes the
  // sync as anna may take along only the source.
  await tv.app.read(favoritesRepositoryProvider).toggle(favoriteOf('603'));
  await tv.openProfile('anna');
  repaired();
  await tv.sync();
  expect(atBackend()?.name).toBe('New');
  expect(account.records.existing('anna', 'favorite')).toEqual([]);
});

test('what a guest added is sent although the first try to read the account fails', async () => {
  await tv.app.read(accountSessionProvider.notifier).signOut();
  // As earlier versions left it.
  await sourcesOf(tv).upsertSource({ ...panel, updatedAt: '2026-01-05T18:30:00Z' });
  const { server } = world.backend;
  const repaired = server.disturb('/v1/sync/changes', { answer: { status: 503 } });
  await tv.core.signIn(world.backend);
  await tv.openProfile('anna');
  await vi.waitFor(() => expect(tv.isUpToDate).toBe(true));
  // A new source waits until the account has been read, as pushSources asks for. With the read
  // failing, nothing may have been sent.
  expect(atBackend()).toBeUndefined();
  repaired();
  // One answer with reset makes the puller read a snapshot. The guest's source isn't in it, and
  // must be sent, not deleted as something the backend lacks.
  server.disturb('/v1/sync/changes', { answer: { body: '{"reset":true}' }, times: 1 });
  await tv.sync();
  expect(atBackend()).toMatchObject({ name: 'Old' });
});

test.each([
  ['old', ['old']],
  ['other', ['old', 'other']],
])('a guest who signs in with the password %j has the panels %j', async (password, panels) => {
  await share();
  await tv.app.read(accountSessionProvider.notifier).signOut();
  // The id is another one in both cases, so only the values can show that it is the same panel.
  // With the password old they equal those of s1 and one source is left; with other there are two.
  await sourcesOf(tv).upsertSource({ ...panel, id: 's2', ...panelWith(password) });
  await tv.core.signIn(world.backend);
  await tv.app.read(accountBootstrapProvider.future);
  await tv.openProfile('anna');
  await vi.waitFor(() => expect(tv.isUpToDate).toBe(true));
  const stored = await sourcesOf(tv).listSources();
  const passwords = stored.map(({ configValues }) => configValues.password);
  // Both sides are put in descending order, so the order in the store doesn't matter: old and
  // other are compared as other, old.
  expect(passwords.toSorted((a = '', b = '') => b.localeCompare(a))).toEqual(panels.toReversed());
  expect(world.backend.account.records.existing('', 'source')).toHaveLength(panels.length);
});

test.each(['stays signed in', 'signs out and in', 'has lost its answer'])(
  'two devices change one source, and both changes stay: one was offline and %s',
  async (story) => {
    const phone = await world.startDevice();
    await share(phone);
    const { server } = world.backend;
    // In the third story the phone's change reaches the backend before that of the tv and is sent
    // again after it. In the other two it arrives only after it.
    const trouble = story === 'has lost its answer' ? { breakOffAfter: 9 } : { hangUp: true };
    const reconnect = server.disturb('/v1/sync/mutations', trouble);
    await edit(phone, { name: 'New', sortOrder: 3 });
    await phone.sync();
    reconnect();
    // The phone changed the name and the order, the tv changes the password. As no field is
    // touched twice, neither change has to give way.
    await edit(tv, panelWith('new'));
    await tv.sync();
    if (story === 'signs out and in') {
      await phone.app.read(accountSessionProvider.notifier).signOut();
      await phone.core.signIn(world.backend);
      await phone.openProfile('anna');
    }
    // The phone sends what was left waiting, the tv reads it, and the phone's second sync picks up
    // whatever was not to be had in its first.
    await phone.sync();
    await tv.sync();
    await phone.sync();
    const both = { name: 'New', sortOrder: 3, ...panelWith('new') };
    expect(await sourcesOf(phone).findById('s1')).toMatchObject(both);
    expect(await sourcesOf(tv).findById('s1')).toMatchObject(both);
    expect(atBackend()).toMatchObject({ name: 'New', config_values: both.configValues });
    // The list of changed fields travels in the data of an op. It must not end up as a part of the
    // stored source.
    expect(atBackend()).not.toHaveProperty('changed_fields');
  },
);

/** What somebody does without an answer from the backend, which hears of it or not. */
async function unanswered(device: SyncDevice, isHeard: boolean, act: () => Promise<unknown>) {
  // With breakOffAfter the request arrives and only its answer is lost; with hangUp the backend
  // never gets it. The device can't tell the two apart and has to send again in both cases.
  const trouble = isHeard ? { breakOffAfter: 9 } : { hangUp: true };
  // The trouble has to begin before the change, since an edit starts sending by itself.
  const reconnect = world.backend.server.disturb('/v1/sync/mutations', trouble);
  await act();
  // Syncing before the connection is back makes sure that an attempt was made and failed.
  await device.sync();
  reconnect();
}

const remove = async (device: SyncDevice) => {
  // Takes the source away on this device; the next call queues the deletion for the backend. The
  // last test stops between the two.
  await sourcesOf(device).deleteSource('s1');
  await sourcesOf(device).queueSourceDelete('s1');
};
const add = (device: SyncDevice) => sourcesOf(device).upsertSource(panel);

// A row holds what the phone does without getting an answer, what the tv does against it
// afterwards, and the sources that both must have in the end.
test.each<
  [
    string,
    (device: SyncDevice) => Promise<unknown>,
    (device: SyncDevice) => Promise<unknown>,
    object[],
  ]
>([
  [
    'a password with a typo',
    (phone) => edit(phone, panelWith('typo')),
    (other) => edit(other, panelWith('right')),
    [panelWith('right')],
  ],
  [
    'a source switched off',
    (phone) => edit(phone, { isActive: false }),
    (other) => edit(other, { isActive: true }),
    [{ isActive: true }],
  ],
  ['a deletion', remove, add, [{ id: 's1' }]],
])(
  'what another device corrected stays so when the answer to %s got lost, also after a restart',
  async (_, spoil, correct, corrected) => {
    let phone = await world.startDevice();
    await share(phone);
    await unanswered(phone, true, () => spoil(phone));
    // The tv has to read the phone's change first, so that its correction is made in full
    // knowledge of it and is the later one.
    await tv.sync();
    await correct(tv);
    await tv.sync();
    await phone.core.stop();
    // Starting from the same folder brings back the op that is still unanswered, so it is sent
    // once more, now after the correction.
    phone = await world.startDevice(phone.folder);
    await phone.core.time.pass(0);
    const hasSynced = async () => {
      await phone.sync();
      const queue = phone.app.read(syncQueueStoreProvider);
      // No pending keys means that the repeated op has got its answer. Before that, the lists
      // would prove nothing.
      expect(await queue.pendingKeys({ accountId: 'user-1', profileId: 'anna' })).toEqual(
        new Set(),
      );
    };
    await vi.waitFor(hasSynced);
    for (const device of [phone, tv]) {
      expect(await sourcesOf(device).listSources()).toMatchObject(corrected);
    }
    // Its next change takes nothing old along.
    await edit(phone, { sortOrder: 7 });
    await phone.sync();
    await tv.sync();
    // In the row with the typo the tv must now have the password right and the order 7. Had the
    // phone sent its old values along, the typo would be back.
    expect(await sourcesOf(tv).listSources()).toMatchObject(
      corrected.map((source) => ({ ...source, sortOrder: 7 })),
    );
  },
);

test('a source that was added again, and deleted elsewhere since, stays deleted though the answer got lost', async () => {
  const phone = await world.startDevice();
  await share(phone);
  await remove(phone);
  await phone.sync();
  // The backend has the source again from here on, but the phone doesn't know and will repeat the
  // adding after the tv has deleted it.
  await unanswered(phone, true, () => add(phone));
  await tv.sync();
  await remove(tv);
  await tv.sync();
  await phone.sync();
  expect(atBackend()).toBeUndefined();
  expect(await sourcesOf(phone).listSources()).toEqual([]);
});

test.each([true, false])(
  'a change made since a lost answer goes in the same sync, and alone: the first one arrived: %s',
  async (isHeard) => {
    const phone = await world.startDevice();
    await share(phone);
    await unanswered(phone, isHeard, () => edit(phone, { name: 'Phone', ...panelWith('typo') }));
    await tv.sync();
    await edit(tv, { name: 'TV', ...panelWith('right') });
    await tv.sync();
    // Matches every path, so the sync that the next edit starts can neither send nor read
    // anything.
    const reconnect = world.backend.server.disturb(/./, { hangUp: true });
    await edit(phone, { name: 'Phone again' });
    reconnect();
    // One op id for each request, that of its first op. The ids show whether a request repeats an
    // earlier op or carries a new one.
    const sent = () =>
      world.backend.server
        .requestsTo('/v1/sync/mutations')
        .map(({ body }) => JSON.parse(body.toString()) as { ops: { op_id: string }[] })
        .map(({ ops }) => ops[0]?.op_id);
    const before = sent();
    await phone.sync();
    // If the first change arrived, the tv's password came after it and stays right. If it didn't,
    // it arrives only now, after the tv's, and typo wins.
    const { configValues } = panelWith(isHeard ? 'right' : 'typo');
    expect(atBackend()).toMatchObject({ name: 'Phone again', config_values: configValues });
    const stored = await sourcesOf(phone).findById('s1');
    expect(stored).toMatchObject({ name: 'Phone again', configValues });
    const [first, second] = sent().slice(before.length);
    // The first new request repeats an id sent before, so the backend can recognise the op. The
    // later edit follows under an id of its own and isn't mixed into the first.
    expect([before.includes(first), before.includes(second)]).toEqual([true, false]);
  },
);

test('an edit without a profile in use is kept and sent, and what waits starts no sync by itself', async () => {
  await share();
  const { records } = world.backend.account;
  const selected = tv.app.read(selectedProfileIdProvider.notifier);
  // Without a profile there is no sync scope, so the edit can only be kept for later.
  selected.select(undefined);
  await edit(tv, { name: 'New' });
  const { identity, data } = records.existing('', 'source')[0]!;
  // Changes another field at the backend meanwhile. The sync has to join the order 5 from there
  // with the name New from here.
  records.put('', { kind: 'source', identity, data: { ...data, sort_order: 5 } });
  selected.select('anna');
  await tv.sync();
  expect(await sourcesOf(tv).findById('s1')).toMatchObject({ name: 'New', sortOrder: 5 });
  expect(atBackend()).toMatchObject({ name: 'New', sort_order: 5 });

  const woken = vi.fn<() => void>();
  await edit(tv, { name: 'Newer' });
  await tv.sync();
  // Listening begins after the edit above was synced, so that its own wake-up isn't counted.
  tv.app.read(syncTriggerProvider).listen(woken);
  world.backend.server.disturb('/v1/sync/mutations', { hangUp: true });
  // Marks the records as edited without going through editSource, so it is left to the sync to
  // find the change.
  await sourcesOf(tv).mutateRecords((all) =>
    all.map((one) => SourceRecord.edited(one, { ...one, name: 'Newest' })),
  );
  await tv.sync();
  await tv.sync();
  // A sync that woke the next one over a change it can't get rid of would go on without end while
  // the backend is away.
  expect(woken).not.toHaveBeenCalled();
});

test.each<[string, (device: SyncDevice) => Promise<unknown>, object[]]>([
  ['an edit', (device) => edit(device, { name: 'New' }), [{ name: 'New', ...panelWith('old') }]],
  ['a deletion', remove, []],
])('%s without a profile in use outlives a sign-out', async (_, act, left) => {
  await share();
  // It is known better since.
  const reconnect = world.backend.server.disturb('/v1/sync/mutations', { hangUp: true });
  await edit(tv, { name: 'Newer' });
  reconnect();
  tv.app.read(selectedProfileIdProvider.notifier).select(undefined);
  await act(tv);
  await tv.app.read(accountSessionProvider.notifier).signOut();
  const { preferences, secrets } = tv.core.host;
  const kept = JSON.stringify([await preferences.readAll(), await secrets.readAll()]);
  // The unsent edit needs the panel's values after the sign-out, so they stay on the device. After
  // a deletion nothing of them may be left in either store.
  expect(kept.includes('panel.test')).toBe(left.length > 0);
  await tv.core.signIn(world.backend);
  await tv.app.read(accountBootstrapProvider.future);
  // No profile is open yet. The account's list, which still has the panel, may undo neither the
  // edit nor the deletion.
  expect(await sourcesOf(tv).listSources()).toMatchObject(left);
  await tv.openProfile('anna');
  await tv.sync();
  expect(await sourcesOf(tv).listSources()).toMatchObject(left);
  expect(world.backend.account.records.existing('', 'source')).toHaveLength(left.length);
});

test('a panel that was being sent at the sign-out, and that a guest adds again, is there once', async () => {
  // The panel isn't shared first: it has to be unknown to the backend, with its adding still
  // waiting at the sign-out.
  await unanswered(tv, false, () => add(tv));
  await tv.app.read(accountSessionProvider.notifier).signOut();
  // Another id with the same values: the waiting panel and the guest's have to become one, not be
  // sent as two.
  await sourcesOf(tv).upsertSource({ ...panel, id: 's2' });
  await tv.core.signIn(world.backend);
  await tv.openProfile('anna');
  await tv.sync();
  expect(await sourcesOf(tv).listSources()).toHaveLength(1);
  expect(world.backend.account.records.existing('', 'source')).toHaveLength(1);
});

test.each<[string, (device: SyncDevice) => Promise<unknown>, object[]]>([
  ['an edit', (device) => edit(device, { name: 'New' }), [{ name: 'New' }]],
  ['a deletion', remove, []],
])('%s that found no room in the outbox goes with the next sync', async (_, act, left) => {
  await share();
  const full = new HostError('DISK_FULL', 'The disk is full');
  // Only writes to the database fail, so the op can't be queued. The change itself must succeed
  // all the same, as an error from it would end the test.
  const batch = vi.spyOn(tv.core.host.databases, 'batch').mockRejectedValue(full);
  await act(tv);
  batch.mockRestore();
  // With no op in the outbox, the sync has to find the change from what the device keeps of the
  // source itself.
  await tv.sync();
  expect(
    world.backend.account.records.existing('', 'source').map(({ data }) => data),
  ).toMatchObject(left);
});

test('a change that the backend refuses gives way to those of others, and a new source stays here', async () => {
  await share();
  // The refusal is made up on the device, so the server gets no request. SyncPusher puts a
  // rejected op into quarantine and doesn't adopt anything for it.
  const refuse = vi
    .spyOn(tv.app.read(syncApiProvider), 'postMutations')
    .mockImplementation(async (ops) => ops.map(({ opId }) => ({ opId, status: 'rejected' })));
  await edit(tv, { name: 'Refused' });
  await sourcesOf(tv).upsertSource(sourceOf('s2', { type: 'm3u' }));
  await tv.sync();
  refuse.mockRestore();
  const { sync, account } = world.backend;
  const { identity, data } = account.records.existing('', 'source')[0]!;
  account.records.put('', { kind: 'source', identity, data: { ...data, name: 'Elsewhere' } });
  // The first round reads the changes, the second reads everything anew. In the second, s2 is
  // missing from what the backend has and must still stay here.
  for (const begin of [() => undefined, () => sync.restart()]) {
    begin();
    await tv.sync();
    const names = (await sourcesOf(tv).listSources()).map(({ name }) => name);
    expect(names.toSorted()).toEqual(['Elsewhere', 's2']);
  }
  // The refused s2 isn't offered again once the backend would take it.
  expect(account.records.existing('', 'source')).toHaveLength(1);
});

test.each(['the changes', 'all that there is'])(
  'a source that was deleted elsewhere goes although a change of it was refused, when %s are read',
  async (reading) => {
    await share();
    const { server, sync, account } = world.backend;
    const refuse = vi
      .spyOn(tv.app.read(syncApiProvider), 'postMutations')
      .mockImplementation(async (ops) => ops.map(({ opId }) => ({ opId, status: 'rejected' })));
    await edit(tv, { name: 'Refused' });
    await tv.sync();
    refuse.mockRestore();
    await tv.core.time.pass(1000);
    await tv.app.read(accountBootstrapProvider.notifier).refresh();
    // Reading the account's list again doesn't take the refused name away. It goes when the
    // backend has a later change of the source.
    expect(await sourcesOf(tv).findById('s1')).toMatchObject({ name: 'Refused' });
    const { identity } = account.records.existing('', 'source')[0]!;
    // A record without data stands for a deleted one.
    account.records.put('', { kind: 'source', identity });
    if (reading === 'all that there is') sync.restart();
    await tv.sync();
    expect(await sourcesOf(tv).listSources()).toEqual([]);
    // The one request is that of share. The refused op never got as far as the server, and it
    // isn't sent again later.
    expect(server.requestsTo('/v1/sync/mutations')).toHaveLength(1);
  },
);

test('a source that was added again elsewhere comes back although its deletion was refused', async () => {
  const phone = await world.startDevice();
  await share(phone);
  const refuse = vi
    .spyOn(tv.app.read(syncApiProvider), 'postMutations')
    .mockImplementation(async (ops) => ops.map(({ opId }) => ({ opId, status: 'rejected' })));
  // The source is now gone on the tv but still there at the backend, until the phone deletes it
  // too.
  await remove(tv);
  await tv.sync();
  refuse.mockRestore();
  await remove(phone);
  // The phone goes first, so that the tv reads the deletion now and the new adding in the next
  // round, as two separate changes.
  for (const device of [phone, tv]) await device.sync();
  await add(phone);
  for (const device of [phone, tv]) await device.sync();
  expect(await sourcesOf(tv).listSources()).toMatchObject([{ id: 's1' }]);
});

test('what was read of a source stays when an old deletion, made before a sign-out, is sent again', async () => {
  const phone = await world.startDevice();
  await share(phone);
  await unanswered(phone, true, () => remove(phone));
  await phone.app.read(accountSessionProvider.notifier).signOut();
  await tv.sync();
  await add(tv);
  await tv.sync();
  const changes: string[] = [];
  // Begins after the sign-out, so the list holds only what happens from the sign-in on.
  sourcesOf(phone).changes.listen(({ type }) => changes.push(type));
  await phone.core.signIn(world.backend);
  await phone.openProfile('anna');
  await phone.sync();
  expect(await sourcesOf(phone).listSources()).toMatchObject([{ id: 's1' }]);
  // The final list alone would not show a source that vanished and came back. Had the repeated
  // deletion removed it in between, there would be more entries than this one.
  expect(changes).toEqual(['created']);
});

test('what an earlier version left to send is sent whole, and then the source follows the others', async () => {
  const phone = await world.startDevice();
  await share(phone);
  const reconnect = world.backend.server.disturb('/v1/sync/mutations', { hangUp: true });
  await edit(phone, { name: 'New' });
  const scope = { accountId: 'user-1', profileId: 'anna' };
  const queue = phone.app.read(syncQueueStoreProvider);
  const [op] = await queue.outboxBatch(scope, 1);
  // With the changed fields gone from the op here and from the records below, nothing tells what
  // was edited, so the source has to go as a whole.
  const { changed_fields: _, ...data } = op!.data!;
  await queue.enqueue(scope, { ...op!, data });
  await sourcesOf(phone).mutateRecords((records) =>
    records.map((record) => ({ ...record, changedFields: undefined })),
  );
  reconnect();
  await phone.sync();
  await tv.sync();
  expect(await sourcesOf(tv).findById('s1')).toMatchObject({ name: 'New', ...panelWith('old') });
  // Having sent everything once, the phone must not go on treating each field as its own change,
  // or this password would never get through to it.
  await edit(tv, panelWith('new'));
  await tv.sync();
  await phone.sync();
  expect(await sourcesOf(phone).findById('s1')).toMatchObject({ name: 'New', ...panelWith('new') });
});

test('a change that is made while an earlier one is being sent is sent next', async () => {
  await share();
  const reconnect = world.backend.server.disturb('/v1/sync/mutations', { hangUp: true });
  await edit(tv, { name: 'New' });
  await tv.sync();
  reconnect();
  const storage = tv.app.read(sourceStorageProvider);
  // Taken before the spy is in place, so that the replacement can call the real method.
  const readOwn = storage.readOwn.bind(storage);
  // The edit falls between reading the records and using them, so the sync goes on with a copy
  // that lacks it. It happens once only, as the edit may read the storage itself.
  vi.spyOn(storage, 'readOwn').mockImplementationOnce(async (key) => {
    const records = await readOwn(key);
    await edit(tv, { name: 'Newest' });
    return records;
  });
  // This sync works with the name New. Its answer must not count for Newest as well, or the second
  // sync would have nothing to send.
  await tv.sync();
  await tv.sync();
  expect(atBackend()?.name).toBe('Newest');
  expect(await sourcesOf(tv).findById('s1')).toMatchObject({ name: 'Newest' });
});

test.each(['stays signed in', 'signs out and in'])(
  'a new source whose answer got lost keeps what others changed in it since: its device %s',
  async (story) => {
    const phone = await world.startDevice();
    // The panel is added on the phone and not shared, because the lost answer has to be that of
    // its very first sending.
    const reconnect = world.backend.server.disturb('/v1/sync/mutations', { breakOffAfter: 9 });
    await sourcesOf(phone).upsertSource(panel);
    await phone.sync();
    reconnect();
    await tv.sync();
    await edit(tv, panelWith('new'));
    await tv.sync();
    if (story === 'signs out and in') {
      await phone.app.read(accountSessionProvider.notifier).signOut();
      await phone.core.signIn(world.backend);
      await phone.openProfile('anna');
      await phone.sync();
    }
    // Only the name may count as changed. The phone created the source with the password old, and
    // sending that again would undo what the tv did.
    await edit(phone, { name: 'New' });
    await phone.sync();
    expect(atBackend()).toMatchObject({
      name: 'New',
      config_values: panelWith('new').configValues,
    });
  },
);

test("an account's list that comes late undoes nothing that was read since", async () => {
  await share();
  await sourcesOf(tv).upsertSource(sourceOf('s2', { type: 'm3u' }));
  await tv.sync();
  const { server, account } = world.backend;
  const asked = server.requestsTo('/v1/me/bootstrap').length;
  const release = server.hold('/v1/me/bootstrap');
  const refreshed = tv.app.read(accountBootstrapProvider.notifier).refresh();
  // The request has to be under way before the records change, so that its answer is the older
  // news.
  await vi.waitFor(() => expect(server.requestsTo('/v1/me/bootstrap').length).toBe(asked + 1));
  const [first, second] = account.records.existing('', 'source');
  account.records.put('', { ...first!, data: { ...first!.data, name: 'New' } });
  // One source is renamed and the other deleted, so a late list could do harm in two ways: bring
  // back the name Old or bring back s2.
  account.records.put('', { ...second!, data: undefined });
  await tv.core.time.pass(1000);
  await tv.sync();
  release();
  await refreshed;
  expect(await sourcesOf(tv).listSources()).toMatchObject([{ id: 's1', name: 'New' }]);
});

test('a source that was deleted elsewhere is whole again when it was changed here', async () => {
  const phone = await world.startDevice();
  await share(phone);
  const reconnect = world.backend.server.disturb('/v1/sync/mutations', { hangUp: true });
  await edit(phone, { name: 'New' });
  await phone.sync();
  reconnect();
  await sourcesOf(tv).deleteSource('s1');
  await sourcesOf(tv).queueSourceDelete('s1');
  await tv.sync();
  expect(atBackend()).toBeUndefined();
  await phone.sync();
  await tv.sync();
  // The phone changed the name alone, but the backend has no record left to add it to. The
  // password must come from the phone's own copy.
  const again = { name: 'New', ...panelWith('old') };
  expect(await sourcesOf(tv).findById('s1')).toMatchObject(again);
});

test('a source that was deleted right before a kill stays deleted', async () => {
  await share();
  // Without what follows it.
  await sourcesOf(tv).deleteSource('s1');
  await tv.core.stop();
  const { account } = world.backend;
  const { identity, data } = account.records.existing('', 'source')[0]!;
  // A change from elsewhere makes sure that the next read brings the source up again, which must
  // not revive it.
  account.records.put('', { kind: 'source', identity, data: { ...data, name: 'Elsewhere' } });

  const again = await world.startDevice(tv.folder);
  await again.core.time.pass(0);
  // Nobody calls for the deletion again: the restarted device has to find by itself that it was
  // never sent.
  await vi.waitFor(() => expect(atBackend()).toBeUndefined());
  expect(await sourcesOf(again).listSources()).toEqual([]);
});
