/*
 * Plays through the search in a running app, once with the keys of a remote and once by typing
 * into the search field of a phone and of a desktop. Both tests share one world, which is started
 * before them and closed after them. The start helper gives each run its own temporary data folder
 * holding a single source, so what one run stores is not there for the next.
 */
import { afterAll, beforeAll, test } from 'vitest';
import { temporaryFolder } from '../../../test/temporary_folder.ts';
import { startWorld, type World } from '../../../test/world/world.ts';
import { fillDataFolder } from '../../app/root/testing/fill_data_folder.ts';
import { openApp } from '../../app/root/testing/open_app.ts';
import type { RunningApp } from '../../app/root/testing/running_app.ts';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import { sourceOf } from '../../sources/testing/source_of.ts';

let world: World;

beforeAll(async () => {
  world = await startWorld();
});
afterAll(() => world.close());

async function start(surface: AppSurface, locale?: string): Promise<RunningApp> {
  const dataFolder = await temporaryFolder();
  // The panel's settings come from the shared world, so the app finds its titles in the source
  // that this world serves.
  const panel = sourceOf('panel', { type: 'xtream', configValues: world.xtream.config });
  await fillDataFolder(dataFolder, [panel]);
  return openApp({ dataFolder, surface, locale, backend: world.backend.url });
}

test('with a remote alone a film is found, opened, and found again on the way back', async () => {
  const app = await start('tv');
  const { page: tv, remote } = app;
  await app.sourcesAreRead();
  await remote.goToRail('Search');
  await remote.press('Enter', 'kb:A');
  await tv.getByRole('heading', { name: 'Trending' }).waitFor();
  await tv.keyboard.type('lamp');
  await tv.getByRole('heading', { name: 'Results for "lamp"' }).waitFor();
  // Reading an attribute demands exactly one match, so this fails when the search shows no card or
  // several. The id is kept for the way there and for the way back.
  const card = await tv.locator('[data-focus-id^="search:"]').getAttribute('data-focus-id');
  // Six presses to the right: five from kb:A along the keys to kb:F, and a sixth that leaves the
  // keyboard for the card.
  for (const next of ['kb:B', 'kb:C', 'kb:D', 'kb:E', 'kb:F', card]) {
    await remote.press('ArrowRight', next ?? '');
  }
  await remote.press('Enter', 'detail:play');
  // Going back must land on the card that was opened, not on the keyboard.
  await remote.press('Escape', card ?? '');
});

test.each(['mobile', 'desktop'] as const)(
  'the search field of a %s suggests titles and leads to all results',
  async (surface) => {
    const { page } = await start(surface, 'fr-FR');
    const field = page.getByRole('combobox');
    await field.fill('lamp');
    await page.getByRole('option', { name: 'La lampe de la pointe grise' }).waitFor();
    // Enter without choosing an option searches for the typed text instead of opening the
    // suggested title.
    await field.press('Enter');
    await page.getByRole('heading', { name: 'Résultats pour "lamp"' }).waitFor();
    // The home is still leaving.
    const results = page.getByRole('main', { name: 'Recherche' });
    await results.getByRole('heading', { name: 'Films' }).waitFor();
    // An emptied field leads to the page without results. Its heading needs the exact match, as
    // names otherwise match by substring.
    await field.fill('');
    await field.press('Enter');
    await page.getByRole('heading', { name: 'Recherche', exact: true }).waitFor();
  },
);
