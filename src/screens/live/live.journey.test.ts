import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import { startWorld, type World } from '../../../test/world/world.ts';
import { fillDataFolder } from '../../app/root/testing/fill_data_folder.ts';
import { RunningApp } from '../../app/root/testing/running_app.ts';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import { sourceOf } from '../../sources/testing/source_of.ts';

/** Channels are watched for a while, and the list over the first one closes by itself. */
const JOURNEY_MS = 180_000;
const STREAMS = { harbour: '101', quay: '102', rivage: '103', meadow: '104', foret: '105' };

let world: World;
/** Of one viewer, from the first visit on. */
let dataFolder: string;
let app: RunningApp;

beforeAll(async () => {
  world = await startWorld();
  dataFolder = await mkdtemp(join(tmpdir(), 'orvy-'));
  const panel = sourceOf('panel', { type: 'xtream', configValues: world.xtream.config });
  await fillDataFolder(dataFolder, [panel]);
});
afterEach(() => app.close());
afterAll(async () => {
  await world.close();
  await rm(dataFolder, { recursive: true, force: true, maxRetries: 5 });
});

async function start(surface: AppSurface): Promise<Page> {
  app = await RunningApp.start({ dataFolder, surface, backend: world.backend.url });
  return app.page;
}

/** Until the panel has sent this channel, and it is the newest that anybody asked for. */
async function plays(channel: keyof typeof STREAMS): Promise<void> {
  const newest = () => world.xtream.server.requestsTo(/^\/live\//).at(-1)?.path;
  await expect.poll(newest, { timeout: 20_000 }).toContain(`/${STREAMS[channel]}.`);
}

test(
  'channels play one after the other on an account with one stream, and by themselves on the next visit',
  { timeout: JOURNEY_MS },
  async () => {
    const page = await start('desktop');
    const tab = (name: string) => page.getByText(name, { exact: true }).first();
    const list = page.getByRole('dialog', { name: 'Channels' });
    const pick = async (group: string, channel: RegExp) => {
      await list.getByRole('radio', { name: group }).click();
      await list.getByRole('button', { name: channel }).first().click();
    };
    await tab('Live').click();
    await page.getByText('Pick your first channel').waitFor({ timeout: 40_000 });
    await pick('News', /^Harbour News/);
    await plays('harbour');

    for (const [key, channel] of [
      ['ArrowUp', 'quay'],
      ['ArrowDown', 'harbour'],
      ['ArrowDown', 'quay'],
    ] as const) {
      await page.keyboard.press(key);
      await plays(channel);
    }
    await page.mouse.move(300, 300);
    await page.getByRole('button', { name: 'Channels' }).click();
    await pick('Infos', /^Canal Rivage/);
    await plays('rivage');
    await pick('Nature', /^Meadow One/);
    await plays('meadow');
    await list.getByRole('button', { name: 'Close' }).click();
    await page.getByRole('combobox').fill('bleue');
    await page.getByRole('button', { name: /^Forêt Bleue/ }).click();
    await plays('foret');

    await tab('Home').click();
    await page.getByRole('main', { name: 'Home' }).waitFor();
    await tab('Live').click();
    await plays('foret');
    await list.waitFor();
    await list.waitFor({ state: 'detached', timeout: 15_000 });
    expect(world.xtream.line.refused).toEqual([]);
  },
);

test('on a TV the last channel plays at once, and Back leads to where people came from', async () => {
  const tv = await start('tv');
  const focusIsOn = (id: string) => tv.locator(`[data-focus-id="${id}"]:focus`).waitFor();
  const press = (key: string) => tv.keyboard.press(key);
  const goToTab = async (from: string, to: string) => {
    // A page that still loads may take the focus back.
    const goLeft = async () => {
      await press('ArrowLeft');
      return tv.locator(`[data-focus-id="rail:${from}"]:focus`).count();
    };
    await expect.poll(goLeft, { timeout: 20_000, interval: 300 }).toBe(1);
    await press('ArrowDown');
    await focusIsOn(`rail:${to}`);
    await press('Enter');
  };
  await tv.getByRole('main', { name: 'Home' }).locator('[data-focus-id]:focus').waitFor();
  await goToTab('Home', 'Search');
  await focusIsOn('kb:A');
  await goToTab('Search', 'Live');
  await tv.getByTestId('player:layer:video').waitFor();
  await plays('foret');
  await press('Escape');
  await tv.getByText('Press Back again to exit').waitFor();
  await press('Escape');
  await focusIsOn('kb:A');
});
