/*
 * Checks what becomes of index runs when a source is switched, refreshed or deleted before, during
 * or after them. Each test builds a fresh world with its own server and coordinator, starts work
 * there, and then counts the runs or reads what was stored. The order of steps matters: the
 * coordinator has to be idle before anything is counted, or work still queued would be missed.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createIndexingWorld, type IndexingWorld } from '../indexing/testing/indexing_world.ts';
import { backgroundSourceSyncProvider } from '../indexing/background_source_sync.ts';
import { sourcesNotifierProvider } from '../store/sources_notifier.ts';
import { setSourceActive } from './change_source.ts';
import { refreshSource } from './refresh_source.ts';
import { sourcesRepositoryProvider } from '../store/sources_repository.ts';

let world: IndexingWorld;
beforeEach(async () => { world = await createIndexingWorld(); });
afterEach(() => world.end());

test('switch on of a source that was off at the start: runs', async () => {
  await world.addPanel('s1', { isActive: false });
  // The listener does nothing with the value; it is there so that the provider is alive before the
  // source is switched on.
  world.providers.listen(backgroundSourceSyncProvider, () => undefined);
  await world.time.pass(3000);
  expect(world.runs()).toBe(0);
  await setSourceActive(world.providers, 's1', true);
  await world.coordinator.idle();
  await world.time.pass(0);
  // Letting due timers fire can start new work, so the queue is waited for a second time.
  await world.coordinator.idle();
  expect(world.runs()).toBe(1);
});

test('quick off and on while running', async () => {
  await world.addPanel('s1');
  world.server.disturb('/player_api.php', { delayMs: 50 });
  const sync = world.coordinator.syncNow('s1');
  // The delayed answers hold the run open, so that both switches fall into it and not before its
  // start.
  await vi.waitFor(() => expect(world.runs()).toBe(1));
  await setSourceActive(world.providers, 's1', false);
  await setSourceActive(world.providers, 's1', true);
  await sync;
  await world.coordinator.idle();
  // Real time, well beyond the 50 ms delay, so that a late clean-up after the switch off would
  // still show in the counts.
  await new Promise((r) => setTimeout(r, 300));
  expect(await world.counts('s1')).toEqual({ titles: 2, channels: 9 });
  expect((await world.record('s1'))?.indexState).toBe('ready');
});

test('quick off and on, idle', async () => {
  await world.addPanel('s1');
  await world.coordinator.syncNow('s1');
  await setSourceActive(world.providers, 's1', false);
  await setSourceActive(world.providers, 's1', true);
  await world.coordinator.idle();
  await new Promise((r) => setTimeout(r, 300));
  expect(await world.counts('s1')).toEqual({ titles: 2, channels: 9 });
  expect((await world.record('s1'))?.indexState).toBe('ready');
});

test('deleted when queued behind another', async () => {
  await world.addPanel('s1');
  await world.addPanel('s2');
  void world.coordinator.syncNow('s1');
  const s2 = world.coordinator.syncNow('s2');
  const { deleteSource } = await import('./change_source.ts');
  await deleteSource(world.providers, 's2');
  await s2;
  await world.coordinator.idle();
  // The one run is that of s1: s2 was gone before its turn came, and its promise still settles.
  expect(world.runs()).toBe(1);
});

test('edited mid-run', async () => {
  await world.addPanel('s1');
  world.server.disturb('/player_api.php', { delayMs: 50 });
  const sync = world.coordinator.syncNow('s1');
  await vi.waitFor(() => expect(world.runs()).toBe(1));
  await refreshSource(world.providers, 's1', { refreshGuide: false });
  await sync;
  // One run is the interrupted sync, the other the refresh.
  expect(world.runs()).toBe(2);
  expect((await world.record('s1'))?.indexState).toBe('ready');
});
void sourcesNotifierProvider; void sourcesRepositoryProvider;
