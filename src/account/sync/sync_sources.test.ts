import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { syncQueueStoreProvider } from '../../core/outbox/sync_queue_store.ts';
import type { SourceRecord } from '../../sources/records/source_record.ts';
import { sourceStorageProvider } from '../../sources/store/source_storage.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { sourceOf } from '../../sources/testing/source_of.ts';
import { favoritesRepositoryProvider } from '../../watch_state/favorites_repository.ts';
import { favoriteOf } from '../../watch_state/testing/records.ts';
import { accountBootstrapProvider } from '../auth/account_bootstrap.ts';
import { accountSessionProvider } from '../auth/account_session.ts';
import { createSyncWorld, type SyncDevice, type SyncWorld } from './testing/sync_world.ts';

let world: SyncWorld;
let tv: SyncDevice;
beforeEach(async () => {
  world = await createSyncWorld();
  tv = await world.startDevice();
});
afterEach(() => world.end());

const panelWith = (password: string) => ({
  configValues: { baseUrl: 'http://panel.test', username: 'u', password },
});
const panel = sourceOf('s1', { name: 'Old', ...panelWith('old') });

const sourcesOf = ({ app }: SyncDevice) => app.read(sourcesRepositoryProvider);
const edit = (device: SyncDevice, changes: Partial<SourceRecord>) =>
  sourcesOf(device).editSource('s1', (source) => ({ ...source, ...changes }));
const atBackend = () => world.backend.account.records.existing('', 'source')[0]?.data;

/** The devices have the panel and nothing to tell. */
async function share(...others: SyncDevice[]): Promise<void> {
  await sourcesOf(tv).upsertSource(panel);
  for (const device of [tv, ...others]) await device.sync();
}

test('a copy that was sent already never comes back from another profile', async () => {
  const phone = await world.startDevice();
  await share(phone);
  const undisturbed = world.backend.server.disturb('/v1/sync/changes', { delayMs: 400 });
  await edit(tv, { name: 'Newer' });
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
  await tv.app.read(favoritesRepositoryProvider).toggle(favoriteOf('603'));
  await tv.openProfile('anna');
  repaired();
  await tv.sync();
  expect(atBackend()?.name).toBe('New');
  expect(account.records.existing('anna', 'favorite')).toEqual([]);
});

test('what a guest added is sent although the first try to read the account fails', async () => {
  await tv.app.read(accountSessionProvider.notifier).signOut();
  await sourcesOf(tv).upsertSource(panel);
  const { server } = world.backend;
  const repaired = server.disturb('/v1/sync/changes', { answer: { status: 503 } });
  await tv.core.signIn(world.backend);
  await tv.openProfile('anna');
  await vi.waitFor(() => expect(tv.isUpToDate).toBe(true));
  expect(atBackend()).toBeUndefined();
  repaired();
  await tv.sync();
  expect(atBackend()).toMatchObject({ name: 'Old' });
});

test.each([
  ['old', ['old']],
  ['other', ['old', 'other']],
])('a guest who signs in with the password %j has the panels %j', async (password, panels) => {
  await share();
  await tv.app.read(accountSessionProvider.notifier).signOut();
  await sourcesOf(tv).upsertSource({ ...panel, id: 's2', ...panelWith(password) });
  await tv.core.signIn(world.backend);
  await tv.app.read(accountBootstrapProvider.future);
  await tv.openProfile('anna');
  await vi.waitFor(() => expect(tv.isUpToDate).toBe(true));
  const stored = await sourcesOf(tv).listSources();
  const passwords = stored.map(({ configValues }) => configValues.password);
  expect(passwords.toSorted((a = '', b = '') => b.localeCompare(a))).toEqual(panels.toReversed());
  expect(world.backend.account.records.existing('', 'source')).toHaveLength(panels.length);
});

test.each(['stays signed in', 'signs out and in', 'has lost its answer'])(
  'two devices change one source, and both changes stay: one was offline and %s',
  async (story) => {
    const phone = await world.startDevice();
    await share(phone);
    const { server } = world.backend;
    const trouble = story === 'has lost its answer' ? { breakOffAfter: 9 } : { hangUp: true };
    const reconnect = server.disturb('/v1/sync/mutations', trouble);
    await edit(phone, { name: 'New', sortOrder: 3 });
    await phone.sync();
    reconnect();
    await edit(tv, panelWith('new'));
    await tv.sync();
    if (story === 'signs out and in') {
      await phone.app.read(accountSessionProvider.notifier).signOut();
      await phone.core.signIn(world.backend);
      await phone.openProfile('anna');
    }
    await phone.sync();
    await tv.sync();
    await phone.sync();
    const both = { name: 'New', sortOrder: 3, ...panelWith('new') };
    expect(await sourcesOf(phone).findById('s1')).toMatchObject(both);
    expect(await sourcesOf(tv).findById('s1')).toMatchObject(both);
    expect(atBackend()).toMatchObject({ name: 'New', config_values: both.configValues });
    expect(atBackend()).not.toHaveProperty('changed_fields');
  },
);

test('what an earlier version left to send is sent whole, and then the source follows the others', async () => {
  const phone = await world.startDevice();
  await share(phone);
  const reconnect = world.backend.server.disturb('/v1/sync/mutations', { hangUp: true });
  await edit(phone, { name: 'New' });
  const scope = { accountId: 'user-1', profileId: 'anna' };
  const queue = phone.app.read(syncQueueStoreProvider);
  const [op] = await queue.outboxBatch(scope, 1);
  const { changed_fields: _, ...data } = op!.data!;
  await queue.enqueue(scope, { ...op!, data });
  await sourcesOf(phone).mutateRecords((records) =>
    records.map((record) => ({ ...record, changedFields: undefined })),
  );
  reconnect();
  await phone.sync();
  await tv.sync();
  expect(await sourcesOf(tv).findById('s1')).toMatchObject({ name: 'New', ...panelWith('old') });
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
  const readOwn = storage.readOwn.bind(storage);
  vi.spyOn(storage, 'readOwn').mockImplementationOnce(async (key) => {
    const records = await readOwn(key);
    await edit(tv, { name: 'Newest' });
    return records;
  });
  await tv.sync();
  await tv.sync();
  expect(atBackend()?.name).toBe('Newest');
  expect(await sourcesOf(tv).findById('s1')).toMatchObject({ name: 'Newest' });
});

test.each(['stays signed in', 'signs out and in'])(
  'a new source whose answer got lost keeps what others changed in it since: its device %s',
  async (story) => {
    const phone = await world.startDevice();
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
  await vi.waitFor(() => expect(server.requestsTo('/v1/me/bootstrap').length).toBe(asked + 1));
  const [first, second] = account.records.existing('', 'source');
  account.records.put('', { ...first!, data: { ...first!.data, name: 'New' } });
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
  account.records.put('', { kind: 'source', identity, data: { ...data, name: 'Elsewhere' } });

  const again = await world.startDevice(tv.folder);
  await again.core.time.pass(0);
  await vi.waitFor(() => expect(atBackend()).toBeUndefined());
  expect(await sourcesOf(again).listSources()).toEqual([]);
});
