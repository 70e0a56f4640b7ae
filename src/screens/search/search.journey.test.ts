import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest';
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

const shot = (page: Page, name: string) => page.screenshot({ path: `/tmp/shots/${name}.png` });

test('with a remote alone a film is found, opened, and found again on the way back', async () => {
  const tv = await start('tv');
  const { keyboard } = tv;
  const focusIsOn = (id: string) => tv.locator(`[data-focus-id="${id}"]:focus`).waitFor();
  const press = async (...keys: string[]) => {
    for (const key of keys) {
      await keyboard.press(key);
      await tv.waitForTimeout(60);
    }
  };
  await tv.getByRole('main', { name: 'Home' }).waitFor();
  await tv.waitForTimeout(3000);
  await shot(tv, 'home');
  await press('ArrowLeft');
  await focusIsOn('rail:Home');
  await press('ArrowUp');
  await shot(tv, 'rail');
  await focusIsOn('rail:Search');
  await press('Enter');
  await focusIsOn('kb:A');
  await tv.getByRole('heading', { name: 'Trending' }).waitFor();
  await tv.waitForTimeout(800);
  await shot(tv, 'tv-empty');
  await keyboard.type('lamp');
  await tv.getByRole('heading', { name: 'Results for "lamp"' }).waitFor();
  await tv.waitForTimeout(800);
  await shot(tv, 'tv-results');
  await press('ArrowRight', 'ArrowRight', 'ArrowRight', 'ArrowRight', 'ArrowRight', 'ArrowRight');
  await shot(tv, 'tv-card');
  const card = await tv.evaluate(() => document.activeElement?.getAttribute('data-focus-id'));
  expect(card).toMatch(/^search:/);
  await press('Enter');
  await tv.waitForTimeout(1500);
  await shot(tv, 'tv-details');
  await press('Escape');
  await focusIsOn(card ?? '');
});

test.each(['mobile', 'desktop'] as const)('on a %s', async (surface) => {
  const page = await start(surface, 'fr-FR');
  await page.getByRole('main').first().waitFor();
  await page.waitForTimeout(2500);
  const field = page.getByRole('combobox');
  await field.fill('lamp');
  await page.waitForTimeout(1500);
  await shot(page, `${surface}-suggestions`);
  await field.press('Enter');
  await page.getByRole('heading', { name: 'Résultats pour "lamp"' }).waitFor();
  await page.waitForTimeout(1000);
  await shot(page, `${surface}-results`);
  await field.fill('');
  await field.press('Enter');
  await page.waitForTimeout(800);
  await shot(page, `${surface}-empty`);
});
