import type { Page } from 'playwright-core';
import { decodeQR } from 'qr/decode.js';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { temporaryFolder } from '../../../test/temporary_folder.ts';
import { type BackendPartner, startBackend } from '../../../test/world/backend/backend.ts';
import { StandInServer } from '../../../test/world/stand_in_server.ts';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import { sourceOf } from '../../sources/testing/source_of.ts';
import { fillDataFolder } from './testing/fill_data_folder.ts';
import { RunningApp } from './testing/running_app.ts';

let backend: BackendPartner;
let dataFolder: string;
let app: RunningApp | undefined;

beforeEach(async () => {
  backend = startBackend(await StandInServer.start());
  dataFolder = await temporaryFolder();
});

afterEach(async () => {
  await app?.close();
  app = undefined;
  await backend.server.close();
});

async function start(surface: AppSurface): Promise<Page> {
  await app?.close();
  app = await RunningApp.start({ dataFolder, surface, backend: backend.url });
  return app.page;
}

const press = async (page: Page, ...keys: string[]) => {
  for (const key of keys) await page.keyboard.press(key);
};
const focusIsOn = (page: Page, id: string) =>
  page.locator(`[data-focus-id="${id}"]`).and(page.locator(':focus, :focus-within')).waitFor();
const pinIsAsked = (page: Page) =>
  page.getByRole('alertdialog', { name: 'PIN of Paula' }).waitFor();

/** What a phone's camera reads on the screen. */
async function readQrCode(page: Page): Promise<string> {
  const code = page.getByRole('img', { name: 'QR code' });
  const picture = (await code.screenshot()).toString('base64');
  const reader = await page.context().newPage();
  const { width, height, bytes } = await reader.evaluate(async (png) => {
    const image = new Image();
    image.src = `data:image/png;base64,${png}`;
    await image.decode();
    const canvas = new OffscreenCanvas(image.width, image.height);
    const context = canvas.getContext('2d')!;
    context.drawImage(image, 0, 0);
    const { data } = context.getImageData(0, 0, image.width, image.height);
    return { width: image.width, height: image.height, bytes: Array.from(data) };
  }, picture);
  await reader.close();
  return decodeQR({ width, height, data: Uint8Array.from(bytes) });
}

test('a TV is let in by phone, asks again after a wrong PIN, and for the same PIN at its next start', async () => {
  const salon = { name: 'Salon', source_type: 'm3u', config_values: {} };
  backend.account.records.put('', { kind: 'source', identity: { source_id: 's1' }, data: salon });
  const page = await start('tv');
  await focusIsOn(page, 'legal:accept');
  await press(page, 'Enter');
  await focusIsOn(page, 'welcome:register');
  await press(page, 'ArrowDown', 'Enter');
  // The page is still fading in.
  await vi.waitFor(async () => expect(await readQrCode(page)).toContain(backend.url), 20_000);
  const address = new URL(await readQrCode(page));
  address.searchParams.set('answer', 'approve');
  await fetch(address);

  await focusIsOn(page, 'profiles:anna');
  await press(page, 'ArrowRight', 'ArrowRight', 'Enter');
  await pinIsAsked(page);
  await press(page, '9', '9', '9', '9');
  await page.getByText('Invalid credentials.').waitFor();
  await press(page, '1', '2', '3', '4');
  // The one before may still be leaving beside it.
  await vi.waitFor(async () => expect(await page.getByRole('alertdialog').count()).toBe(0), 20_000);
  await page.locator('[data-focus-id="rail:profile"]').waitFor();

  await pinIsAsked(await start('tv'));
});

test('sources of a guest come to the account, leave with it, and come back', async () => {
  backend.server.serve('/list.m3u', { body: '#EXTM3U\n#EXTINF:-1,News 24\nhttp://h.test/1.ts\n' });
  const configValues = { m3uUrl: `${backend.url}/list.m3u` };
  const sources = ['s1', 's2'].map((id) => sourceOf(id, { type: 'm3u', configValues }));
  await fillDataFolder(dataFolder, sources);
  const page = await start('desktop');
  const signIn = async () => {
    await page.getByRole('textbox', { name: 'Email' }).fill('anna@mail.example');
    await press(page, 'Enter');
    await page.keyboard.type(backend.account.password);
    await press(page, 'Enter');
    await page.getByRole('button', { name: 'Ben' }).click();
  };
  const openSettings = () => page.getByRole('button', { name: 'Settings', exact: true }).click();
  await openSettings();
  await signIn();
  const sent = () => backend.account.records.existing('', 'source').length;
  await vi.waitFor(() => expect(sent()).toBe(2), 20_000);

  await openSettings();
  await page.getByRole('button', { name: /^Sources 2 sources/ }).waitFor();
  await page.getByRole('button', { name: 'Log out' }).click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Log out' }).click();
  await page.getByRole('button', { name: 'Continue as a guest' }).click();
  await page.getByRole('button', { name: 'Add a source' }).waitFor();
  await page.getByRole('button', { name: 'Log in or create an account' }).click();
  await page.getByRole('button', { name: /^Log in You/ }).click();
  await signIn();
  await openSettings();
  await page.getByRole('button', { name: /^Sources 2 sources/ }).waitFor();
});
