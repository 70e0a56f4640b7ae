import { expect, onTestFinished, test, vi } from 'vitest';
import { startBackend } from '../../../test/world/backend/backend.ts';
import { StandInServer } from '../../../test/world/stand_in_server.ts';
import { annasFolder } from './testing/household.ts';
import { RunningApp } from './testing/running_app.ts';

const REFRESH = '/v1/auth/refresh';

test('whoever reloads again and again while the tokens are renewed stays signed in', async () => {
  const backend = startBackend(await StandInServer.start());
  onTestFinished(() => backend.server.close());
  const dataFolder = await annasFolder(backend);
  backend.server.requests.length = 0;
  // Longer than a page's other work may outlive it.
  const works = backend.server.disturb(REFRESH, { delayMs: 3000 });
  const { page } = await startOn(dataFolder, backend.url);
  const asked = () => backend.server.requestsTo(REFRESH).length;
  await vi.waitFor(() => expect(asked()).toBe(1), 20_000);
  await page.reload();
  await page.getByRole('main', { name: 'Home' }).waitFor();
  await page.reload();
  const selects = () => backend.server.requestsTo('/v1/me/profiles/anna/select').length;
  await vi.waitFor(() => expect(selects()).toBeGreaterThan(0), 20_000);
  works();
  await page.reload();
  await vi.waitFor(() => expect(selects()).toBeGreaterThan(1), 20_000);
  await page.getByRole('main', { name: 'Home' }).waitFor();
});

async function startOn(dataFolder: string, backend: string): Promise<RunningApp> {
  const app = await RunningApp.start({ dataFolder, surface: 'desktop', backend });
  onTestFinished(() => app.close());
  return app;
}
