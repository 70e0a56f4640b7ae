/*
 * Lets a TV start and play while it cannot refresh its session, then restores the connection so
 * that it learns of the new PIN.
 */
import { expect, test } from 'vitest';
import { annasFolder, startDevice, startHousehold } from './testing/household.ts';

test('a PIN that was set while the TV was off ends what plays, and whoever comes next begins at home', async () => {
  const world = await startHousehold();
  const { backend, xtream } = world;
  const folder = await annasFolder(backend);
  // Set after the folder was filled, so the device does not know of it yet.
  backend.account.profiles.find(({ id }) => id === 'anna')!.pin = '4321';
  const works = backend.server.disturb('/v1/auth/refresh', { hangUp: true });
  const app = await startDevice(world, 'tv', folder);
  const { page: tv, remote } = app;
  await app.sourcesAreRead();
  await remote.goToRail('Live');
  await tv.keyboard.press('Enter');
  const streams = () => xtream.server.requestsTo(/^\/live\//).length;
  await expect.poll(streams).toBeGreaterThan(0);

  // Ends the disturbance; from here on the refresh gets through.
  works();
  await tv.getByText("Anna's PIN").waitFor();
  await tv.keyboard.press('Escape');
  await tv.getByText("Anna's PIN").waitFor({ state: 'detached' });
  // Counted once the PIN page is gone: Ben must reach the home without a further stream being
  // asked for.
  const before = streams();
  await remote.pressUntil('ArrowRight', 'profiles:ben');
  await remote.press('Enter', 'hero:play');
  expect(streams()).toBe(before);
});
