import { expect, test } from 'vitest';
import { signedInSessionProvider } from '../core/session/account_session.ts';
import { selectedProfileIdProvider } from '../core/session/selected_profile_id.ts';
import { sessionOf } from '../core/session/testing/session_of.ts';
import { liveCatalogDbProvider } from '../live/catalog/live_catalog_db_provider.ts';
import { favoriteLiveChannelsProvider } from '../live/channels/favorite_live_channels.ts';
import { asyncProvider, override } from '../platform/providers/providers.ts';
import { favoritesRepositoryProvider } from '../watch_state/favorites_repository.ts';
import { favoriteOf } from '../watch_state/testing/records.ts';
import { createIndexingWorld } from './testing/indexing_world.ts';

test.each([
  ['that another device sent without its name', undefined],
  ['that was called otherwise when it got its star', 'Cinema'],
])('a favourite %s stays when its playlist gets other addresses', async (_, title) => {
  const session = override(
    signedInSessionProvider,
    asyncProvider(() => sessionOf('anna')),
  );
  const world = await createIndexingWorld([session]);
  const { providers, server } = world;
  providers.read(selectedProfileIdProvider.notifier).select('kids');
  let reading = 0;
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
  const snapshot = { title: title ?? id, provider: 'live', mediaType: 'tv' };
  const favorite = favoriteOf(id, { provider: 'live', mediaType: 'live', snapshot });
  await providers.read(favoritesRepositoryProvider).toggle(favorite);
  await read();
  await read();
  const found = await providers.read(favoriteLiveChannelsProvider.future);
  expect(found.map(({ name }) => name)).toEqual(['Films']);
  await world.end();
});
