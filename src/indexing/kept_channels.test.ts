/*
 * Checks that stars and guide bindings stay with their channel when a playlist changes the
 * addresses from which the channel ids are made. The tests run an indexing world with a signed-in
 * session and a chosen profile, serve a playlist whose addresses differ between readings, and
 * force a sync for each reading. Then they ask the favourites, and in the second test the bindings
 * too, which channels they lead to, and compare the names.
 */
import { expect, test } from 'vitest';
import { signedInSessionProvider } from '../core/session/account_session.ts';
import { selectedProfileIdProvider } from '../core/session/selected_profile_id.ts';
import { sessionOf } from '../core/session/testing/session_of.ts';
import { liveCatalogDbProvider } from '../live/catalog/live_catalog_db_provider.ts';
import { favoriteLiveChannelsProvider } from '../live/channels/favorite_live_channels.ts';
import { presentBindingsProvider } from '../live/epg/matching/present_bindings.ts';
import { asyncProvider, override } from '../platform/providers/providers.ts';
import { epgBindingRepositoryProvider } from '../watch_state/epg_binding_repository.ts';
import { favoritesRepositoryProvider } from '../watch_state/favorites_repository.ts';
import { favoriteOf } from '../watch_state/testing/records.ts';
import { createIndexingWorld, type IndexingWorld } from './testing/indexing_world.ts';

async function createSignedInWorld(): Promise<IndexingWorld> {
  const session = override(
    signedInSessionProvider,
    asyncProvider(() => sessionOf('anna')),
  );
  const world = await createIndexingWorld([session]);
  // Chosen before anything is stored, as the records of the tests are written for the selected
  // profile.
  world.providers.read(selectedProfileIdProvider.notifier).select('kids');
  return world;
}

test.each([
  ['that another device sent without its name', undefined],
  ['that was called otherwise when it got its star', 'Cinema'],
])('a favourite %s stays when its playlist gets other addresses', async (_, title) => {
  const world = await createSignedInWorld();
  const { providers, server } = world;
  let reading = 0;
  // The counter goes into both the path and the token, so Films is at /1/Films.ts?token=1 first
  // and at /2/Films.ts?token=2 after the next request. The name is what stays the same.
  server.serve('/tokens', () => {
    reading++;
    const entryOf = (name: string) =>
      `#EXTINF:-1,${name}\n${server.origin}/${reading}/${name}.ts?token=${reading}\n`;
    return { body: `#EXTM3U\n${['News', 'Films', 'Sport'].map(entryOf).join('')}` };
  });
  await world.addPanel('s1', { type: 'm3u', configValues: { m3uUrl: `${server.origin}/tokens` } });
  const read = () => world.coordinator.syncNow('s1', { force: true });
  await read();
  const [films] = await providers.read(liveCatalogDbProvider).channelsNamed('s1', ['Films']);
  const id = films!.id;
  // Without a title the id stands in its place, which is how a record looks whose sender knew no
  // name.
  const snapshot = { title: title ?? id, provider: 'live', mediaType: 'tv' };
  const favorite = favoriteOf(id, { provider: 'live', mediaType: 'live', snapshot });
  await providers.read(favoritesRepositoryProvider).toggle(favorite);
  await read();
  // The second reading brings addresses that differ from those of the reading before, not just
  // from those the star was set on.
  await read();
  const found = await providers.read(favoriteLiveChannelsProvider.future);
  expect(found.map(({ name }) => name)).toEqual(['Films']);
  await world.end();
});

// A list is written as login, colon, names. The login becomes part of the address and the place of
// a name becomes its file, so a new login changes all addresses and a channel put in front moves
// the others by one. Films comes last in each list, which the search for its name at the end
// relies on.
test.each([
  ['has another version after a new login', ['old: News, Films HD', 'new: News, Films FHD']],
  [
    'has another version, and then another number, long after a new login',
    ['old: News, Films', 'new: News, Films', 'new: News, Films HD', 'new: Shop, News, Films HD'],
  ],
  [
    'has another number before a new login',
    [
      'old: News, Films',
      'old: Shop, News, Films',
      'old: Shop, News, Films',
      'new: Shop, News, Films',
    ],
  ],
])(
  'what came from another device without a name stays with a channel that %s',
  async (_, lists) => {
    const world = await createSignedInWorld();
    const { providers, server } = world;
    let playlist = '';
    server.serve('/list', () => ({ body: playlist }));
    await world.addPanel('s1', { type: 'm3u', configValues: { m3uUrl: `${server.origin}/list` } });
    const catalog = providers.read(liveCatalogDbProvider);
    const read = async (list: string): Promise<void> => {
      // "old: Shop, News, Films" gives /old/0.ts for Shop, /old/1.ts for News and /old/2.ts for
      // Films.
      const [login, names = ''] = list.split(': ');
      const entries = names
        .split(', ')
        .map((name, place) => `#EXTINF:-1,${name}\n${server.origin}/${login}/${place}.ts`);
      playlist = ['#EXTM3U', ...entries].join('\n');
      await world.coordinator.syncNow('s1', { force: true });
    };

    await read(lists[0]!);
    // The first list of each case has Films in second place, hence 1.ts. After "old: Shop, News,
    // Films" the same address belongs to News, so a star that merely kept its id would lead to the
    // wrong channel.
    const id = `s1:m3u_${server.origin}/old/1.ts`;
    const snapshot = { title: id, provider: 'live', mediaType: 'tv' };
    const favorite = favoriteOf(id, { provider: 'live', mediaType: 'live', snapshot });
    await providers.read(favoritesRepositoryProvider).toggle(favorite);
    const binding = { channelId: id, guideId: 'g', guideChannelKey: 'films', sourceId: 's1' };
    await providers.read(epgBindingRepositoryProvider).setBinding(binding);
    // One by one, since each reading has to carry over what the one before it left.
    for (const list of lists.slice(1)) await read(list);
    const starred = await providers.read(favoriteLiveChannelsProvider.future);
    const bound = await providers.read(presentBindingsProvider).bindingsByChannel();
    const found = [...starred, ...(await catalog.channelsByIds([...bound.keys()]))];
    // Takes the name from the last list to its end: "new: Shop, News, Films HD" gives "Films HD".
    const name = lists.at(-1)?.match(/Films.*/)?.[0];
    // The name is expected twice, once through the star and once through the binding.
    expect(found.map((channel) => channel.name)).toEqual([name, name]);
    await world.end();
  },
);
