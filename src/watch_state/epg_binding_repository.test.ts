/*
 * Checks guide bindings through the real repository against a world made anew for each test. The
 * tests compare three things: what the repository answers, the raw table rows, and the operations
 * queued for the backend. The raw rows matter because a removed binding may still be stored
 * although the repository no longer lists it.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import {
  type EpgBindingRepository,
  epgBindingRepositoryProvider,
} from './epg_binding_repository.ts';
import { createWatchStateWorld, type WatchStateWorld } from './testing/watch_state_world.ts';

let world: WatchStateWorld;
let bindings: EpgBindingRepository;
beforeEach(async () => {
  world = await createWatchStateWorld();
  bindings = world.providers.read(epgBindingRepositoryProvider);
});
afterEach(() => world.end());

const binding = { channelId: 'c1', guideId: 'g1', guideChannelKey: 'one.fr' };
const rows = async () => (await world.database()).query('SELECT * FROM epg_channel_bindings');

test('a binding of a source is sent, and its removal too', async () => {
  await bindings.setBinding({ ...binding, guideId: 'old' });
  // Replaces the row of the same channel. The first call had no source and queued nothing, so only
  // this one accounts for the single 'put' below. The spaces around the source must be gone
  // afterwards.
  await bindings.setBinding({ ...binding, sourceId: ' s1 ' });
  expect(await bindings.bindingsByChannel()).toEqual(
    new Map([['c1', { ...binding, sourceId: 's1' }]]),
  );
  await bindings.removeBinding('c1');
  expect(await bindings.bindingsByChannel()).toEqual(new Map());
  // The row outlives the removal, as a mark that the backend has yet to delete it.
  expect(await rows()).toMatchObject([{ account_id: 'anna', sync_state: 'pendingDelete' }]);

  const op = {
    entity: 'epgBinding',
    identity: { key: 'channel_id=c1|source_id=s1' },
    createdAt: world.now,
    opId: expect.stringMatching(/^[0-9a-f]{32}$/) as string,
  };
  expect(world.queued).toMatchObject([
    { ...op, action: 'put', data: { epg_channel_id: 'one.fr', epg_guide_id: 'g1' } },
    { ...op, action: 'delete' },
  ]);
});

test("a guest's binding without a source stays here and goes without a trace", async () => {
  world.user = undefined;
  await bindings.setBinding(binding);
  expect(await rows()).toMatchObject([{ account_id: '', profile_id: '', source_id: '' }]);
  await bindings.removeBinding('c1');
  await bindings.removeBinding('never there');
  expect(await rows()).toEqual([]);
  expect(world.queued).toEqual([]);
});

test('bindings without a source gain the one that their channel names, and only a known one', async () => {
  // Only 's1:1' qualifies: 's9' is not among the given sources, ':s1' has nothing before its
  // colon, and 's1' has no colon.
  for (const channelId of ['s1:1', 's9:1', ':s1', 's1']) {
    await bindings.setBinding({ ...binding, channelId });
  }
  // Already has a source, so it must keep 's2' although its id begins with 's1'.
  await bindings.setBinding({ ...binding, channelId: 's1:2', sourceId: 's2' });
  // Drops the 'put' that the line above queued, so that the last check sees only what the backfill
  // queues.
  world.queued.length = 0;
  expect([
    await bindings.backfillSources(['s1', 's2']),
    await bindings.backfillSources([]),
  ]).toEqual([1, 0]);
  const sources = (await rows()).map((row) => [row['channel_id'], row['source_id']]);
  expect(Object.fromEntries(sources)).toEqual({
    's1:1': 's1',
    's1:2': 's2',
    's9:1': '',
    ':s1': '',
    s1: '',
  });
  expect(world.queued).toEqual([]);
});
