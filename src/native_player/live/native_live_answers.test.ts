/*
 * Checks the answers for the native player against a world that is created anew for each test. A
 * test indexes channels under source s1, usually makes one the present channel, and asks about
 * lists, neighbours and marks. Several index the same channels again under changed ids while one
 * plays, as when a playlist moves: the playing channel and its list must then be found again. What
 * is stored with a delay is polled.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { liveCatalogDbProvider } from '../../live/catalog/live_catalog_db_provider.ts';
import { MY_CHANNELS_GROUP, RECENT_CHANNELS_GROUP } from '../../live/groups/own_groups.ts';
import { createLiveWorld, type LiveWorld } from '../../live/testing/live_world.ts';
import { Address } from '../../platform/address/address.ts';
import { liveChannelRequest } from '../../player/channels/live_channel_request.ts';
import { activeSourceMapProvider } from '../../sources/progress/active_source_map.ts';
import { nativeLiveAnswers } from './native_live_answers.ts';

let world: LiveWorld;
beforeEach(async () => {
  world = await createLiveWorld();
});
afterEach(() => world.end());

/**
 * Goes through the catalogue, so the id must be indexed already. The request makes the channel the
 * present one and is given no list of its own.
 */
const play = async (id: string) => {
  const [channel] = await world.providers.read(liveCatalogDbProvider).channelsByIds([id]);
  await liveChannelRequest(world.providers, channel!);
};

test('the groups begin with the own ones, and a list stays the one that was chosen from', async () => {
  await world.index('s1', [
    { name: 'One', groupName: 'News', channelNumber: 12_000 },
    { name: 'Two', groupName: 'News', channelNumber: 9999 },
    { name: 'Far', groupName: 'Nature' },
  ]);
  const answers = nativeLiveAnswers(world.providers);
  expect(await answers.listChannelGroups()).toMatchObject({
    groups: [{ id: 'Nature' }, { id: 'News', channelCountLabel: '2 channels' }],
    activeGroupId: undefined,
  });
  expect(await answers.listChannels()).toEqual([]);
  await play('s1:0');
  // Two comes first by its number though it was indexed second. The 12,000 of One isn't shown,
  // while 9999 still is.
  expect(await answers.listChannels()).toMatchObject([
    { name: 'Two', number: 9999, isCurrent: false },
    { name: 'One', number: undefined, isCurrent: true },
  ]);

  expect(await answers.toggleChannelFavorite('s1:2')).toBe(true);
  expect(await answers.toggleChannelFavorite('s1:1')).toBe(true);
  const favorites = async () => (await answers.listChannels(MY_CHANNELS_GROUP))?.map((c) => c.name);
  await expect.poll(favorites).toEqual(['Two', 'Far']);
  expect((await answers.channelSelected('s1:2', MY_CHANNELS_GROUP))?.title).toBe('Far');
  // Without a group the list chosen before is kept, which the step to Two below shows: Far is
  // alone in Nature, and only among the favourites does it have a neighbour.
  expect((await answers.channelSelected('s1:2'))?.title).toBe('Far');
  world.providers.read(activeSourceMapProvider.notifier).setPlayerMainEntry('s1');
  // Once the player has s1 as its main entry, choosing the channel that already plays gives no
  // request; the same choice gave one before.
  expect(await answers.channelSelected('s1:2')).toBeUndefined();
  expect((await answers.resolveAdjacent(1))?.title).toBe('Two');
  // What was watched is written down a moment later.
  await expect
    .poll(() => answers.listChannelGroups())
    .toMatchObject({
      groups: [
        { id: MY_CHANNELS_GROUP, title: 'My channels', isFavorites: true },
        { id: RECENT_CHANNELS_GROUP, title: 'Recently watched', isRecents: true },
        { id: 'Nature' },
        { id: 'News' },
      ],
      activeGroupId: MY_CHANNELS_GROUP,
    });

  // Chosen from its own group, the favourite no longer leads to the others.
  await answers.channelSelected('s1:0', 'News');
  await answers.channelSelected('s1:1', 'News');
  // News runs Two, One, so One follows; among the favourites it would have been Far.
  expect((await answers.resolveAdjacent(1))?.title).toBe('One');
  expect((await answers.searchChannels('  TWO '))?.map(({ id }) => id)).toEqual(['s1:1']);
  // The step above made One the present channel, so it leads the history once that is stored.
  const last = async () => (await answers.readZapHistory())?.[0];
  await expect.poll(last).toMatchObject({ id: 's1:0', isCurrent: true });
});

test.each([
  ['their numbers', (place: number) => `${place}.ts`],
  ['their names', () => 'index.m3u8'],
])('a playlist that moves and knows its channels by %s leads on', async (_, fileOf) => {
  const { providers } = world;
  const answers = nativeLiveAnswers(providers);
  // The login is part of every id, so a second run with another one changes them all. In the first
  // case the file names differ, 0.ts to 3.ts; in the second all are index.m3u8 and don't tell the
  // channels apart.
  const index = (login: string) =>
    world.index(
      's1',
      ['One', 'Two', 'Three', 'Four'].map((name, place) => ({
        id: `s1:m3u_http://h.test/${login}/${fileOf(place)}?${place}`,
        name,
        channelNumber: place + 1,
      })),
    );
  await index('old');
  const catalog = providers.read(liveCatalogDbProvider);
  const [, two, , four] = await catalog.groupChannels(['s1'], 'All', 9);
  for (const { id } of [two!, four!]) await answers.toggleChannelFavorite(id);
  await liveChannelRequest(providers, two!);

  await index('new');
  const marked = (await answers.listChannels('All'))?.filter(({ isCurrent }) => isCurrent);
  expect(marked).toMatchObject([{ name: 'Two' }]);
  // The favourite was marked under the old id and is still recognised under the new one.
  expect(await answers.osdInfo()).toMatchObject({ channelId: marked?.[0]?.id, isFavorite: true });
  expect(await answers.resolveByNumber(2)).toBeUndefined();
  providers.read(activeSourceMapProvider.notifier).setPlayerMainEntry('s1');
  expect(await answers.channelSelected(marked![0]!.id)).toBeUndefined();
  expect((await answers.resolveAdjacent(1))?.title).toBe('Three');

  // Within a list of the viewer's own as well.
  await liveChannelRequest(providers, two!, [two!.id, four!.id]);
  // The list holds the old ids, and each step moves the present channel on: from Two to Four, then
  // round to Two and to Four again.
  for (const title of ['Four', 'Two', 'Four']) {
    expect((await answers.resolveAdjacent(1))?.title).toBe(title);
  }
});

// Each row is a channel number and the number the list should begin with. Channel 3 is within the
// first 300. Channel 449 has place 448, and 448 - 150 = 298 makes 299 the first. Channel 890 would
// start the list at 739 but is held to 900 - 300 = 600, hence 601.
test.each([
  [3, 1],
  [449, 299],
  [890, 601],
])(
  'the list of a large group holds channel %s while it plays, also when its playlist moved',
  async (number, first) => {
    const { providers } = world;
    const idOf = (login: string, place: number) => `s1:m3u_http://h.test/${login}/${place}.ts`;
    const index = (login: string) =>
      world.index(
        's1',
        Array.from({ length: 900 }, (_, place) => ({
          id: idOf(login, place + 1),
          name: `Match ${place + 1}`,
          channelNumber: place + 1,
        })),
      );
    await index('old');
    await play(idOf('old', number));
    await index('new');
    const listed = (await nativeLiveAnswers(providers).listChannels('All')) ?? [];
    expect(listed).toHaveLength(300);
    expect(listed[0]?.number).toBe(first);
    expect(listed.find(({ isCurrent }) => isCurrent)?.number).toBe(number);
  },
);

/** A playlist that calls all of its streams alike, and tells them apart by folders. */
const indexFolders = (login: string, channels: readonly (readonly [string, string])[]) =>
  world.index(
    's1',
    channels.map(([name, groupName], place) => ({
      id: `s1:m3u_http://h.test/${login}/${place}/index.m3u8`,
      name,
      groupName,
      channelNumber: place + 1,
    })),
  );

test('the recent channels stay the list that is zapped through when their playlist moves', async () => {
  const answers = nativeLiveAnswers(world.providers);
  const channels = ['One', 'Two', 'Three'].map((name) => [name, 'News'] as const);
  await indexFolders('old', channels);
  const ids = [0, 1].map((place) => `s1:m3u_http://h.test/old/${place}/index.m3u8`);
  for (const id of ids) await play(id);
  const recents = () => answers.listChannels(RECENT_CHANNELS_GROUP);
  await expect.poll(recents).toHaveLength(2);
  await answers.channelSelected(ids[1]!, RECENT_CHANNELS_GROUP);
  await indexFolders('new', channels);
  // Only One and Two were played, so the steps alternate between them; in News, Three would turn
  // up as well.
  for (const title of ['One', 'Two', 'One']) {
    expect((await answers.resolveAdjacent(1))?.title).toBe(title);
  }
});

test('a channel called like the one that plays is another one', async () => {
  const answers = nativeLiveAnswers(world.providers);
  const channels = ['News', 'News', 'Regions'].map((groupName) => ['One', groupName] as const);
  await indexFolders('anna', channels);
  await play('s1:m3u_http://h.test/anna/0/index.m3u8');
  expect(await answers.listChannels('Regions')).toMatchObject([{ isCurrent: false }]);
  // The second channel has the same name and group as the first and still counts as another one,
  // so a request comes back instead of undefined.
  expect((await answers.resolveByNumber(2))?.title).toBe('One');
});

test('of channels that are alike but for their folder only the one that plays is marked', async () => {
  const answers = nativeLiveAnswers(world.providers);
  const channels = ['News', 'News', 'Regions'].map((groupName) => ['One', groupName] as const);
  const marks = async (groupId: string) =>
    (await answers.listChannels(groupId))?.map(({ isCurrent }) => isCurrent);
  await indexFolders('anna', channels);
  // The favourite is folder 1 and the channel that plays folder 0, alike in name and group.
  await answers.toggleChannelFavorite('s1:m3u_http://h.test/anna/1/index.m3u8');
  await play('s1:m3u_http://h.test/anna/0/index.m3u8');
  await expect.poll(() => marks(MY_CHANNELS_GROUP)).toEqual([false]);

  await indexFolders('new', channels);
  await expect.poll(() => marks(MY_CHANNELS_GROUP)).toEqual([false]);
  await play('s1:m3u_http://h.test/new/2/index.m3u8');
  await indexFolders('newer', channels);
  // Folder 2 is the only one in Regions; it stays marked after the move, and its namesakes in News
  // stay unmarked.
  expect(await marks('Regions')).toEqual([true]);
  expect(await marks('News')).toEqual([false, false]);
});

test('groups are named as on every other page', async () => {
  await world.index('s1', [
    { name: 'One', groupName: 'FR| NATURE ᴴᴰ' },
    { name: 'Two', groupName: '' },
  ]);
  const answer = await nativeLiveAnswers(world.providers).listChannelGroups();
  // The part before the bar is dropped from the title, and the raised letters become plain ones.
  expect(answer?.groups.map(({ title }) => title)).toEqual(['NATURE HD', 'Ungrouped']);
});

test('a guest has no favourites', async () => {
  await world.index('s1', [{ name: 'One' }]);
  world.selectProfile(undefined);
  expect(await nativeLiveAnswers(world.providers).toggleChannelFavorite('s1:0')).toBe(false);
});

test('a past programme plays where its source keeps some', async () => {
  const start = new Date('2026-12-23T10:00:00Z');
  const order = { start, end: new Date('2026-12-23T10:30:00Z') };
  const { providers } = world;
  const streamUrl = Address.parse('http://panel.example/live/anna/lamp/102.ts')!;
  await world.index('s1', [{ name: 'One', catchupDays: 2, catchupSource: 'UTC', streamUrl }]);
  const answers = nativeLiveAnswers(providers);
  expect(await answers.findCatchup({ ...order, channelId: 'gone' })).toBeUndefined();
  const found = await answers.findCatchup({ ...order, channelId: 's1:0', title: 'The Tide' });
  expect(found).toMatchObject({ title: 'The Tide', isLive: false, protocol: 'mpegTs' });
  // The 30 is the length of the programme in minutes, from 10:00 to 10:30; anna, lamp and 102.ts
  // come from the live address of the channel.
  expect(found?.url.toString()).toMatch(/\/timeshift\/anna\/lamp\/30\/.*\/102\.ts$/);
  // The unknown channel is left out, while a known one without programmes keeps its row with an
  // empty list.
  expect(await answers.readEpgRange(['s1:0', 'gone'], start, order.end)).toEqual([
    { id: 's1:0', catchupDays: 2, programs: [] },
  ]);
});
