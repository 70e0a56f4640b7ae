/*
 * Leads a new user through the whole start in a running app: terms, account or guest, first source
 * and home, by mouse, keyboard, remote and touch. Each test gets an empty data folder, and start
 * opens the app on it; a second start in the same test is therefore a restart that finds what the
 * first one stored. Servers that a test starts are closed when it finishes, whatever its outcome.
 */
import type { Page } from 'playwright-core';
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { temporaryFolder } from '../../../test/temporary_folder.ts';
import { startBackend } from '../../../test/world/backend/backend.ts';
import { serveFilmDatabase } from '../../../test/world/film_database/film_database.ts';
import { StandInServer } from '../../../test/world/stand_in_server.ts';
import { startXtream } from '../../../test/world/xtream/xtream.ts';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import { openApp } from './testing/open_app.ts';
import type { RunningApp } from './testing/running_app.ts';

let dataFolder: string;
let app: RunningApp | undefined;

beforeEach(async () => {
  dataFolder = await temporaryFolder();
  app = undefined;
});

/**
 * Closes the app of an earlier call first, so that two never use the data folder at once. Without
 * a backend there are no accounts to offer, and the welcome choices are left out.
 */
async function start(surface: AppSurface, locale?: string, backend?: string): Promise<RunningApp> {
  await app?.close();
  app = await openApp({ dataFolder, surface, locale, backend });
  return app;
}

async function see(page: Page, heading: string): Promise<void> {
  await page.getByRole('heading', { name: heading, exact: true }).waitFor();
}

test('a guest gets home past the terms, and straight home the next time', async () => {
  const { page } = await start('desktop');
  await see(page, 'Before you start');
  await page.getByRole('button', { name: 'Accept' }).click();
  // Without a server for accounts there is nothing else to choose.
  await page.getByRole('button', { name: 'Later' }).click();
  await page.getByRole('main', { name: 'Home' }).waitFor();

  // The first main area to appear must already be the home. Waiting for the home by name would
  // also pass if the terms had been shown before it.
  const { page: next } = await start('desktop');
  const first = next.getByRole('main').first();
  await first.waitFor();
  expect(await first.getAttribute('aria-label')).toBe('Home');
});

test('whoever quits in the first steps hears that the page can be closed', async () => {
  const { page, remote } = await start('tv');
  await remote.isOn('legal:accept');
  await remote.press('Enter', 'sources:add');
  // This is the first step after the terms, so going back asks whether to quit, with the focus on
  // the harmless answer.
  await remote.press('Escape', 'exit:cancel');
  await remote.press('ArrowRight', 'exit:confirm');
  // Confirming ends on a farewell, and the focus must then be back on the button from which the
  // user tried to leave.
  await page.keyboard.press('Enter');
  await page.getByText('You can close this page now.').waitFor();
  await remote.isOn('sources:add');
});

/** Leads a newcomer to the page that tells of a source with a mistyped password. */
async function mistypePassword() {
  const { config, server } = startXtream(await StandInServer.start());
  onTestFinished(() => server.close());
  const { page } = await start('desktop');
  // Waits until the named field has the focus before typing, so it also proves that Enter in one
  // field leads on to the next without a click.
  const type = async (field: string, text: string) => {
    await page.getByRole('textbox', { name: field }).and(page.locator(':focus')).waitFor();
    await page.keyboard.type(text);
    await page.keyboard.press('Enter');
  };
  await page.getByRole('button', { name: 'Accept' }).click();
  await page.getByRole('button', { name: 'Add a source' }).click();
  await page.getByRole('button', { name: 'Xtream' }).click();
  // The address is typed without its scheme, as people do; the later corrections succeed without
  // touching it.
  await type('Server', config.baseUrl.replace('http://', ''));
  await type('Username', config.username);
  // One character too many: the panel's "lamp" becomes "lamp!", which it refuses.
  await type('Password', `${config.password}!`);
  await see(page, 'Your source can’t be used yet');
  // Replaces the password and waits until the field is gone. That says only that the form has
  // closed, not that the password was right, so callers check the outcome themselves.
  const correct = async (password = config.password) => {
    const field = page.getByLabel('Password', { exact: true });
    await field.fill(password);
    await page.keyboard.press('Enter');
    await field.waitFor({ state: 'detached' });
  };
  return { page, correct };
}

test('a mistyped password costs a newcomer one correction, wherever they make it', async () => {
  const { page, correct } = await mistypePassword();
  await page.getByRole('button', { name: 'Edit' }).click();
  // The first correction is wrong as well, one letter short, so the same page must come back. The
  // second is made from the page of the source itself, and leaving that page must show the source
  // as ready.
  await correct('lam');
  await see(page, 'Your source can’t be used yet');
  await page.getByRole('button', { name: 'Open the source' }).click();
  await page.locator('[data-focus-id="source:edit"]').click();
  await correct();
  await page.getByText('· Ready').waitFor();
  await page.keyboard.press('Escape');
  await see(page, 'Your source is ready');
  await page.getByRole('button', { name: 'Continue' }).click();
  await page.getByRole('main', { name: 'Home' }).waitFor();
});

test('whoever goes back from a source that failed can still mend it', async () => {
  const { page, correct } = await mistypePassword();
  // Leaving the page of the failure keeps the source: it stands in the list under its default
  // name, and pressing it there opens the password field again.
  await page.keyboard.press('Escape');
  await page.getByRole('button', { name: 'My Xtream source' }).click();
  await correct();
  await page.getByRole('listitem').filter({ hasText: 'My Xtream source' }).waitFor();
  await page.getByRole('button', { name: 'Continue' }).click();
  await page.getByRole('main', { name: 'Home' }).waitFor();
});

test('a remote alone leads through the start and the pages, in the language of the device', async () => {
  const backend = startBackend(await StandInServer.start());
  onTestFinished(() => backend.server.close());
  // Registered before the app starts, since the home takes its films from here, among them the two
  // cards that are checked by number below.
  serveFilmDatabase(backend.server);
  const { page, remote } = await start('tv', 'fr-FR', backend.url);
  await see(page, 'Avant de commencer');
  await remote.isOn('legal:accept');
  await remote.press('ArrowDown', 'legal:privacy');
  await remote.press('ArrowLeft', 'legal:terms');
  // Opening the terms moves the focus to their back button. Escape must return it to the link that
  // opened them, not to the first button of the page.
  await remote.press('Enter', 'legal:back');
  await see(page, 'Conditions d’utilisation');
  await remote.press('Escape', 'legal:terms');
  await remote.press('ArrowUp', 'legal:accept');
  await remote.press('Enter', 'welcome:register');
  await remote.press('Enter', 'account:email');
  await see(page, 'Créer un compte');
  // Going back from the form lands on the choice that led there, from where the other two ways in
  // are one step down each.
  await remote.press('Escape', 'welcome:register');
  await remote.press('ArrowDown', 'welcome:login');
  await remote.press('ArrowDown', 'welcome:guest');
  await remote.press('Enter', 'sources:add');
  await remote.press('ArrowDown', 'sources:later');
  await remote.press('Enter', 'hero:play');

  await remote.goToRail('Réglages');
  await remote.press('Enter', 'settings:account');
  await see(page, 'Réglages');
  // Leaving the settings leads to the top of the home, not back to the rail.
  await remote.press('Escape', 'hero:play');
  await remote.press('ArrowDown', 'top10-card:movie:410021');
  await remote.press('ArrowRight', 'top10-card:movie:410019');
  // From inside a row the first Escape only returns to the top of the home. The second, pressed
  // there, asks about quitting, and Enter on cancel stays.
  await remote.press('Escape', 'hero:play');
  await remote.press('Escape', 'exit:cancel');
  await remote.press('Enter', 'hero:play');
});

test('by touch, a page keeps what was typed while another lies over it', async () => {
  const backend = startBackend(await StandInServer.start());
  onTestFinished(() => backend.server.close());
  const { page } = await start('mobile', undefined, backend.url);
  await page.getByRole('button', { name: 'Accept' }).tap();
  await page.getByRole('button', { name: 'Create an account' }).tap();
  const address = page.getByRole('textbox', { name: 'Email' });
  await address.fill('anna@mail.example');
  await page.getByRole('button', { name: 'terms of use' }).tap();
  await see(page, 'Terms of use');
  // The form below may still have a back button of its own in the document, so the last one is
  // taken, which belongs to the page on top.
  await page.getByRole('button', { name: 'Back', exact: true }).last().tap();
  await see(page, 'Create account');
  expect(await address.inputValue()).toBe('anna@mail.example');
});
