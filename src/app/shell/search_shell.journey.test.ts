/*
 * Walks through the search of the phone and desktop shells in the running app, against one local
 * server that plays both the film database and the playlist host. Server and data folder are
 * prepared once and shared by both tests, while each test opens its own app on them. The first
 * covers touch and the hiding bar; the second covers keys, panel width and the ways back.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { serveFilmDatabase } from '../../../test/world/film_database/film_database.ts';
import { startPlaylists } from '../../../test/world/playlists/playlists.ts';
import { StandInServer } from '../../../test/world/stand_in_server.ts';
import { sourceOf } from '../../sources/testing/source_of.ts';
import { fillDataFolder } from '../root/testing/fill_data_folder.ts';
import { openApp } from '../root/testing/open_app.ts';

let server: StandInServer;
let dataFolder: string;

beforeAll(async () => {
  server = await StandInServer.start();
  serveFilmDatabase(server);
  const playlists = startPlaylists(server);
  // Three channels that all match "news". `newsEntry` reads the server's origin, so the server has
  // to be running by now.
  playlists.files['news'] = ['#EXTM3U', ...['A', 'B', 'C'].map(newsEntry)].join('\n');
  const configValues = { m3uUrl: playlists.urlOf('news') };
  dataFolder = await mkdtemp(join(tmpdir(), 'orvy-'));
  await fillDataFolder(dataFolder, [sourceOf('s1', { type: 'm3u', configValues })]);
});
afterAll(async () => {
  await server.close();
  // Removing is retried, since a file that is still held for a moment after closing would
  // otherwise fail the cleanup.
  await rm(dataFolder, { recursive: true, force: true, maxRetries: 5 });
});

/** The app of a guest whose playlist is read already. */
async function start(surface: 'mobile' | 'desktop'): Promise<Page> {
  const app = await openApp({ dataFolder, surface, backend: server.origin });
  // Without this wait a search could run before the channels are there and find nothing.
  await app.sourcesAreRead();
  return app.page;
}

function newsEntry(name: string): string {
  return `#EXTINF:-1 group-title="World",News ${name}\n${server.origin}/${name}.ts`;
}

const suggestions = (page: Page) => page.getByRole('option').count();

async function openTitle(page: Page): Promise<void> {
  await page.getByRole('combobox').fill('grey point');
  await page.getByRole('option', { name: 'The Lamp at Grey Point' }).click();
  // The exact name keeps other buttons whose label merely contains "Back" from matching.
  await page.getByRole('button', { name: 'Back', exact: true }).waitFor();
}

const seeHome = (page: Page) => page.getByRole('main', { name: 'Home' }).waitFor();

test('on a phone the header searches, and leaves with the bar where a title has the screen', async () => {
  const page = await start('mobile');
  const bar = page.getByTestId('mobile-nav-item-/live');
  await page.getByRole('combobox').fill('news');
  await page.getByRole('option').first().waitFor();
  // A tap low on the page, away from the field, must close the suggestions.
  await page.touchscreen.tap(200, 700);
  await expect.poll(() => suggestions(page)).toBe(0);

  await bar.tap();
  await page.getByTestId('mobile-nav-item-/home').tap();
  await openTitle(page);
  // The bar stays in the document and only moves out of sight: its top has to pass 844. A missing
  // box gives undefined, which fails the comparison and keeps the poll going.
  await expect.poll(async () => (await bar.boundingBox())?.y).toBeGreaterThan(844);
  await page.getByRole('button', { name: 'Back', exact: true }).tap();
  await bar.tap();
  await page.getByTestId('live:mobile-categories').waitFor();
});

test('on a desktop keys pick a suggestion, and Escape and the mouse lead back from a title', async () => {
  const page = await start('desktop');
  const field = page.getByRole('combobox');
  await field.fill('news');
  // The two widths lie on either side of the step at which the panel grows: 979 still gives 420,
  // 980 gives 480.
  for (const [width, expected] of [
    [979, 420],
    [980, 480],
  ] as const) {
    await page.setViewportSize({ width, height: 800 });
    const panel = page.getByRole('listbox').locator('..');
    await expect.poll(async () => (await panel.boundingBox())?.width).toBe(expected);
  }
  await page.keyboard.press('Escape');
  expect(await suggestions(page)).toBe(0);
  await field.click();
  await page.getByRole('option').first().waitFor();
  // Nothing is highlighted at first, so one step down picks the first suggestion and Enter plays
  // that channel.
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('Enter');
  await page.getByTestId('player:layer:video').waitFor();
  await page.getByText('Home', { exact: true }).first().click();
  await seeHome(page);

  // Both ways back have to undo the same two steps: from the results to the title, and from the
  // title to Home.
  for (const goBack of [() => page.keyboard.press('Escape'), () => pressBackButton(page)]) {
    await openTitle(page);
    await page.getByRole('button', { name: 'Search my sources' }).click();
    await page.getByRole('heading', { name: /^Results for/ }).waitFor();
    await goBack();
    await page.getByRole('button', { name: 'Search my sources' }).waitFor();
    await goBack();
    await seeHome(page);
  }
  // With nowhere to go back to, the browser must not leave the page.
  await pressBackButton(page);
  await seeHome(page);

  // At this width the field is reached through a button, and pressing it must also move the focus
  // into the field.
  await page.setViewportSize({ width: 560, height: 800 });
  await page.getByTestId('desktop-header:search-button').click();
  await expect.poll(() => field.evaluate((input) => input === document.activeElement)).toBe(true);
});

async function pressBackButton(page: Page): Promise<void> {
  // Playwright's mouse knows only the left, right and middle buttons, so the back button is sent
  // through the DevTools protocol.
  const devtools = await page.context().newCDPSession(page);
  for (const type of ['mousePressed', 'mouseReleased'] as const) {
    const place = { x: 300, y: 300, button: 'back', buttons: 8, clickCount: 1 } as const;
    await devtools.send('Input.dispatchMouseEvent', { type, ...place });
  }
  // The session belongs to this one press; each call opens its own.
  await devtools.detach();
}
