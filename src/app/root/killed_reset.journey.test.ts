/*
 * Kills the app right after a reset was confirmed, starts it again on the same folder, and checks
 * that neither the device nor the account has lost anything. The danger is that a half-emptied
 * device passes its gaps on to the account as deletions.
 */
import { expect, test } from 'vitest';
import { annasFolder, startDevice, startHousehold } from './testing/household.ts';

test('a reset of the local data that is killed in its middle loses nothing of the account', async () => {
  const world = await startHousehold();
  const { records } = world.backend.account;
  const film = (number: number) => ({
    provider: 'tmdb',
    media_type: 'movie',
    content_id: `movie:${number}`,
  });
  // 73 of 360 seconds leaves the film unfinished, so it shows under "Continue watching".
  const place = { season_number: null, position_seconds: 73, duration_seconds: 360 };
  records.put('anna', { kind: 'progress', identity: film(410_019), data: place });
  records.put('anna', { kind: 'favorite', identity: film(410_016), data: {} });
  // Records written later have a higher number, which tells them from the two put here.
  const before = records.lastSeq;
  const folder = await annasFolder(world.backend);

  const killed = await startDevice(world, 'desktop', folder);
  const button = (name: string | RegExp) => killed.page.getByRole('button', { name });
  await killed.page.getByText('Continue watching').waitFor();
  await button('Settings').click();
  await button(/^Advanced/).click();
  await button(/^Reset local data/).click();
  await killed.page.getByRole('alertdialog').getByRole('button', { name: 'Reset' }).click();
  // Nothing is awaited between the confirmation and the kill, so the reset has no time granted to
  // finish.
  await killed.kill();

  const { page } = await startDevice(world, 'desktop', folder);
  await page.getByText('Continue watching').waitFor();
  await page.getByRole('heading', { name: 'Favorites' }).waitFor();
  await page.getByText('Live', { exact: true }).first().click();
  await page.getByRole('dialog', { name: 'Channels' }).waitFor();
  // A deletion is a newer record without data.
  const deleted = records.of('anna').filter(({ seq, data }) => seq > before && !data);
  expect(deleted).toEqual([]);
});
