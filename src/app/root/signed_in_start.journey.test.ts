/*
 * Starts an app on the data of an earlier signed-in run while the backend hangs up on every
 * request. Home must appear from what the folder holds; after that the backend works again, and
 * the app has to catch up by itself, without a reload.
 */
import { expect, onTestFinished, test } from 'vitest';
import { temporaryFolder } from '../../../test/temporary_folder.ts';
import { startBackend } from '../../../test/world/backend/backend.ts';
import { StandInServer } from '../../../test/world/stand_in_server.ts';
import { accountBootstrapProvider } from '../../account/auth/account_bootstrap.ts';
import { rememberedProfileProvider } from '../../account/profiles/remembered_profile.ts';
import { AppCore } from '../../account/testing/app_core.ts';
import { openApp } from './testing/open_app.ts';

test('a signed-in device gets home without the backend, and in step when it is back', async () => {
  const backend = startBackend(await StandInServer.start());
  onTestFinished(() => backend.server.close());
  const dataFolder = await temporaryFolder();
  const last = await AppCore.startSignedIn({ dataFolder, backend });
  // Waits until the account has been set up, so that the first run is complete before it is
  // stopped.
  await last.providers.read(accountBootstrapProvider.future);
  await last.providers.read(rememberedProfileProvider.notifier).setRemembered({ profileId: 'ben' });
  await last.stop();

  // The pattern matches each path, so nothing gets an answer until works is called.
  const works = backend.server.disturb(/./, { hangUp: true });
  // Forgets the requests of the first run, which could otherwise satisfy the polls below.
  backend.server.requests.length = 0;
  const { page } = await openApp({ dataFolder, surface: 'desktop', backend: backend.url });
  await page.getByRole('main', { name: 'Home' }).waitFor();
  works();
  const paths = () => backend.server.requests.map(({ path }) => path);
  await expect.poll(paths).toContain('/v1/me/profiles/ben/select');
  await expect.poll(paths).toContain('/v1/sync/changes');
});
