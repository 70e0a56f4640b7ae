/*
 * Runs the search in the whole app against a local world with a panel and two playlists. Each test
 * starts from a fresh data folder, changes how the server answers for TMDB, and opens the app on
 * one surface once its sources are read. One checks how suggestions are limited and lead to the
 * full results, the other how films of several sources are merged and played.
 */
import type { Page } from 'playwright-core';
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { temporaryFolder } from '../../../test/temporary_folder.ts';
import { jsonAnswer } from '../../../test/world/backend/answers.ts';
import { startWorld, type World } from '../../../test/world/world.ts';
import { fillDataFolder } from '../../app/root/testing/fill_data_folder.ts';
import { openApp } from '../../app/root/testing/open_app.ts';
import { wakeControl } from '../../app/root/testing/wake_control.ts';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import { sourceOf } from '../../sources/testing/source_of.ts';

/**
 * Must stay above the number of suggestions, or the first test could not tell a limited list from
 * a full one. It also has to reach 9, the channel looked for at the end.
 */
const COUNT = 10;

let world: World;
let dataFolder: string;

beforeEach(async () => {
  world = await startWorld();
  // Registered right after the start, so the world is closed even if a later step of the setup
  // fails.
  onTestFinished(() => world.close());
  const { files } = world.playlists;
  files.quiet = quietPlaylist(world.media.server.origin);
  files.french = listOf([['FR | Films', 'The Lamp at Grey Point (2021)', world.media.filmUrl]]);
  const panel = sourceOf('panel', { type: 'xtream', configValues: world.xtream.config });
  const [quiet, french] = ['quiet', 'french'].map((name) =>
    sourceOf(name, { type: 'm3u', configValues: { m3uUrl: world.playlists.urlOf(name) } }),
  );
  dataFolder = await temporaryFolder();
  await fillDataFolder(dataFolder, [panel, quiet!, french!]);
});

/**
 * Gives ten channels and ten films that share the word Quiet, so one query meets both kinds. The
 * number after `q` gives each entry an address of its own, though they share two media files.
 */
function quietPlaylist(media: string): string {
  const numbers = Array.from({ length: COUNT }, (_, index) => index + 1);
  return listOf([
    ...numbers.map((n) => ['Quiet', `Quiet Water ${n}`, `${media}/live/harbour.ts?q=${n}`]),
    ...numbers.map((n) => ['Films', `Quiet River ${n} (2020)`, `${media}/movie/film.mkv?q=${n}`]),
  ]);
}

/**
 * Each entry becomes two lines, the group and name above and the address below, after a single
 * header for the whole list.
 */
function listOf(lines: readonly (readonly string[])[]): string {
  const texts = lines.map(
    ([group, name, url]) => `#EXTINF:-1 group-title="${group}",${name}\n${url}\n`,
  );
  return `#EXTM3U\n${texts.join('')}`;
}

/** The app once it knows all that its sources have. */
async function start(surface: AppSurface): Promise<Page> {
  const app = await openApp({ dataFolder, surface, backend: world.backend.url });
  // A search before this could miss titles that are still being read.
  await app.sourcesAreRead();
  return app.page;
}

test('a phone suggests titles and channels, and leads to all of them', async () => {
  // The same ten names as the films of the playlist, without their year.
  const results = Array.from({ length: COUNT }, (_, index) => ({
    id: index + 1,
    media_type: 'movie',
    title: `Quiet River ${index + 1}`,
  }));
  world.backend.server.disturb('/tmdb/search/multi', { answer: jsonAnswer({ results }) });
  const phone = await start('mobile');
  const field = phone.getByRole('combobox');
  const suggestions = phone.getByRole('option');
  await field.fill('quiet');
  await expect.poll(() => suggestions.count()).toBe(6);
  const names = await suggestions.allInnerTexts();
  // Four of the six suggestions are films, so the many films do not crowd out the channels.
  expect(names.filter((name) => name.includes('River'))).toHaveLength(4);
  await field.press('Enter');
  await phone.getByRole('heading', { name: 'Results for "quiet"' }).waitFor();
  await phone.getByRole('button', { name: 'Show all' }).click();
  await phone.getByText('Quiet Water 9').waitFor();
});

test('a film of two sources is one card with both languages; one of a playlist plays at once', async () => {
  // With TMDB failing, the results have to come from the user's own sources.
  world.backend.server.disturb(/^\/tmdb\//, { answer: { status: 500 } });
  const desktop = await start('desktop');
  const field = desktop.getByRole('combobox');
  await field.fill('lamp');
  await field.press('Enter');
  await desktop.getByRole('heading', { name: 'Results for "lamp"' }).waitFor();
  // Both codes in one text show that the two sources ended up on one card.
  await desktop.getByText('EN · FR').waitFor();
  await field.fill('quiet river 3');
  await field.press('Enter');
  await desktop.getByRole('heading', { name: 'Results for "quiet river 3"' }).waitFor();
  await desktop
    .getByRole('main', { name: 'Search' })
    .getByText('Quiet River 3', { exact: true })
    .click();
  // The control to pause appearing is the sign that the click led straight to the player.
  await wakeControl(desktop, 'Pause');
});
