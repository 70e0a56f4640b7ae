import { join } from 'node:path';
import Sqlite from 'better-sqlite3';
import { afterEach, expect, test, vi } from 'vitest';
import { temporaryFolder } from '../../../test/temporary_folder.ts';
import { StandInServer } from '../../../test/world/stand_in_server.ts';
import { startXtream } from '../../../test/world/xtream/xtream.ts';
import { sourceOf } from '../../sources/testing/source_of.ts';
import { fillDataFolder } from './testing/fill_data_folder.ts';
import { RunningApp } from './testing/running_app.ts';

let app: RunningApp | undefined;
let server: StandInServer;

afterEach(async () => {
  await app?.close();
  await server.close();
});

test('soon after the start all channels of a panel have their programmes', async () => {
  server = await StandInServer.start();
  const panel = startXtream(server);
  const folder = await temporaryFolder();
  await fillDataFolder(folder, [sourceOf('s1', { configValues: panel.config })]);
  app = await RunningApp.start({ dataFolder: folder, surface: 'tv' });
  const matched = (): unknown => {
    const database = new Sqlite(join(folder, 'support/orvy_epg/epg.db'), { readonly: true });
    const count = database.prepare('SELECT count(*) FROM epg_channel_match').pluck().get();
    database.close();
    return count;
  };
  await vi.waitFor(() => expect(matched()).toBe(9), { timeout: 40_000, interval: 200 });
  expect(server.requestsTo('/xmltv.php').map(({ target }) => target)).toEqual([
    '/xmltv.php?username=anna&password=lamp',
  ]);
});
