/*
 * Checks how choices about live groups are stored, read back and applied to the index. The tests
 * run against a world made anew for each, with preferences in its host and a queue of what is told
 * to the backend. Changes go through the setter providers, and results are read from the
 * repository, the raw preferences or the index.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { createLiveWorld, type LiveWorld } from '../testing/live_world.ts';
import { liveCatalogIndexProvider } from './live_catalog_index_provider.ts';
import {
  liveGroupOrderProvider,
  liveGroupVisibilityProvider,
  setLiveGroupOrderProvider,
  setLiveGroupsVisibilityProvider,
  setLiveGroupVisibilityProvider,
} from './live_group_preferences.ts';
import { liveGroupPreferencesRepositoryProvider } from './live_group_preferences_repository.ts';

let world: LiveWorld;
beforeEach(async () => {
  world = await createLiveWorld();
});
afterEach(() => world.end());

/**
 * The selected profile, here "anna.kids", and then the source id follow. Without a profile the
 * source id follows at once.
 */
const PREFIX = 'live.groupPreferences.v1.';

const setVisible = (groupKey: string, visible: boolean) =>
  world.providers.read(setLiveGroupVisibilityProvider)({ sourceId: 's1', groupKey, visible });
const setOrder = (...groupKeys: string[]) =>
  world.providers.read(setLiveGroupOrderProvider)({ sourceId: 's1', groupKeys });

test('changes made at the same moment are all kept, told to the backend as one document, and read by whoever asks meanwhile', async () => {
  // All three change the same document, so if each started from what was stored before the others,
  // the last one written would undo the rest.
  await Promise.all([setVisible('a', false), setOrder('b', 'a'), setVisible('b', true)]);
  const preferences = { a: false, b: true, __order__: ['b', 'a'] };
  expect(await world.host.preferences.readAll()).toHaveProperty([`${PREFIX}anna.kids.s1`]);
  const repository = world.providers.read(liveGroupPreferencesRepositoryProvider);
  expect(await repository.read('s1')).toEqual(preferences);
  expect(world.queued.at(-1)).toMatchObject({
    entity: 'liveGroup',
    action: 'put',
    identity: { key: 'source_id=s1' },
    data: { preferences },
  });

  // Setting a whole map replaces the earlier choices, so "a" and "b" are gone afterwards, while
  // the order stays.
  const visibility = new Map([['c', false]]);
  await world.providers.read(setLiveGroupsVisibilityProvider)({ sourceId: 's1', visibility });
  expect(await repository.read('s1')).toEqual({ c: false, __order__: ['b', 'a'] });
  // Deliberately not awaited yet: the read below must already give the new order.
  const storing = setOrder('a', 'b');
  expect(await repository.order('s1')).toEqual(['a', 'b']);
  await storing;
});

// The text "false" is taken as the boolean, the 7 is dropped from the order, and an order that is
// no list becomes an empty one.
test.each([
  ['{"a":"false","b":true,"__order__":["b",7,"a"]}', { a: false, b: true }, ['b', 'a']],
  ['{"a":false,"__order__":true}', { a: false }, []],
  ['["a"]', {}, []],
  ['', {}, []],
])('stored preferences %s are read as far as they make sense', async (text, groups, order) => {
  world.selectProfile(undefined);
  await world.host.preferences.write(`${PREFIX}s1`, text);
  const { providers } = world;
  // Spaces around a source id don't matter, but one of nothing but spaces is refused below.
  expect(await providers.read(liveGroupVisibilityProvider(' s1 ').future)).toEqual(
    new Map(Object.entries(groups)),
  );
  expect(await providers.read(liveGroupOrderProvider('s1').future)).toEqual(order);
  await expect(providers.read(liveGroupOrderProvider(' ').future)).rejects.toThrow(
    'source id is empty',
  );
});

test('a damaged text keeps its groups hidden until a whole document takes its place', async () => {
  await world.host.preferences.write(`${PREFIX}anna.kids.s1`, '{"new');
  // A single change has to be merged into the stored document, so it fails when that can't be
  // parsed. `save` brings a whole one and succeeds.
  await expect(setVisible('a', false)).rejects.toThrow('JSON');
  const repository = world.providers.read(liveGroupPreferencesRepositoryProvider);
  await repository.save('s1', new Map([['a', false]]));
  expect(await repository.read('s1')).toEqual({ a: false });
});

test('the groups of all sources follow the catalogue, the settings, the profile and its choices', async () => {
  const news: Partial<LiveChannel> = { groupName: 'News' };
  const { providers } = world;
  let seen: unknown;
  providers.listen(liveCatalogIndexProvider, ({ value }) => {
    seen = value?.groups.map(({ key, channelCount }) => `${key} ${channelCount}`);
  });
  // The index is rebuilt asynchronously, so this waits until the listener has seen the expected
  // groups. `seen` is undefined before the first value, which keeps loading apart from an empty
  // list.
  const expectGroups = (...groups: string[]) => vi.waitFor(() => expect(seen).toEqual(groups));

  await expectGroups();
  expect(providers.read(liveCatalogIndexProvider).value).toEqual({
    hasChannels: false,
    hiddenAdultGroupCount: 0,
    groupSources: new Map(),
    groups: [],
    channelCount: 0,
  });
  await world.index('s1', [news, news, { groupName: 'Night', isAdult: true }]);
  await world.index('s2', [news]);
  // Two channels of s1 and one of s2. "Night" is left out, as its only channel is for adults.
  await expectGroups('News 3');
  const settings = providers.read(appSettingsProvider.notifier);
  await settings.save({ showAdultContent: true }, { pushRemote: false });
  await expectGroups('News 3', 'Night 1');
  await setVisible('News', false);
  await setOrder('Night');
  // Hiding "News" in s1 leaves the one channel of s2, and the order puts "Night" first.
  await expectGroups('Night 1', 'News 1');
  world.selectProfile('parents');
  // The other profile has made no choices, so the full count and the order by name are back.
  await expectGroups('News 3', 'Night 1');
});
