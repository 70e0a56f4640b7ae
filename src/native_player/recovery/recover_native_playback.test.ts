/*
 * Plays through what happens after a native player has outlived the app: a viewer is remembered, a
 * result is kept, and two profiles come by one after the other. The result has to wait while the
 * wrong one is there, and to be saved and used up for the right one.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { userScopeReaderProvider } from '../../core/session/user_scope.ts';
import { keyValueStoreProvider } from '../../core/storage/key_value_store.ts';
import { createLiveWorld, type LiveWorld } from '../../live/testing/live_world.ts';
import { requestFor } from '../../player/testing/player_stage.ts';
import { playbackProgressRepositoryProvider } from '../../watch_state/playback_progress_repository.ts';
import { recoveryJson } from '../payload/recovery_json.ts';
import { KeptResult } from '../tv_player/session/kept_result.ts';
import { nativeRecoveryAtStartProvider, nativeViewerProvider } from './recover_native_playback.ts';

const identity = { provider: 'tmdb', mediaType: 'movie', contentId: 'film' };

let world: LiveWorld;
beforeEach(async () => {
  world = await createLiveWorld();
});
afterEach(() => world.end());

test('after a power cut a film goes on for the one who watched it, whoever comes first', async () => {
  const { providers } = world;
  const progress = providers.read(playbackProgressRepositoryProvider);
  const scopeOfKids = await providers.read(userScopeReaderProvider)();
  await providers.read(nativeViewerProvider).remember(scopeOfKids);
  const place = { positionMs: 100_000, durationMs: 360_000 };
  const kept = new KeptResult(providers.read(keyValueStoreProvider));
  await kept.keep(place, recoveryJson(requestFor('Film', { identity }))!);

  world.selectProfile('dad');
  // Listening keeps the recovery alive, so the later change of profile runs it again without
  // another read.
  providers.listen(nativeRecoveryAtStartProvider, () => undefined);
  await providers.read(nativeRecoveryAtStartProvider.future);
  expect(await progress.listInProgress()).toEqual([]);

  world.selectProfile('kids');
  // Nothing here awaits the second run, which the change of profile sets off, hence the polling.
  await expect
    .poll(() => progress.listInProgress())
    .toMatchObject([{ identity, positionMs: 100_000, snapshot: { title: 'Film' } }]);
  // The recovery took the result, so a later start can't save it again.
  expect(await kept.take()).toBe('');
});
