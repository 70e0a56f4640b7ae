import { afterEach, beforeEach, expect, test } from 'vitest';
import { channelOf } from '../../live/catalog/testing/channels.ts';
import { currentLiveChannelProvider } from '../../live/providers/current_live_channel.ts';
import { createLiveWorld, type LiveWorld } from '../../live/testing/live_world.ts';
import { buildLiveChannelOsdInfo } from './live_channel_osd.ts';
import { liveChannelRequest } from './live_channel_request.ts';
import {
  adjacentChannel,
  adjacentLiveChannelRequest,
  liveChannelByNumberRequest,
} from './other_live_channel.ts';
import { playLiveChannelThrottled } from './play_live_channel_throttled.ts';

const list = ['One', '##### NEWS #####', 'Two', 'Three'].map((name) => channelOf(name, { name }));

test.each([
  ['One', 1, 'Two'],
  ['Three', 1, 'One'],
  ['One', -1, 'Three'],
  ['Two', -1, 'One'],
  ['gone', -1, 'One'],
] as const)('from %s in direction %i lies %s', (name, direction, expected) => {
  const id = list.find((channel) => channel.name === name)?.id ?? name;
  expect(adjacentChannel(list, id, direction)?.name).toBe(expected);
});

test('a channel alone among dividers has no neighbour', () => {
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
  expect(await liveChannelByNumberRequest(providers, 7)).toBeUndefined();
  const one = channelOf('0', { sourceId: 's1', name: 'One', groupName: 'News' });
  await liveChannelRequest(providers, { ...one, id: 's1:0' });

  const next = await adjacentLiveChannelRequest(providers, 1);
  expect(next).toMatchObject({ title: 'Two', isLive: true, sourceId: 's1', episodes: [] });
  expect(await buildLiveChannelOsdInfo(providers)).toMatchObject({
    channelName: 'Two',
    channelNumber: undefined,
    groupTitle: 'News',
    isFavorite: false,
  });
  const ninth = await liveChannelByNumberRequest(providers, 9);
  expect(ninth?.title).toBe('Far');
  expect(await liveChannelByNumberRequest(providers, 9)).toBeUndefined();
  expect(providers.read(currentLiveChannelProvider)?.channel.name).toBe('Far');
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
  for (const name of ['One', 'Two', 'Three']) pick(name);
  await expect.poll(() => played).toEqual(['One']);
  await world.time.pass(350);
  await expect.poll(() => played).toEqual(['One', 'Three']);

  pick('Late');
  isWanted = false;
  await world.time.pass(700);
  isWanted = true;
  pick('Next');
  await expect.poll(() => played).toEqual(['One', 'Three', 'Next']);
});
