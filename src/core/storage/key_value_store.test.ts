/*
 * Checks KeyValueStore against mocked preferences whose calls can be made to fail once. The cases
 * cover the shared load, the kinds of values, the return to the old value after a failed write,
 * and the order in which held-up changes are stored.
 */
import { expect, test, vi } from 'vitest';
import type { HostPreferences, PreferenceValue } from '../../platform/host/preferences.ts';
import { KeyValueStore } from './key_value_store.ts';

/**
 * Writes and removals leave `entries` as it is, so a changed value that is read back can only come
 * from the store's own map.
 */
function storeOver(entries: Record<string, PreferenceValue>) {
  const preferences = {
    readAll: vi.fn(async () => entries),
    write: vi.fn<HostPreferences['write']>(async () => undefined),
    remove: vi.fn(async () => undefined),
  } satisfies Partial<HostPreferences>;
  return { preferences, store: new KeyValueStore(preferences) };
}

test('callers that come at once share one load, and a failed one is tried again', async () => {
  const { preferences, store } = storeOver({ name: 'Anna' });
  preferences.readAll.mockRejectedValueOnce(new Error('busy'));
  const first = await Promise.allSettled([1, 2, 3].map(() => store.readStoredString('name')));
  expect(first.map(({ status }) => status)).toEqual(['rejected', 'rejected', 'rejected']);
  expect(await Promise.all([1, 2].map(() => store.readStoredString('name')))).toEqual([
    'Anna',
    'Anna',
  ]);
  // One failed load for the first three callers and one good load for the next two.
  expect(preferences.readAll).toHaveBeenCalledTimes(2);
});

test('a value of another kind is an error, a missing one is none', async () => {
  const { store } = storeOver({ name: 'Anna' });
  await expect(store.readStoredInt('name')).rejects.toThrow(TypeError);
  expect(await store.readStoredInt('age')).toBeUndefined();
  // Refused before the store loads or writes anything.
  await expect(store.writeStoredInt('age', 1.5)).rejects.toThrow(TypeError);
});

test('a change that could not be stored is not believed', async () => {
  const { preferences, store } = storeOver({ name: 'Anna' });
  preferences.write.mockRejectedValueOnce(new Error('disk full'));
  preferences.remove.mockRejectedValueOnce(new Error('disk full'));
  await expect(store.writeStoredString('name', 'Bob')).rejects.toThrow('disk full');
  await expect(store.removeStoredKey('name')).rejects.toThrow('disk full');
  // Both failures put 'Anna' back in the map, from which this read is answered.
  expect(await store.readStoredString('name')).toBe('Anna');
});

test('what was changed last is stored last, also when a full disk held up changes before', async () => {
  const { preferences, store } = storeOver({});
  const printed = vi.spyOn(console, 'warn').mockReturnValue();
  preferences.write.mockRejectedValueOnce(new Error('disk full'));
  // The write of 'owner' fails without rejecting here, and the change stays queued for the next
  // one.
  await store.changeWhetherStoredOrNot([['owner', 'Anna']]);
  await Promise.all([
    store.writeStoredString('name', 'old'),
    store.changeWhetherStoredOrNot([['name', 'new']]),
  ]);
  // 'old' is in the map first, but its write waits for the queued 'owner'. Meanwhile 'new'
  // replaces it, and the waiting write takes the value from the map only when its turn comes, so
  // it stores 'new' too.
  expect(preferences.write).toHaveBeenLastCalledWith('name', 'new');
  printed.mockRestore();
});
