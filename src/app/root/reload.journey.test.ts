/*
 * Reloads the page at awkward moments of a token renewal and checks that the account still reaches
 * Home. The renewal is slowed down so that the first reload surely falls into it, and the
 * backend's list of requests tells the test when to go on.
 */
import { expect, onTestFinished, test } from 'vitest';
import { startBackend } from '../../../test/world/backend/backend.ts';
import { StandInServer } from '../../../test/world/stand_in_server.ts';
import { annasFolder } from './testing/household.ts';
import { openApp } from './testing/open_app.ts';

const REFRESH = '/v1/auth/refresh';

test('whoever reloads again and again while the tokens are renewed stays signed in', async () => {
  const backend = startBackend(await StandInServer.start());
  onTestFinished(() => backend.server.close());
  const dataFolder = await annasFolder(backend);
  // Drops what filling the folder may have asked for, so that the counts below belong to the
  // opened app.
  backend.server.requests.length = 0;
  // Longer than a page's other work may outlive it.
  const works = backend.server.disturb(REFRESH, { delayMs: 3000 });
  const { page } = await openApp({ dataFolder, surface: 'desktop', backend: backend.url });
  const asked = () => backend.server.requestsTo(REFRESH).length;
  await expect.poll(asked).toBe(1);
  // The renewal was asked for but is not answered yet, so this page never sees its result.
  await page.reload();
  await page.getByRole('main', { name: 'Home' }).waitFor();
  await page.reload();
  // What was asked before still takes its time.
  works();
  const selects = () => backend.server.requestsTo('/v1/me/profiles/anna/select').length;
  await expect.poll(selects).toBeGreaterThan(0);
  await page.reload();
  await expect.poll(selects).toBeGreaterThan(1);
  await page.getByRole('main', { name: 'Home' }).waitFor();
});
