import { expect, onTestFinished, test } from 'vitest';
import { startBackend } from '../../../test/world/backend/backend.ts';
import { StandInServer } from '../../../test/world/stand_in_server.ts';
import { startDevice } from './testing/household.ts';

test('from another profile, a protected one goes only with the password, and its page with it', async () => {
  const backend = startBackend(await StandInServer.start());
  onTestFinished(() => backend.server.close());
  const { page } = await startDevice({ backend }, 'desktop');
  const press = (name: string | RegExp) => page.getByRole('button', { name }).first().click();
  const answer = async (password: string) => {
    await page.locator('[data-focus-id="dialog:password"]:focus').waitFor();
    await page.keyboard.type(password);
    await page.keyboard.press('Enter');
  };
  await page.getByRole('main', { name: 'Home' }).waitFor();
  await press(/Anna/);
  await press('Edit profiles');
  await press(/Paula/);
  await press('Change the PIN');
  await page.locator('[data-focus-id="pin:field"]:focus').waitFor();
  await page.keyboard.type('9999');
  await press('Save');
  await answer('wrong');
  await page.getByText('This password is wrong.').waitFor();
  expect(backend.account.profiles.find(({ id }) => id === 'paula')?.pin).toBe('1234');
  await press('Delete this profile');
  await answer(backend.account.password);
  await page.getByRole('heading', { name: 'Who is watching?' }).waitFor();
  expect(backend.account.profiles.map(({ id }) => id)).toEqual(['anna', 'ben']);
});
