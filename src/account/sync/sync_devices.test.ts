import { afterEach, beforeEach, expect, test } from 'vitest';
import { liveGroupPreferencesRepositoryProvider } from '../../live/groups/live_group_preferences_repository.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { sourceOf } from '../../sources/testing/source_of.ts';
import { epgBindingRepositoryProvider } from '../../watch_state/epg_binding_repository.ts';
import { favoritesRepositoryProvider } from '../../watch_state/favorites_repository.ts';
import { favoriteOf } from '../../watch_state/testing/records.ts';
import { createSyncWorld, type SyncDevice, type SyncWorld } from './testing/sync_world.ts';

let world: SyncWorld;
beforeEach(async () => {
  world = await createSyncWorld();
});
afterEach(() => world.end());

const favorites = async ({ app }: SyncDevice) =>
  (await app.read(favoritesRepositoryProvider).listFavorites()).map(({ contentId }) => contentId);
const toggle = ({ app }: SyncDevice, id: string) =>
  app.read(favoritesRepositoryProvider).toggle(favoriteOf(id));

test('what is set up on one device is there on the other', async () => {
  const tv = await world.startDevice();
  const phone = await world.startDevice();
  const panel = sourceOf('s1', {
    configValues: { baseUrl: 'http://panel.test', username: 'u', password: 'hunter2' },
  });
  await tv.app.read(sourcesRepositoryProvider).upsertSource(panel);
  await toggle(tv, '603');
  const groups = ({ app }: SyncDevice) => app.read(liveGroupPreferencesRepositoryProvider);
  await groups(tv).setGroupVisible('s1', 'news', false);
  const bindings = ({ app }: SyncDevice) => app.read(epgBindingRepositoryProvider);
  const binding = { channelId: 'c1', guideId: 'g1', guideChannelKey: 'one.fr', sourceId: 's1' };
  await bindings(tv).setBinding(binding);
  await tv.sync();
  await phone.sync();

  expect(await phone.app.read(sourcesRepositoryProvider).findById('s1')).toMatchObject({
    configValues: panel.configValues,
  });
  expect(await favorites(phone)).toEqual(['603']);
  expect(await groups(phone).visibilityMap('s1')).toEqual(new Map([['news', false]]));
  expect(await bindings(phone).bindingsByChannel()).toEqual(new Map([['c1', binding]]));
  expect(
    await tv.app.read(favoritesRepositoryProvider).findStored(favoriteOf('603')),
  ).toMatchObject({ syncState: 'synced' });
});
