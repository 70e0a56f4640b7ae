/*
 * Takes an app with three indexed sources through several restarts on a full disk and checks what
 * still works there. Server, backend and data folder stay the same throughout, while the app is
 * stopped and started again on that folder. Sources leave the list while the disk is full, but
 * their catalogue and search rows stay until there is room again and the background sync runs. At
 * the end the catalogue is rebuilt on a full disk, and a new sync fills it.
 */
import { expect, test, vi } from 'vitest';
import { makeSmallDisk } from '../../test/small_disk.ts';
import { temporaryFolder } from '../../test/temporary_folder.ts';
import { startBackend } from '../../test/world/backend/backend.ts';
import { StandInServer } from '../../test/world/stand_in_server.ts';
import { startXtream } from '../../test/world/xtream/xtream.ts';
import { maintenanceProvider } from '../account/maintenance/maintenance_notifier.ts';
import { AppCore } from '../account/testing/app_core.ts';
import { searchIndexRepositoryProvider } from '../catalog/search_index/search_index_providers.ts';
import { liveCatalogDbProvider } from '../live/catalog/live_catalog_db_provider.ts';
import { liveCatalogRevisionProvider } from '../live/catalog/live_catalog_revision.ts';
import { sourcesNotifierProvider } from '../sources/store/sources_notifier.ts';
import { sourcesRepositoryProvider } from '../sources/store/sources_repository.ts';
import { sourceOf } from '../sources/testing/source_of.ts';
import { backgroundSourceSyncProvider } from './background_source_sync.ts';
import { deleteSource, setSourceActive } from './refresh/change_source.ts';
import { sourceIndexingCoordinatorProvider } from './source_indexing_coordinator.ts';

test('after a restart on a disk without a free byte all is there, sources can go, and the catalogue can be rebuilt', async (context) => {
  const dataFolder = await temporaryFolder();
  const disk = makeSmallDisk(dataFolder, context, 20);
  const server = await StandInServer.start();
  const backend = startBackend(server);
  const panel = startXtream(server);
  let app = await AppCore.start({ dataFolder, backend });
  const ids = ['s1', 's2', 's3'];
  for (const id of ids) {
    const source = sourceOf(id, { configValues: panel.config });
    await app.providers.read(sourcesRepositoryProvider).upsertSource(source);
    await app.providers.read(sourcesNotifierProvider.notifier).reloadList();
    await app.providers.read(sourceIndexingCoordinatorProvider).syncNow(id);
  }
  await app.stop();

  // Reads the variable app at each call, so it follows the restarts. It gives undefined until the
  // list has loaded, which is why each round awaits the future first.
  const inUse = () =>
    app.providers
      .read(sourcesNotifierProvider)
      .value?.filter(({ isActive }) => isActive)
      .map(({ id }) => id);
  for (const left of [['s1', 's2', 's3'], ['s1', 's3'], ['s1']]) {
    await disk.fill();
    app = await AppCore.start({ dataFolder, backend });
    const { providers } = app;
    await providers.read(sourcesNotifierProvider.future);
    expect(inUse()).toEqual(left);
    expect(await providers.read(liveCatalogDbProvider).countBySources(['s1'])).toBe(11);
    const index = providers.read(searchIndexRepositoryProvider);
    expect((await index.countsForSource('s1')).total).toBe(5);
    if (left.length === 3) {
      await setSourceActive(providers, 's2', false);
      await providers
        .read(sourceIndexingCoordinatorProvider)
        .changeCatalogues(async () => undefined);
    } else {
      // The last two rounds both come here. In the third, s3 has already left the list, and
      // deleting it again must still raise the revision. The listener is set before the deletion
      // so that the change can't slip by.
      const isPurged = vi.fn();
      providers.listen(liveCatalogRevisionProvider, isPurged);
      await deleteSource(providers, 's3');
      await vi.waitFor(() => expect(isPurged).toHaveBeenCalled());
    }
    await app.stop();
  }
  await disk.free();
  app = await AppCore.start({ dataFolder, backend });
  const stored = () =>
    Promise.all([
      app.providers.read(searchIndexRepositoryProvider).sourceIds(),
      app.providers.read(liveCatalogDbProvider).sourceIds(),
    ]);
  // The rows of s2 and s3 are still in both stores. This has to be checked before the background
  // sync is listened to, as that clears them.
  expect(await stored()).toEqual([ids, ids]);
  app.providers.listen(backgroundSourceSyncProvider, () => undefined);
  await app.time.pass(2000);
  await vi.waitFor(async () => expect(await stored()).toEqual([['s1'], ['s1']]));

  await disk.fill();
  expect(await app.providers.read(maintenanceProvider.notifier).rebuildCatalogue()).toBe('success');
  await disk.free();
  await app.providers.read(sourceIndexingCoordinatorProvider).syncNow('s1');
  expect(await stored()).toEqual([['s1'], ['s1']]);
  await app.stop();
  await server.close();
});
