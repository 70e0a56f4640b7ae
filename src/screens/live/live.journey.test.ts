/*
 * Plays through live television in the real app against a simulated panel, first on a desktop and
 * then on a TV. Both tests open the app on one data folder, filled once with a single source.
 * Playback is judged by the stream requests that reach the panel rather than by what the page
 * claims. The order matters: the TV test expects the channel with which the desktop test ended.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startWorld, type World } from '../../../test/world/world.ts';
import { fillDataFolder } from '../../app/root/testing/fill_data_folder.ts';
import { openApp } from '../../app/root/testing/open_app.ts';
import { wakeControl } from '../../app/root/testing/wake_control.ts';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import { sourceOf } from '../../sources/testing/source_of.ts';

/**
 * Stream ids as they appear in the request paths; plays looks for them there.
 */
const STREAMS = { harbour: '101', quay: '102', rivage: '103', meadow: '104', foret: '105' };

let world: World;
/** Of one viewer, from the first visit on. */
let dataFolder: string;

beforeAll(async () => {
  // The world has to be up first, since the stored source takes its config from it.
  world = await startWorld();
  world.xtream.line.lingerMs = 3000;
  dataFolder = await mkdtemp(join(tmpdir(), 'orvy-'));
  const panel = sourceOf('panel', { type: 'xtream', configValues: world.xtream.config });
  await fillDataFolder(dataFolder, [panel]);
});
afterAll(async () => {
  await world.close();
  // maxRetries has the removal tried again while files in the folder are still busy.
  await rm(dataFolder, { recursive: true, force: true, maxRetries: 5 });
});

const start = (surface: AppSurface) => openApp({ dataFolder, surface, backend: world.backend.url });

/** Until the panel has sent this channel, and it is the newest that anybody asked for. */
async function plays(channel: keyof typeof STREAMS): Promise<void> {
  // Only the last request counts. An earlier one for the same channel would otherwise satisfy a
  // switch back to it.
  const newest = () => world.xtream.server.requestsTo(/^\/live\//).at(-1)?.path;
  // The slash and the dot bound the id: "/101." matches 101 but not 1101.
  await expect.poll(newest).toContain(`/${STREAMS[channel]}.`);
}

test('channels play one after the other on an account with one stream, and by themselves on the next visit', async () => {
  const app = await start('desktop');
  const { page } = app;
  await app.sourcesAreRead();
  const tab = (name: string) => page.getByText(name, { exact: true }).first();
  const list = page.getByRole('dialog', { name: 'Channels' });
  const pick = async (group: string, channel: RegExp) => {
    await list.getByRole('radio', { name: group }).click();
    await list.getByRole('button', { name: channel }).first().click();
  };
  await tab('Live').click();
  await page.getByText('Pick your first channel').waitFor();
  await pick('News', /^Harbour News/);
  await plays('harbour');

  // The group behaves like a ring: from Harbour, up leads to Quay, and so does down. Each step
  // waits for its request before the next key is pressed.
  for (const [key, channel] of [
    ['ArrowUp', 'quay'],
    ['ArrowDown', 'harbour'],
    ['ArrowDown', 'quay'],
  ] as const) {
    await page.keyboard.press(key);
    await plays(channel);
  }
  // In a tab of a browser the page fills the screen by itself.
  await (await wakeControl(page, 'Fullscreen')).click();
  await tab('Home').waitFor({ state: 'detached' });
  await (await wakeControl(page, 'Exit fullscreen')).click();
  await tab('Home').waitFor();

  await (await wakeControl(page, 'Channels')).click();
  await pick('Infos', /^Canal Rivage/);
  await plays('rivage');
  await pick('Nature', /^Meadow One/);
  await plays('meadow');
  // Searching takes the list away, so the result is looked for on the page instead of inside the
  // dialog.
  await page.getByRole('combobox').fill('bleue');
  await list.waitFor({ state: 'detached' });
  await page.getByRole('button', { name: /^Forêt Bleue/ }).click();
  await plays('foret');
  // The panel still counts the channel before, and refuses this one at first.
  await expect.poll(() => world.xtream.line.playing).toContain(STREAMS.foret);

  await tab('Home').click();
  await page.getByRole('main', { name: 'Home' }).waitFor();
  await tab('Live').click();
  // On the return the list shows at first and goes by itself once the channel plays, without a
  // pick.
  await list.waitFor();
  await plays('foret');
  await list.waitFor({ state: 'detached' });
  expect(world.xtream.line.refused).toEqual([]);
});

// Relies on the data folder as the test above left it, where Forêt Bleue was the last channel.
test('on a TV the last channel plays at once, and Back leads to where people came from', async () => {
  const { page: tv, remote } = await start('tv');
  await remote.isOn('hero:play');
  await remote.goToRail('Search');
  await remote.press('Enter', 'kb:A');
  await remote.goToRail('Live');
  await tv.keyboard.press('Enter');
  await tv.getByTestId('player:layer:video').waitFor();
  await plays('foret');
  await remote.leavePlayer();
  // Focus is back on the very key it had in the search before the player opened.
  await remote.isOn('kb:A');
});
