/*
 * Drives the whole app in a browser page against a test backend and compares the screen with what
 * the backend holds or was asked. Both tests start at Home, where the button with Anna's name
 * leads to the profiles. The app's requests run apart from the test, so the backend is looked at
 * only after the page has shown a result, or by polling.
 */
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
    // The keyboard types into whatever has the focus, so the dialog's field must have it before
    // the first key.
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
  // The refused password must leave the old PIN in place: 9999 was typed, and 1234 is still
  // stored.
  expect(backend.account.profiles.find(({ id }) => id === 'paula')?.pin).toBe('1234');
  await press('Delete this profile');
  await answer(backend.account.password);
  await page.getByRole('heading', { name: 'Who is watching?' }).waitFor();
  expect(backend.account.profiles.map(({ id }) => id)).toEqual(['anna', 'ben']);
});

test('who goes back while another profile is still being opened stays in the one before', async () => {
  const backend = startBackend(await StandInServer.start());
  onTestFinished(() => backend.server.close());
  const { page } = await startDevice({ backend }, 'desktop');
  const press = (name: string | RegExp) => page.getByRole('button', { name }).first().click();
  // Splitting "/v1/me/profiles/ben/select" at the slashes gives an empty first part, so index 4 is
  // "ben".
  const opened = () =>
    backend.server
      .requestsTo(/\/select$/)
      .at(-1)
      ?.path.split('/')[4];
  await page.getByRole('main', { name: 'Home' }).waitFor();
  // Ben's request is recorded at once but gets its answer only when letIn is called, which leaves
  // time to go back in between.
  const letIn = backend.server.holdBack('/v1/me/profiles/ben/select');
  await press(/Anna/);
  await press(/Ben/);
  await expect.poll(opened).toBe('ben');
  await press('Back');
  await page.getByRole('heading', { name: 'Who is watching?' }).waitFor({ state: 'detached' });
  letIn();
  // The backend followed the choice, and is told who is there.
  await expect.poll(opened).toBe('anna');
  await page.getByRole('button', { name: 'Anna' }).waitFor();
});
