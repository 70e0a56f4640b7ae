/*
 * Drives the whole app in TV mode with key presses alone and checks two things: which element has
 * the focus, and which stream the server was last asked for. The steps build on each other, since
 * each key acts on the focus that the one before it left. So one long run covers tuning, changing
 * channels, the guide, catch-up after a failed attempt, and leaving.
 */
import { expect, onTestFinished, test } from 'vitest';
import { temporaryFolder } from '../../../test/temporary_folder.ts';
import { startWorld } from '../../../test/world/world.ts';
import { fillDataFolder } from '../../app/root/testing/fill_data_folder.ts';
import { openApp } from '../../app/root/testing/open_app.ts';
import { sourceOf } from '../../sources/testing/source_of.ts';

const STREAM = /^\/(live|timeshift)\/anna\/lamp\//;

test('with a remote alone channels are chosen, changed, looked up in the guide, and left', async () => {
  const world = await startWorld();
  onTestFinished(() => world.close());
  const { server } = world.xtream;
  // The reading doesn't learn the panel's time zone: it asks behind the films and all names of groups.
  server.disturb('/player_api.php', { answer: { status: 429 }, after: 4, times: 1 });
  const dataFolder = await temporaryFolder();
  await fillDataFolder(dataFolder, [sourceOf('panel', { configValues: world.xtream.config })]);
  const app = await openApp({ dataFolder, surface: 'tv', backend: world.backend.url });
  const { page: tv, remote } = app;
  /** What the remote is on from then on. */
  const press = async (key: string, text: string): Promise<void> => {
    // The next key may be sent only once the focus has arrived, or it would act on the element
    // before.
    await tv.keyboard.press(key);
    await tv.locator('[data-focus-id]:focus', { hasText: text }).waitFor();
  };
  // Looks at the newest stream request alone, so a channel that played earlier can't satisfy it.
  // It polls because the request follows the key press with a delay.
  const plays = (path: RegExp) => {
    const last = () => server.requestsTo(STREAM).at(-1)?.path;
    return expect.poll(last).toMatch(path);
  };

  await tv.getByRole('main', { name: 'Home' }).locator('[data-focus-id]:focus').waitFor();
  await app.sourcesAreRead();
  await remote.goToRail('Live');
  await tv.keyboard.press('Enter');
  await plays(/\/107\.ts$/);
  await press('ArrowRight', 'Evening Cinema');
  await press('ArrowLeft', 'Cinema');
  for (const group of ['Infos', 'Music', 'Nature', 'News']) await press('ArrowDown', group);
  await tv.keyboard.press('Enter');
  await tv.getByText('Morning Quay').waitFor();
  await press('ArrowRight', 'Harbour News');
  await tv.keyboard.press('Enter');
  await plays(/\/101\.ts$/);
  // From 101 the key leads to 102, and the same key once more leads back to 101.
  await tv.keyboard.press('ArrowUp');
  await plays(/\/102\.ts$/);
  await tv.keyboard.press('ArrowUp');
  await plays(/\/101\.ts$/);

  await press('ArrowRight', 'Harbour News');
  await press('ArrowDown', 'Morning Quay');
  await press('ArrowRight', 'LIVE');
  await press('ArrowUp', 'Catch-up');
  // No count is given here, so requests for the panel's data break off until endSilence is called.
  const endSilence = server.disturb('/player_api.php', { hangUp: true });
  await tv.keyboard.press('Enter');
  await tv.getByRole('status').filter({ hasText: "couldn't reach the server" }).waitFor();
  endSilence();
  await tv.keyboard.press('Enter');
  await plays(/^\/timeshift\/.*\/102\.ts$/);

  await remote.leavePlayer();
  await tv.getByRole('main', { name: 'Home' }).locator('[data-focus-id]:focus').waitFor();
});
