/*
 * Tests how the player finds another live channel: by a step through the list, by a typed number,
 * or by quick picks that are throttled. Most tests index playlists into a fresh world, make one
 * channel current with `liveChannelRequest`, and then ask for another. That order matters, because
 * steps and numbers start from the current channel, and a successful request moves it. Ids such as
 * `s1:0` join a source with the place of a channel in its indexed playlist, counted from 0.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { channelOf } from '../../live/catalog/testing/channels.ts';
import { currentLiveChannelProvider } from '../../live/channels/current_live_channel.ts';
import { liveGroupChannelsProvider } from '../../live/channels/live_group_channels.ts';
import { toggleLiveChannelFavorite } from '../../live/channels/toggle_live_channel_favorite.ts';
import { liveCatalogIndexProvider } from '../../live/groups/live_catalog_index_provider.ts';
import { setLiveGroupVisibilityProvider } from '../../live/groups/live_group_preferences.ts';
import { createLiveWorld, type LiveWorld } from '../../live/testing/live_world.ts';
import { buildLiveChannelOsdInfo } from './live_channel_osd.ts';
import { liveChannelRequest } from './live_channel_request.ts';
import {
  adjacentChannel,
  adjacentLiveChannelRequest,
  liveChannelByNumberRequest,
} from './other_live_channel.ts';
import { playLiveChannelThrottled } from './play_live_channel_throttled.ts';

/**
 * Two entries are headings that a step must pass over; the one in stars is a channel all the same.
 */
const list = [
  channelOf('One'),
  channelOf('##### NEWS #####'),
  channelOf('Two'),
  channelOf('▬▬▬ SPORT ▬▬▬'),
  channelOf('★★★ Three ★★★', { epgChannelId: 'three.fr' }),
];

// Steps wrap around at both ends, and a channel that is no longer in the list leads to the first
// one, even backwards.
test.each([
  ['One', 1, 'Two'],
  ['Two', 1, '★★★ Three ★★★'],
  ['★★★ Three ★★★', 1, 'One'],
  ['One', -1, '★★★ Three ★★★'],
  ['Two', -1, 'One'],
  ['gone', -1, 'One'],
] as const)('from %s in direction %i lies %s', (name, direction, expected) => {
  // A name that isn't listed serves as its own id, which matches no channel.
  const id = list.find((channel) => channel.name === name)?.id ?? name;
  expect(adjacentChannel(list, id, direction)?.name).toBe(expected);
});

test('a channel alone among dividers has no neighbour', () => {
  // Only `One` and a heading are left, and the step must not come back to the channel it started
  // from.
  expect(adjacentChannel(list.slice(0, 2), list[0]!.id, 1)).toBeUndefined();
});

let world: LiveWorld;
beforeEach(async () => {
  world = await createLiveWorld();
});
afterEach(() => world.end());

test('the player steps from channel to channel, and each becomes the current one', async () => {
  const { providers } = world;
  await world.index('s1', [
    { name: 'One', groupName: 'News', channelNumber: 7 },
    { name: 'Two', groupName: 'News', channelNumber: 12_000 },
    { name: 'Far', groupName: 'Nature', channelNumber: 9 },
  ]);
  // Number 7 exists, but no channel is current yet from which to look for it.
  expect(await liveChannelByNumberRequest(providers, 7)).toBeUndefined();
  const one = channelOf('0', { sourceId: 's1', name: 'One', groupName: 'News' });
  await liveChannelRequest(providers, { ...one, id: 's1:0' });

  const next = await adjacentLiveChannelRequest(providers, 1);
  expect(next).toMatchObject({ title: 'Two', isLive: true, sourceId: 's1', episodes: [] });
  // Built from the current channel, so it shows that the step has moved it to `Two`. The number
  // 12000 isn't shown.
  expect(await buildLiveChannelOsdInfo(providers)).toMatchObject({
    channelName: 'Two',
    channelNumber: undefined,
    groupTitle: 'News',
    isFavorite: false,
  });
  const ninth = await liveChannelByNumberRequest(providers, 9);
  expect(ninth?.title).toBe('Far');
  // `Far` is already the current channel, so its own number opens nothing.
  expect(await liveChannelByNumberRequest(providers, 9)).toBeUndefined();
  expect(providers.read(currentLiveChannelProvider)?.channel.name).toBe('Far');
});

test('what is for adults is in no list, behind no number and no key, until it is switched on', async () => {
  const { providers } = world;
  await world.index('s1', [
    { name: 'One', groupName: 'News', channelNumber: 1 },
    { name: 'Night', groupName: 'News', channelNumber: 2, isAdult: true },
    { name: 'Three', groupName: 'News', channelNumber: 3 },
  ]);
  const listed = async () => {
    const { groups, channelCount } = await providers.read(liveCatalogIndexProvider.future);
    const channels = await providers.read(liveGroupChannelsProvider('News').future);
    // The counts must agree with the list, or they would give away that a channel is hidden.
    expect([channelCount, groups[0]?.channelCount]).toEqual([channels.length, channels.length]);
    return channels.map(({ name }) => name);
  };
  const one = channelOf('0', { sourceId: 's1', name: 'One', groupName: 'News' });
  const fromOne = async (find: () => Promise<PlaybackRequest | undefined>) => {
    // Starts from `One` each time, since the request before may have made another channel current.
    await liveChannelRequest(providers, { ...one, id: 's1:0' });
    return (await find())?.title;
  };
  const next = () => fromOne(() => adjacentLiveChannelRequest(providers, 1));
  const second = () => fromOne(() => liveChannelByNumberRequest(providers, 2));
  // While `Night` is hidden, a step from `One` goes on to `Three`, and number 2 finds nothing.
  expect([await listed(), await next(), await second()]).toEqual([
    ['One', 'Three'],
    'Three',
    undefined,
  ]);
  await providers.read(appSettingsProvider.notifier).save({ showAdultContent: true });
  expect([await listed(), await next(), await second()]).toEqual([
    ['One', 'Night', 'Three'],
    'Night',
    'Night',
  ]);
});

test('no number leads into a group that is hidden as one for adults', async () => {
  const { providers } = world;
  const night = { groupName: 'Night', isAdult: true };
  // `Lounge` itself isn't marked as adult, but the other channel of its group is. The whole group
  // is hidden, and number 2 with it.
  await world.index('s1', [
    { name: 'One', channelNumber: 1 },
    { ...night, name: 'Lounge', channelNumber: 2, isAdult: false },
    night,
  ]);
  const second = async () => {
    await liveChannelRequest(providers, { ...channelOf('One'), id: 's1:0' });
    return (await liveChannelByNumberRequest(providers, 2))?.title;
  };
  expect(await second()).toBeUndefined();
  await providers.read(appSettingsProvider.notifier).save({ showAdultContent: true });
  expect(await second()).toBe('Lounge');
});

test('a number opens what is shown, of the watched source first, and never a heading', async () => {
  const { providers } = world;
  const hide = (sourceId: string, groupKey: string) =>
    providers.read(setLiveGroupVisibilityProvider)({ sourceId, groupKey, visible: false });
  await world.index('s1', [
    { name: 'Elsewhere 1', channelNumber: 1 },
    { name: 'Elsewhere 2', channelNumber: 2 },
    { name: 'Elsewhere 3', channelNumber: 3 },
  ]);
  await world.index('s2', [
    { name: '▬▬▬ NEWS ▬▬▬', groupName: 'News', channelNumber: 1 },
    { name: 'Two HD', groupName: 'Backup', channelNumber: 2 },
    { name: 'Two', groupName: 'News', channelNumber: 2 },
    { name: 'Three', groupName: 'Backup', channelNumber: 3 },
    { name: 'Four', groupName: 'Backup', channelNumber: 4 },
    { name: 'Five', groupName: 'Adults', channelNumber: 5 },
    { name: 'Here', groupName: 'News', channelNumber: 6 },
  ]);
  await hide('s2', 'Backup');
  // These are `Four` and `Five`, the fifth and sixth entries of the second playlist.
  for (const id of ['s2:4', 's2:5']) {
    await toggleLiveChannelFavorite(providers, { id, name: id });
  }
  const opened = async (number: number) => {
    // Makes `Here` current before each number, so that `s2` is the watched source every time.
    await liveChannelRequest(providers, { ...channelOf('Here', { sourceId: 's2' }), id: 's2:6' });
    return (await liveChannelByNumberRequest(providers, number))?.title;
  };
  // Number 1 is a heading in `s2` and number 3 lies in its hidden group, so both fall back to
  // `s1`. For number 2 the hidden `Two HD` is passed over in favour of `Two`.
  expect([await opened(1), await opened(2), await opened(3)]).toEqual([
    'Elsewhere 1',
    'Two',
    'Elsewhere 3',
  ]);
  // Two favourites of hidden groups, of which one is for adults.
  expect([await opened(4), await opened(5)]).toEqual(['Four', undefined]);
});

test('a playlist that numbers all of its channels alike hides no channel of the watched source', async () => {
  const { providers } = world;
  // All 250 share the number of the one channel wanted from `s2`; a search that stopped after the
  // first so many matches could miss it.
  await world.index(
    's1',
    Array.from({ length: 250 }, () => ({ channelNumber: 1 })),
  );
  await world.index('s2', [{ name: 'One', channelNumber: 1 }, { name: 'Here' }]);
  await liveChannelRequest(providers, { ...channelOf('Here', { sourceId: 's2' }), id: 's2:1' });
  expect((await liveChannelByNumberRequest(providers, 1))?.title).toBe('One');
});

test('who taps through a list gets the first channel at once, and of the others the last', async () => {
  const played: string[] = [];
  let isWanted = true;
  const pick = (name: string) =>
    playLiveChannelThrottled(world.providers, {
      channel: channelOf(name),
      isWanted: () => isWanted,
      onPick: ({ title }) => void played.push(title),
    });
  // `One` plays at once, `Two` is replaced while it waits, and `Three` plays when the wait is
  // over.
  for (const name of ['One', 'Two', 'Three']) pick(name);
  await expect.poll(() => played).toEqual(['One']);
  await world.time.pass(350);
  await expect.poll(() => played).toEqual(['One', 'Three']);

  // Picked right after `Three` played, so it has to wait; by its turn it is no longer wanted and
  // is dropped.
  pick('Late');
  isWanted = false;
  await world.time.pass(700);
  isWanted = true;
  // The pause is over and nothing waits any more, so this one plays at once again.
  pick('Next');
  await expect.poll(() => played).toEqual(['One', 'Three', 'Next']);
});
