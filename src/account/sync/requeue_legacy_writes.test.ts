import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { requeueFlagKey } from '../../core/outbox/requeue_flag.ts';
import { SYNC_QUEUE_FILE } from '../../core/outbox/sync_queue_database.ts';
import { syncQueueStoreProvider } from '../../core/outbox/sync_queue_store.ts';
import { keyValueStoreProvider } from '../../core/storage/key_value_store.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { sourceOf } from '../../sources/testing/source_of.ts';
import { favoritesRepositoryProvider } from '../../watch_state/favorites_repository.ts';
import { playbackProgressRepositoryProvider } from '../../watch_state/playback_progress_repository.ts';
import { favoriteOf, progressOf } from '../../watch_state/testing/records.ts';
import { requeueLegacyWritesProvider } from './requeue_legacy_writes.ts';
import { startupProfileSyncProvider } from './startup_profile_sync.ts';
import { createSyncWorld, type SyncWorld } from './testing/sync_world.ts';

const scope = { accountId: 'user-1', profileId: 'anna' };

let world: SyncWorld;
beforeEach(async () => {
  world = await createSyncWorld();
});
afterEach(() => world.end());

test('what was never sent is queued once, and once more when the outbox was lost', async () => {
  const { app, core, folder } = await world.startDevice();
  await vi.waitFor(() => expect(app.read(startupProfileSyncProvider).status).toBe('ready'));
  world.backend.server.disturb(/./, { hangUp: true });
  await app.read(keyValueStoreProvider).removeStoredKey(requeueFlagKey(scope));
  await app
    .read(favoritesRepositoryProvider)
    .store(scope, [
      favoriteOf('new'),
      favoriteOf('gone', { syncState: 'pendingDelete' }),
      favoriteOf('sent', { syncState: 'synced' }),
    ]);
  await app
    .read(playbackProgressRepositoryProvider)
    .store(scope, [progressOf('film', { positionMs: 59_900, syncState: 'pendingUpsert' })]);
  const states = ['pendingDelete', 'pendingUpsert', 'synced'] as const;
  await app
    .read(sourcesRepositoryProvider)
    .mutateRecords(() => states.map((syncState) => sourceOf(syncState, { syncState })));

  const queue = app.read(syncQueueStoreProvider);
  const requeue = () => app.read(requeueLegacyWritesProvider)(scope);
  const waiting = async () =>
    (await queue.outboxBatch(scope, 200))
      .map(({ action, identity, data }) => `${action} ${identity.key} ${JSON.stringify(data)}`)
      .toSorted();
  const unsent = [
    expect.stringMatching(/^delete content_id=gone.* undefined/),
    expect.stringMatching(/^delete source_id=pendingDelete undefined/),
    expect.stringMatching(/^put content_id=film.*"position_seconds":59,/),
    expect.stringMatching(/^put content_id=new.* undefined/),
  ] as string[];
  await requeue();
  expect(await waiting()).toEqual(unsent);
  const ids = (await queue.outboxBatch(scope, 200)).map(({ opId }) => opId);
  await queue.deleteAccepted(scope, ids);
  await requeue();
  expect(await waiting()).toEqual([]);

  await queue.close();
  await core.host.databases.delete(`${folder}/support/${SYNC_QUEUE_FILE}`);
  await requeue();
  expect(await waiting()).toEqual(unsent);
});
