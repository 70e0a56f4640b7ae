/*
 * Checks what is remembered of watched channels: the last channel, the last one of each source,
 * the zap history and the changes queued for the backend. Each test gets a new world, in which the
 * profile 'kids' of 'anna' is in use, because the tests compare all stored keys and count queued
 * changes. Some go through `recordLiveChannelWatched` as a starting channel does, others call the
 * repository directly.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Address } from '../../platform/address/address.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { channelOf } from '../catalog/testing/channels.ts';
import { createLiveWorld, type LiveWorld } from '../testing/live_world.ts';
import {
  type LiveHistoryRepository,
  liveHistoryRepositoryProvider,
} from './live_history_repository.ts';
import { addZapHistoryEntryProvider, saveLastChannelProvider } from './live_history_use_cases.ts';
import { recordLiveChannelWatched } from './record_live_channel_watched.ts';

let world: LiveWorld;
let history: LiveHistoryRepository;
beforeEach(async () => {
  world = await createLiveWorld();
  history = world.providers.read(liveHistoryRepositoryProvider);
});
afterEach(() => world.end());

const entryOf = (channelId: string, sourceId?: string) => ({
  channelId,
  channelName: `Channel ${channelId}`,
  sourceId,
});

const watched = async () => (await history.recentZapHistory()).map(({ channelId }) => channelId);

test('a started channel is remembered for its profile, its source and the backend', async () => {
  const channel = channelOf('News', {
    groupKey: '12',
    channelNumber: 4,
    logoUrl: Address.parse('http://logos.example/4.png'),
  });
  const remember = (sourceId?: string) =>
    recordLiveChannelWatched(
      { channel, sourceId, sourceName: 'Home' },
      world.providers.read(saveLastChannelProvider),
      world.providers.read(addZapHistoryEntryProvider),
    );
  // The spaces are meant: the record keeps the source id as it was given, while the map and the
  // queued changes below use 's1'.
  await remember(' s1 ');
  const record = {
    channelId: 's1:News',
    channelName: 'News',
    groupKey: '12',
    sourceId: ' s1 ',
    sourceName: 'Home',
    logoUrl: 'http://logos.example/4.png',
    channelNumber: 4,
  };
  expect(await history.loadLastChannel()).toEqual(record);
  expect(await history.loadZapHistory()).toEqual([{ ...record, watchedAt: world.time.now }]);
  const watchedAt = world.time.now.toISOString();
  expect(Object.fromEntries(await history.loadLastChannelMap())).toEqual({
    s1: { channelId: 's1:News', channelName: 'News', watchedAt },
  });
  // One start queues two changes. The history entry is identified by channel and source together,
  // the last channel by its source alone.
  expect(world.queued.map(({ entity, identity, data }) => [entity, identity.key, data])).toEqual([
    ['liveLastChannel', 'source_id=s1', { channel_id: 's1:News', channel_name: 'News' }],
    ['zapHistory', 'channel_id=s1:News|source_id=s1', { channel_name: 'News' }],
  ]);

  await remember();
  // Without a source the last channel is still replaced, but the map gains nothing and the queue
  // stays at two.
  expect((await history.loadLastChannel())?.sourceId).toBeUndefined();
  expect((await history.loadLastChannelMap()).size).toBe(1);
  expect(world.queued).toHaveLength(2);

  world.selectProfile(undefined);
  // A guest sees nothing of what the profile watched.
  expect([await history.loadLastChannel(), await watched()]).toEqual([undefined, []]);
  await remember();
  // What the guest watched has keys of its own, ending in 'unscoped'. There is none by source
  // among them, as this start named no source.
  expect(Object.keys(await world.host.preferences.readAll()).toSorted()).toEqual([
    'live.lastChannel.bySource.v1.anna.kids',
    'live.lastChannel.v1.anna.kids',
    'live.lastChannel.v1.unscoped',
    'live.zapHistory.v1.anna.kids',
    'live.zapHistory.v1.unscoped',
  ]);
});

test('a heading that was tapped is not remembered, unlike a channel whose name looks like one', async () => {
  const start = (channel: LiveChannel) =>
    recordLiveChannelWatched(
      { channel, sourceId: 's1' },
      world.providers.read(saveLastChannelProvider),
      world.providers.read(addZapHistoryEntryProvider),
    );
  // Both names look like headings; the EPG id is what marks this one as a channel.
  await start(channelOf('*** HITS ***', { epgChannelId: 'hits' }));
  await start(channelOf('*** UK ENTERTAINMENT ***'));
  expect((await history.loadLastChannel())?.channelName).toBe('*** HITS ***');
  expect(await watched()).toEqual(['s1:*** HITS ***']);
  // Both belong to the first channel, one for the last channel and one for the history.
  expect(world.queued).toHaveLength(2);
});

test('a channel stands once in the history, and zapping fast loses none of the last 20', async () => {
  const ids = Array.from({ length: 21 }, (_, index) => `${index}`);
  // All 22 calls start without waiting for each other, so a write based on an old read would lose
  // entries. There are 21 different ids: '5' moves to the front when it is added again, and '0',
  // the oldest, drops out to leave 20.
  await Promise.all([...ids, '5'].map((id) => history.addZapHistoryEntry(entryOf(id))));
  expect(await watched()).toEqual([
    '5',
    ...ids.toReversed().filter((id) => !['0', '5'].includes(id)),
  ]);

  await Promise.all(['s1', 's2'].map((id) => history.saveLastChannel(entryOf('a', id))));
  expect([...(await history.loadLastChannelMap()).keys()]).toEqual(['s1', 's2']);
  // An empty map removes the key instead of storing an empty value.
  await history.saveLastChannelMap(new Map());
  // The key is given as an array because a plain string would be split at its dots.
  expect(await world.host.preferences.readAll()).not.toHaveProperty([
    'live.lastChannel.bySource.v1.anna.kids',
  ]);
});

const a = { channelId: 'a', channelName: 'A' };
test.each([
  ['{', []],
  ['{"channelId":"a"}', []],
  [JSON.stringify([{ channelId: 'x' }, 7, { channelId: '', channelName: 'X' }, a]), [a]],
  [
    JSON.stringify([{ ...a, channelNumber: 12.5, sourceId: 3, watchedAt: 'noon' }]),
    [{ ...a, channelNumber: 12 }],
  ],
])('of the stored history %s only readable channels are used', async (text, entries) => {
  await world.host.preferences.write('live.zapHistory.v1.anna.kids', text);
  expect(await history.loadZapHistory()).toEqual(entries);
  // Adding to a damaged history works as well, and keeps the readable entries behind the new one.
  await history.addZapHistoryEntry(entryOf('new'));
  expect(await watched()).toEqual(['new', ...entries.map(({ channelId }) => channelId)]);
});

test('what can not be remembered does not keep a channel from starting', async () => {
  const failing = vi.fn(() => Promise.reject(new Error('disk full')));
  await recordLiveChannelWatched({ channel: channelOf('News') }, failing, failing);
  // Two calls show that the second is tried although the first failed, and the awaited call above
  // did not reject.
  expect(failing).toHaveBeenCalledTimes(2);
});

test('what a guest watched of a source that is deleted goes with it, and nothing else', async () => {
  const watch = async (channelId: string, sourceId: string) => {
    await history.saveLastChannel(entryOf(channelId, sourceId));
    await history.addZapHistoryEntry(entryOf(channelId, sourceId));
  };
  await watch('anna', 's1');
  world.selectProfile(undefined);
  await watch('kept', 's2');
  // Makes the channel from 's1' the later one, so that the guest's last channel has to fall back
  // to 'kept'.
  await world.time.pass(1000);
  await watch('http://h.test/hunter2/1.ts', 's1');
  await history.forgetGuestSource('s1');
  // Searches the text of everything stored, so the forgotten channel may not remain under any key.
  expect(JSON.stringify(await world.host.preferences.readAll())).not.toContain('hunter2');
  expect(await watched()).toEqual(['kept']);
  expect((await history.loadLastChannel())?.channelId).toBe('kept');
  world.selectProfile('kids');
  // The profile watched the same source, but only what the guest watched is forgotten.
  expect(await watched()).toEqual(['anna']);
});
