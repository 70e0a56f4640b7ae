import { readdir } from 'node:fs/promises';
import { join } from 'node:path';
import { afterAll, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { buildHearingHost } from '../../test/build_hearing_host.ts';
import { standInOpener } from '../../test/stand_in_opener.ts';
import { temporaryFolder } from '../../test/temporary_folder.ts';
import { type BackendPartner, startBackend } from '../../test/world/backend/backend.ts';
import { NEXT, PACKAGE } from '../../test/world/backend/updates.ts';
import { serveFilmDatabase } from '../../test/world/film_database/film_database.ts';
import { StandInServer } from '../../test/world/stand_in_server.ts';
import { fillDataFolder } from '../app/root/testing/fill_data_folder.ts';
import { openApp } from '../app/root/testing/open_app.ts';
import type { RunningApp } from '../app/root/testing/running_app.ts';

let build: Awaited<ReturnType<typeof buildHearingHost>>;
let backend: BackendPartner;
let opener: Awaited<ReturnType<typeof standInOpener>>;
let dataFolder: string;

beforeAll(async () => {
  build = await buildHearingHost();
});
afterAll(() => build.remove());

beforeEach(async () => {
  const server = await StandInServer.start();
  onTestFinished(() => server.close());
  backend = startBackend(server);
  serveFilmDatabase(server);
  opener = await standInOpener();
  onTestFinished(() => void vi.unstubAllEnvs());
  dataFolder = await temporaryFolder();
  await fillDataFolder(dataFolder, []);
});

/**
 * A second start within one test uses the same data folder and backend, so it finds what the first
 * run remembered.
 */
const start = (locale?: string): Promise<RunningApp> =>
  openApp({ dataFolder, surface: 'tv', locale, backend: backend.url, program: build.program });

test('a remote puts an update off, finds it again in the settings, and hands it to the system', async () => {
  backend.updates.offer = NEXT;
  const first = await start('fr-FR');
  const question = first.page.getByRole('alertdialog', { name: 'La version 2.0.0 est disponible' });
  await question.getByText('Les chaînes démarrent plus vite.').waitFor();
  // The question came unasked, so the focus lies on the button that puts it off, and Enter must
  // not start the update.
  await first.page.locator('button:focus', { hasText: 'Plus tard' }).waitFor();
  await first.page.keyboard.press('Enter');
  await question.waitFor({ state: 'detached' });
  await first.close();

  const { page, remote } = await start('fr-FR');
  await remote.isOn('hero:play');
  // One check for each start makes 2. Waiting for the second gives meaning to the missing dialog
  // below: the app has asked again and still stays quiet.
  await expect.poll(() => backend.updates.checks).toBe(2);
  await remote.goToRail('Réglages');
  await remote.press('Enter', 'settings:account');
  await remote.pressUntil('ArrowDown', 'settings:about');
  // The first run kept this build as asked, and only a greater one would bring the question back.
  expect(await page.getByRole('alertdialog').count()).toBe(0);
  await remote.press('Enter', 'about:legal');
  await remote.pressUntil('ArrowDown', 'about:update');
  await page.keyboard.press('Enter');
  // Here the person came for the update, so the confirming button has the focus, unlike at the
  // first start.
  await page.locator('button:focus', { hasText: 'Mettre à jour' }).waitFor();
  // Keeps the package back until goOn is called, so that the percentage stays on the page long
  // enough to be seen.
  const goOn = backend.server.hold(PACKAGE);
  await page.keyboard.press('Enter');
  await page
    .getByText(/^Mise à jour : \d+ %$/)
    .first()
    .waitFor();
  goOn();
  await page.getByText('La mise à jour est prête').waitFor();
  await expect.poll(() => opener.opened()).toEqual([expect.stringMatching(/orvy-2\.0\.0\.deb$/)]);
});

test('a damaged package is never opened, and people hear of it', async () => {
  backend.updates.offer = NEXT;
  backend.updates.damagePackage();
  const { page } = await start();
  await page.getByRole('button', { name: 'Update' }).click();
  await page.getByRole('heading', { name: 'Update failed' }).waitFor();
  // By now the installation has ended with an error, so nothing can be opened later. The empty
  // folder shows that the damaged package was not left behind.
  expect(await opener.opened()).toEqual([]);
  expect(await readdir(join(dataFolder, 'temporary/updates'))).toEqual([]);
});

test('an update that leaves no choice starts once by itself, and again when people say so', async () => {
  backend.updates.offer = { ...NEXT, availability: 'required' };
  // Downloads are answered with status 500 until works is called.
  const works = backend.server.disturb(PACKAGE, { answer: { status: 500 } });
  const { page } = await start();
  await page.getByRole('heading', { name: 'Orvy needs an update' }).waitFor();
  await page.getByRole('alert').waitFor();
  await page.locator('button:focus', { hasText: 'Retry' }).waitFor();
  // A single download shows that a failure is not followed by another try until somebody presses
  // Retry.
  expect(backend.updates.downloads).toBe(1);
  works();
  await page.keyboard.press('Enter');
  await page.getByText('Go on in the window that has opened.').waitFor();
  // The failed download and the one after Retry make 2, though only the second leads to an opened
  // package.
  expect(backend.updates.downloads).toBe(2);
  await expect.poll(() => opener.opened()).toHaveLength(1);
  // The focus was on the button that opens the installer again; Quit stands next to it.
  await page.keyboard.press('ArrowRight');
  await page.locator('button:focus', { hasText: 'Quit' }).waitFor();
  await page.keyboard.press('Enter');
  await page.getByText('You can close this page now.').waitFor();
});
