import { expect, onTestFinished, test } from 'vitest';
import { temporaryFolder } from '../../../test/temporary_folder.ts';
import { StandInServer } from '../../../test/world/stand_in_server.ts';
import { startXtream } from '../../../test/world/xtream/xtream.ts';
import { sourceOf } from '../../sources/testing/source_of.ts';
import { fillDataFolder } from './testing/fill_data_folder.ts';
import { openApp } from './testing/open_app.ts';
import { countMatchedChannels } from './testing/read_sources.ts';

test('soon after the start all channels of a panel have their programmes', async () => {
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
});
