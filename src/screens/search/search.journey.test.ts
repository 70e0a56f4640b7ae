import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, test } from 'vitest';
import { temporaryFolder } from '../../../test/temporary_folder.ts';
import { startWorld, type World } from '../../../test/world/world.ts';
import { fillDataFolder } from '../../app/root/testing/fill_data_folder.ts';
import { RunningApp } from '../../app/root/testing/running_app.ts';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import { sourceOf } from '../../sources/testing/source_of.ts';

let world: World;
let dataFolder: string;
let app: RunningApp;

beforeAll(async () => {
  world = await startWorld();
});
beforeEach(async () => {
  dataFolder = await temporaryFolder();
  const panel = sourceOf('panel', { type: 'xtream', configValues: world.xtream.config });
  await fillDataFolder(dataFolder, [panel]);
});
afterEach(() => app.close());
afterAll(() => world.close());

async function start(surface: AppSurface, locale?: string): Promise<Page> {
  app = await RunningApp.start({ dataFolder, surface, locale, backend: world.backend.url });
  return app.page;
}

test('with a remote alone a film is found, opened, and found again on the way back', async () => {
  const tv = await start('tv');
  const { keyboard } = tv;
  const focusIsOn = (id: string) => tv.locator(`[data-focus-id="${id}"]:focus`).waitFor();
  const press = (key: string) => keyboard.press(key);
  await tv.getByRole('main', { name: 'Home' }).locator('[data-focus-id]:focus').waitFor();
  await press('ArrowLeft');
  await focusIsOn('rail:Home');
  await press('ArrowDown');
  await focusIsOn('rail:Search');
  await press('Enter');
  await focusIsOn('kb:A');
  await tv.getByRole('heading', { name: 'Trending' }).waitFor();
  await keyboard.type('lamp');
  await tv.getByRole('heading', { name: 'Results for "lamp"' }).waitFor();
  const card = await tv.locator('[data-focus-id^="search:"]').getAttribute('data-focus-id');
  for (const next of ['kb:B', 'kb:C', 'kb:D', 'kb:E', 'kb:F', card]) {
    await press('ArrowRight');
    await focusIsOn(next ?? '');
  }
  await press('Enter');
  await tv.getByRole('button', { name: 'Play' }).waitFor();
  await press('Escape');
  await focusIsOn(card ?? '');
});

test.each(['mobile', 'desktop'] as const)(
  'the search field of a %s suggests titles and leads to all results',
  async (surface) => {
    const page = await start(surface, 'fr-FR');
    const field = page.getByRole('combobox');
    await field.fill('lamp');
    await page.getByRole('option', { name: 'La lampe de la pointe grise' }).waitFor();
    await field.press('Enter');
    await page.getByRole('heading', { name: 'Résultats pour "lamp"' }).waitFor();
    // The home is still leaving.
    const results = page.getByRole('main', { name: 'Recherche' });
    await results.getByRole('heading', { name: 'Films' }).waitFor();
    await field.fill('');
    await field.press('Enter');
    await page.getByRole('heading', { name: 'Recherche', exact: true }).waitFor();
  },
);
