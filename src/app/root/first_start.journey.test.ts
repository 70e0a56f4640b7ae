import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { temporaryFolder } from '../../../test/temporary_folder.ts';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import { RunningApp } from './testing/running_app.ts';

let folder: string;
let app: RunningApp | undefined;

beforeEach(async () => {
  folder = await temporaryFolder();
});

afterEach(async () => {
  await app?.close();
  app = undefined;
});

async function start(surface: AppSurface, locale?: string): Promise<Page> {
  await app?.close();
  app = await RunningApp.start({ dataFolder: folder, surface, locale });
  return app.page;
}

async function see(page: Page, heading: string): Promise<void> {
  await page.getByRole('heading', { name: heading, exact: true }).waitFor();
}

test('a guest gets home past the terms, and straight home the next time', async () => {
  const page = await start('desktop');
  await see(page, 'Before you start');
  await page.getByRole('button', { name: 'Accept' }).click();
  await see(page, 'All your television, in one place');
  await page.getByRole('button', { name: 'guest' }).click();
  await page.getByRole('button', { name: 'Later' }).click();
  await see(page, 'Home');

  const next = await start('desktop');
  await next.getByRole('heading').waitFor();
  expect(await next.getByRole('heading').textContent()).toBe('Home');
});

test('a remote alone leads through the start and the pages, in the language of the device', async () => {
  const page = await start('tv', 'fr-FR');
  const focusIsOn = (id: string) => page.locator(`[data-focus-id="${id}"]:focus`).waitFor();
  const press = async (...keys: string[]) => {
    for (const key of keys) await page.keyboard.press(key);
  };
  await see(page, 'Avant de commencer');
  await focusIsOn('legal:accept');
  await press('ArrowDown', 'ArrowLeft', 'Enter');
  await see(page, 'Conditions d’utilisation');
  await focusIsOn('legal:back');
  await press('Escape');
  await focusIsOn('legal:terms');
  await press('ArrowUp', 'Enter');
  await focusIsOn('welcome:register');
  await press('Enter');
  await see(page, 'Créer un compte');
  await page.locator('[data-focus-id="account:email"] input:focus').waitFor();
  await press('Escape');
  await focusIsOn('welcome:register');
  await press('ArrowDown', 'ArrowDown');
  await focusIsOn('welcome:guest');
  await press('Enter');
  await focusIsOn('sources:add');
  await press('ArrowDown', 'Enter');
  await see(page, 'Accueil');
  await focusIsOn('placeholder:Accueil');

  await press('ArrowLeft');
  await focusIsOn('rail:Accueil');
  await press('ArrowDown', 'ArrowDown', 'ArrowDown', 'Enter');
  await see(page, 'Réglages');
  await focusIsOn('settings:account');
  await press('Escape');
  await see(page, 'Accueil');
  await press('Escape');
  await focusIsOn('exit:cancel');
  await press('Enter');
  await focusIsOn('placeholder:Accueil');
});

test('by touch, a page keeps what was typed while another lies over it', async () => {
  const page = await start('mobile');
  await page.getByRole('button', { name: 'Accept' }).tap();
  await page.getByRole('button', { name: 'Create an account' }).tap();
  const address = page.getByRole('textbox', { name: 'Email' });
  await address.fill('anna@mail.example');
  await page.getByRole('button', { name: 'terms of use' }).tap();
  await see(page, 'Terms of use');
  await page.getByRole('button', { name: 'Back', exact: true }).last().tap();
  await see(page, 'Create account');
  expect(await address.inputValue()).toBe('anna@mail.example');
});
