/*
 * Starts the app on a data folder that already holds one source and follows which lists it fetches
 * from the panel. The channel matches are read from the data folder, the fetches from the server's
 * own record of requests. Both lists must be read once after the start, and once more when the
 * device has stayed on for long.
 */
import { expect, onTestFinished, test } from 'vitest';
import { temporaryFolder } from '../../../test/temporary_folder.ts';
import { StandInServer } from '../../../test/world/stand_in_server.ts';
import { startXtream } from '../../../test/world/xtream/xtream.ts';
import { sourceOf } from '../../sources/testing/source_of.ts';
import { fillDataFolder } from './testing/fill_data_folder.ts';
import { openApp } from './testing/open_app.ts';
import { countMatchedChannels } from './testing/read_sources.ts';

test('all channels of a panel have their programmes soon after the start, and also on a device that stays on', async () => {
  const server = await StandInServer.start();
  onTestFinished(() => server.close());
  const panel = startXtream(server);
  const dataFolder = await temporaryFolder();
  await fillDataFolder(dataFolder, [sourceOf('s1', { configValues: panel.config })]);
  const app = await openApp({ dataFolder, surface: 'tv' });
  await app.sourcesAreRead();
  expect(countMatchedChannels(dataFolder)).toEqual({ s1: 9 });
  expect(server.requestsTo('/xmltv.php').map(({ target }) => target)).toEqual([
    '/xmltv.php?username=anna&password=lamp',
  ]);

  // How often the programme guide and the film list were fetched, in this order.
  const readings = () => [
    server.requestsTo('/xmltv.php').length,
    server.requests.filter(({ query }) => query.get('action') === 'get_vod_streams').length,
  ];
  expect(readings()).toEqual([1, 1]);
  // Moves the app's clock 13 hours on without a restart. Fixing the time fires no timers early, so
  // a key press follows, after which both counts must go from 1 to 2.
  await app.page.clock.setFixedTime(Date.now() + 13 * 3_600_000);
  await app.page.keyboard.press('ArrowDown');
  await expect.poll(readings).toEqual([2, 2]);
});
