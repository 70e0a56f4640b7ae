/*
 * Tests the repository together with the real storage below it, for an account and for a guest.
 * Changes go in through the repository; the tests then look at the lists, the raw preferences, the
 * secrets and the changes queued for the backend. Many tests empty that queue halfway, so that
 * only what the next step sends is counted.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { SourceRecord } from '../records/source_record.ts';
import { sourceOf } from '../testing/source_of.ts';
import { createSourcesWorld, type SourcesWorld } from '../testing/sources_world.ts';
import { sourceStorageProvider } from './source_storage.ts';
import { sourcesNotifierProvider } from './sources_notifier.ts';
import type { SourcesRepository } from './sources_repository.ts';
import { ACCOUNT_KEY_PREFIX, GUEST_KEY, OLDER_KEY } from './storage_keys.ts';

let world: SourcesWorld;
let anna: SourcesRepository;
let guest: SourcesRepository;

beforeEach(async () => {
  world = await createSourcesWorld();
  anna = world.repositoryOf('anna');
  // A blank account id leads to the guest's list.
  guest = world.repositoryOf(' ');
});

afterEach(() => world.end());

const withPassword = (id: string, password: string) =>
  sourceOf(id, { configValues: { baseUrl: 'http://h.test', username: 'u', password } });

const idsOf = async (repository: SourcesRepository) =>
  (await repository.listSources()).map(({ id }) => id);

/**
 * Writes past the repository, to lay down lists as earlier versions left them or ones that can't
 * be read.
 */
const store = (key: string, records: unknown[]) =>
  world.host.preferences.write(key, JSON.stringify(records));

const passwords = async () => Object.values(await world.host.secrets.readAll()).toSorted();

test('two sources stored at the same moment are both there, and the preferences hold no password', async () => {
  // Both changes start before either is stored. Unless they ran one after the other, the second
  // would save a list without the first source.
  await Promise.all([
    anna.upsertSource(withPassword('s1', 'hunter1')),
    anna.upsertSource(withPassword('s2', 'hunter2')),
  ]);
  expect(await idsOf(anna)).toEqual(['s1', 's2']);
  expect((await anna.findById('s2'))?.configValues).toEqual({
    baseUrl: 'http://h.test',
    username: 'u',
    password: 'hunter2',
  });
  expect(await world.preferencesText()).toContain('http://h.test');
  expect(await world.preferencesText()).not.toContain('hunter');
  // The queued changes do carry the passwords, since other devices need them to reach the source.
  expect(world.queued.map(({ data }) => data?.config_values)).toMatchObject([
    { password: 'hunter1' },
    { password: 'hunter2' },
  ]);
});

test('copies of a source for a guest and an account have passwords of their own', async () => {
  await guest.upsertSource(withPassword('s1', 'of the guest'));
  await anna.upsertSource(withPassword('s1', 'of Anna'));
  await guest.upsertSource(withPassword('s2', 'of another'));
  expect((await anna.findById('s1'))?.configValues.password).toBe('of Anna');
  expect((await guest.findById('s1'))?.configValues.password).toBe('of the guest');
  // Or it would be back with the next sign-in.
  await anna.deleteSource('s1');
  // Deleting s1 from the account takes it out of the guest's list too, so both of its passwords go
  // and only that of the guest's s2 is left.
  expect(await passwords()).toEqual(['of another']);
  expect(await idsOf(guest)).toEqual(['s2']);
});

test('a source that lost its password on this device does not replace the good copy on others', async () => {
  await anna.upsertSource(withPassword('s1', 'hunter2'));
  await anna.upsertSource(sourceOf('s2', { type: 'm3u' }));
  // A null for a key removes that secret, which leaves s1 in the list without its password.
  const lost = Object.keys(await world.host.secrets.readAll()).map((key) => [key, null] as const);
  await world.host.secrets.change(Object.fromEntries(lost));
  world.queued.length = 0;
  await anna.reorderSources(['s2', 's1']);
  // Both sources get a new place, but s1 has no password to send, so no change is queued for it.
  expect(world.queued.map(({ identity }) => identity.key)).toEqual(['source_id=s2']);

  await anna.upsertSource(withPassword('s1', 'typed again'));
  // With its password back, s1 is sent again: the change of s2 and this one make two.
  expect(world.queued).toHaveLength(2);
});

test('a password goes with its source, its account or all data', async () => {
  const storage = world.providers.read(sourceStorageProvider);
  const bob = world.repositoryOf('bob');
  await anna.upsertSource(withPassword('s1', 'anna'));
  await bob.upsertSource(withPassword('s1', 'bob'));
  await guest.upsertSource(withPassword('s1', 'guest'));
  await storage.removeAccountSources('anna');
  // The same source id stands in three lists, so this holds only because each password is kept
  // under its list as well.
  expect(await passwords()).toEqual(['bob', 'guest']);
  await storage.removeAllSources();
  expect(await passwords()).toEqual([]);
  expect(await idsOf(bob)).toEqual([]);
});

test('a password of an earlier version is read from the list and moves away with the next change', async () => {
  // The record is written with its password still in it, which the storage itself no longer does.
  await store(`${ACCOUNT_KEY_PREFIX}anna`, [SourceRecord.toJson(withPassword('s1', 'hunter2'))]);
  expect((await anna.findById('s1'))?.configValues.password).toBe('hunter2');
  // Any change saves the whole list, so adding s2 is enough to move the password of s1 to the
  // secrets.
  await anna.upsertSource(sourceOf('s2'));
  const stored = await world.host.preferences.readAll();
  expect(JSON.stringify(stored)).not.toContain('hunter2');
  expect((await anna.findById('s1'))?.configValues.password).toBe('hunter2');
});

test('sources of earlier versions are listed, and stay when a guest changes something', async () => {
  // The 7 is no object and is skipped without failing the rest of the list.
  await store(OLDER_KEY, [{ id: 'old', isActive: true }, 7, { id: 'older', sortOrder: 1 }]);
  expect(await idsOf(guest)).toEqual(['old', 'older']);
  expect(await idsOf(anna)).toEqual(['old', 'older']);

  // An unknown id leaves the list as it is, so nothing is written and no guest list comes into
  // being.
  await guest.setSourceActive('unknown', true);
  expect(Object.keys(await world.host.preferences.readAll())).toEqual([OLDER_KEY]);

  // This first real change copies the older list into the guest's own, with 'old' switched off.
  await guest.setSourceActive('old', false);
  expect((await guest.findById('old'))?.isActive).toBe(false);
  expect(await idsOf(guest)).toEqual(['old', 'older']);
  expect(await idsOf(anna)).toEqual(['old', 'older']);

  // What belongs to a guest comes to an account by a copy, not by its first change.
  await anna.upsertSource(sourceOf('new'));
  // From its first change on, the account has a list of its own, which began empty; the older
  // sources no longer show through.
  expect(await idsOf(anna)).toEqual(['new']);
});

test('what an index run found does not undo what the user did meanwhile', async () => {
  await anna.upsertSource(sourceOf('s1'));
  const before = (await anna.findById('s1'))!;
  await anna.editSource('s1', (record) => ({ ...record, name: 'New', epgUrl: 'http://g.test' }));
  world.queued.length = 0;
  // The run answers with the record as it was before the edit. Only its findings may be taken
  // over, or the old name would return.
  await anna.updateRuntimeState('s1', () => ({
    ...before,
    indexState: 'ready',
    channelCount: 3,
  }));
  expect(await anna.findById('s1')).toMatchObject({
    name: 'New',
    epgUrl: 'http://g.test',
    indexState: 'ready',
    channelCount: 3,
  });

  await anna.deleteSource('s1');
  await anna.updateRuntimeState('s1', () => before);
  // The late finding neither revives the source nor replaces the count of 3 by the earlier record,
  // which had none.
  expect(await anna.loadRecords()).toMatchObject([{ syncState: 'pendingDelete', channelCount: 3 }]);
  expect(world.queued).toEqual([]);
});

test('an edit does not bring a deleted source back, but adding it again does', async () => {
  await anna.upsertSource(sourceOf('s1'));
  expect(await anna.deleteSource('s1')).toBe(true);
  world.queued.length = 0;
  // For an edit a deleted source doesn't exist, so the answer is undefined and nothing is queued.
  expect(await anna.editSource('s1', (record) => ({ ...record, name: 'New' }))).toBeUndefined();
  await anna.setSourceActive('s1', true);
  expect(await idsOf(anna)).toEqual([]);
  expect(world.queued).toEqual([]);
  await anna.upsertSource(sourceOf('s1'));
  expect(await idsOf(anna)).toEqual(['s1']);
});

test('a source that never left the device is deleted at once', async () => {
  const offline = world.repositoryOf('anna', { offline: true });
  await offline.upsertSource(sourceOf('s1'));
  await offline.upsertSource(sourceOf('s2', { updatedAt: '2026-12-24T20:00:00Z' }));
  // The answer tells whether a deletion still has to reach the backend. Only s2 has an updatedAt,
  // so it stays as pendingDelete, while s1 goes at once.
  expect([await offline.deleteSource('s1'), await offline.deleteSource('s2')]).toEqual([
    false,
    true,
  ]);
  expect(await offline.loadRecords()).toMatchObject([{ id: 's2', syncState: 'pendingDelete' }]);
});

test('what a guest deletes is gone at once, and what earlier versions kept of it goes', async () => {
  // Here the password is part of the playlist's address, which stays in the preferences. It
  // disappears only when the whole record does.
  const playlist = (id: string) =>
    sourceOf(id, { type: 'm3u', configValues: { m3uUrl: `http://h.test/?password=${id}` } });
  const stored = async () => JSON.stringify(await world.host.preferences.readAll());
  const list = [SourceRecord.deleted(playlist('hunter1')), playlist('hunter2'), playlist('s3')];
  await store(OLDER_KEY, list);
  expect(await guest.deleteSource('hunter2')).toBe(false);
  // The older list is still there and still names both; only the new guest list is without
  // hunter2.
  expect((await world.host.preferences.readAll())[GUEST_KEY]).not.toContain('hunter2');

  await world.providers.read(sourceStorageProvider).forgetGuestDeletions();
  // The record of hunter1, marked as deleted, leaves the guest's list, and the older list is
  // removed as a whole.
  expect(await stored()).not.toContain('hunter');
  expect(await idsOf(guest)).toEqual(['s3']);
});

test('a list that cannot be read fails and stays as it is, until it is replaced', async () => {
  const key = `${ACCOUNT_KEY_PREFIX}anna`;
  // Valid JSON, but a name that is a number makes the record unreadable.
  await world.host.preferences.write(key, '[{"id":"s1","name":7}]');
  await expect(anna.listSources()).rejects.toThrow(TypeError);
  await expect(anna.upsertSource(sourceOf('s2'))).rejects.toThrow(TypeError);
  // The failed change must not write: a list holding only s2 would have replaced what could not be
  // read.
  expect(await world.host.preferences.readAll()).toEqual({ [key]: '[{"id":"s1","name":7}]' });
});

test('a new order changes the order alone, and each source is sent once', async () => {
  for (const id of ['s1', 's2', 's3']) await guest.upsertSource(sourceOf(id, { type: 'm3u' }));
  const sources = world.providers.read(sourcesNotifierProvider.notifier);
  const shown = await world.providers.read(sourcesNotifierProvider.future);
  // The edit comes after the shown list was taken, so the list handed to the reordering still has
  // the old name.
  await guest.editSource('s1', (record) => ({ ...record, name: 'New' }));
  world.queued.length = 0;

  const reordered = sources.reorder(shown.toReversed());
  const idsShown = () =>
    world.providers.read(sourcesNotifierProvider).value?.map(({ id, name }) => `${id} ${name}`);
  // Checked without waiting: the new order shows before it is stored, still with the old name of
  // s1.
  expect(idsShown()).toEqual(['s3 s3', 's2 s2', 's1 s1']);
  await reordered;
  // Only ids go to the repository, so the stored name survives and comes back with the reload.
  expect(idsShown()).toEqual(['s3 s3', 's2 s2', 's1 New']);
  // Reversing three sources puts s1 at 2, s2 at 1 and s3 at 0, with one change for each.
  expect(world.queued.map(({ identity, data }) => [identity.key, data?.sort_order])).toEqual([
    ['source_id=s1', 2],
    ['source_id=s2', 1],
    ['source_id=s3', 0],
  ]);
  expect((await world.host.preferences.readAll())[GUEST_KEY]).toContain('"sortOrder":2');
});
