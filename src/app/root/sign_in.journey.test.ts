/*
 * Walks through signing in as people do it: on a TV with a remote and a phone, and on a desktop
 * with a keyboard. Each test gets a fresh backend and data folder, and start opens the app on
 * them. A second start in the same test closes the app before and uses the same folder, so it
 * stands for a restart of the device. What the backend's account holds is checked beside what the
 * screen shows.
 */
import type { Page } from 'playwright-core';
import { decodeQR } from 'qr/decode.js';
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { temporaryFolder } from '../../../test/temporary_folder.ts';
import { type BackendPartner, startBackend } from '../../../test/world/backend/backend.ts';
import { StandInServer } from '../../../test/world/stand_in_server.ts';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import { sourceOf } from '../../sources/testing/source_of.ts';
import { fillDataFolder } from './testing/fill_data_folder.ts';
import { openApp } from './testing/open_app.ts';
import type { RunningApp } from './testing/running_app.ts';

let backend: BackendPartner;
let dataFolder: string;
/**
 * The app of the current test, kept so that the next start can close it.
 */
let app: RunningApp | undefined;

beforeEach(async () => {
  const server = await StandInServer.start();
  onTestFinished(() => server.close());
  backend = startBackend(server);
  dataFolder = await temporaryFolder();
  // An app of the test before must not be closed again by the first start of this one.
  app = undefined;
});

async function start(surface: AppSurface): Promise<RunningApp> {
  // The old app has to be gone before another one opens the same data folder.
  await app?.close();
  app = await openApp({ dataFolder, surface, backend: backend.url });
  return app;
}

/** The keys with digits, as remotes have them. */
async function typePin({ page, remote }: RunningApp, pin: string): Promise<void> {
  // The focus on the key 5 shows that the PIN pad is open and takes digits.
  await remote.isOn('pin:5');
  await page.keyboard.type(pin);
}

/** What a phone's camera reads on the screen. */
async function readQrCode(page: Page): Promise<string> {
  const code = page.getByRole('img', { name: 'QR code' });
  const picture = (await code.screenshot()).toString('base64');
  // The picture is decoded in a page of its own, so the page of the app is left as it is.
  const reader = await page.context().newPage();
  const { width, height, bytes } = await reader.evaluate(async (png) => {
    const image = new Image();
    image.src = `data:image/png;base64,${png}`;
    await image.decode();
    const canvas = new OffscreenCanvas(image.width, image.height);
    const context = canvas.getContext('2d')!;
    context.drawImage(image, 0, 0);
    const { data } = context.getImageData(0, 0, image.width, image.height);
    // The pixels come as four bytes each, red, green, blue and alpha. They leave the page as a
    // plain array and become bytes again for the decoder.
    return { width: image.width, height: image.height, bytes: Array.from(data) };
  }, picture);
  await reader.close();
  return decodeQR({ width, height, data: Uint8Array.from(bytes) });
}

test('a TV is let in by phone, asks again after a wrong PIN, and for the same PIN at its next start', async () => {
  const salon = { name: 'Salon', source_type: 'm3u', config_values: {} };
  backend.account.records.put('', { kind: 'source', identity: { source_id: 's1' }, data: salon });
  const tv = await start('tv');
  const { page, remote } = tv;
  await remote.isOn('legal:accept');
  await remote.press('Enter', 'welcome:register');
  await remote.press('ArrowDown', 'welcome:login');
  await page.keyboard.press('Enter');
  // The page is still fading in.
  await expect.poll(() => readQrCode(page)).toContain(backend.url);
  // The code holds the address a phone would open. Fetching it with the answer "approve" does what
  // the person with the phone would do, and the TV goes on to the profiles.
  const address = new URL(await readQrCode(page));
  address.searchParams.set('answer', 'approve');
  await fetch(address);

  await remote.isOn('profiles:anna');
  await remote.press('ArrowRight', 'profiles:ben');
  await remote.press('ArrowRight', 'profiles:paula');
  // Paula's profile has a PIN, so choosing it opens the pad with the focus on 5 and not the app.
  await remote.press('Enter', 'pin:5');
  // The pad stays open after the wrong PIN, and the right one can be typed into it at once.
  await typePin(tv, '9999');
  await page.getByText('Invalid credentials.').waitFor();
  await typePin(tv, '1234');
  // The one before may still be leaving beside it.
  await expect.poll(() => page.getByRole('alertdialog').count()).toBe(0);
  await page.locator('[data-focus-id="rail:profile"]').waitFor();

  // The same data folder remembers Paula, so the PIN is asked for without a new sign-in or choice
  // of profile.
  const next = await start('tv');
  await next.page.getByRole('alertdialog', { name: "Paula's PIN" }).waitFor();
});

test('sources of a guest come to the account, leave with it, and come back', async () => {
  backend.server.serve('/list.m3u', { body: '#EXTM3U\n#EXTINF:-1,News 24\nhttp://h.test/1.ts\n' });
  const configValues = { m3uUrl: `${backend.url}/list.m3u` };
  // Both sources point to the same playlist and differ in their ids, so they count as two.
  const sources = ['s1', 's2'].map((id) => sourceOf(id, { type: 'm3u', configValues }));
  await fillDataFolder(dataFolder, sources);
  const { page } = await start('desktop');
  const signIn = async () => {
    await page.getByRole('textbox', { name: 'Email' }).fill('anna@mail.example');
    await page.keyboard.press('Enter');
    // Enter in the email field has moved on to the password, so this is typed without looking for
    // a field.
    await page.keyboard.type(backend.account.password);
    await page.keyboard.press('Enter');
    await page.getByRole('button', { name: 'Ben' }).click();
  };
  const openSettings = () => page.getByRole('button', { name: 'Settings', exact: true }).click();
  await openSettings();
  await signIn();
  const sent = () => backend.account.records.existing('', 'source').length;
  // Both sources must have reached the account before the sign-out, or there would be nothing to
  // come back.
  await expect.poll(sent).toBe(2);

  await openSettings();
  await page.getByRole('button', { name: /^Sources 2 sources/ }).waitFor();
  await page.getByRole('button', { name: 'Log out' }).click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Log out' }).click();
  await page.getByRole('button', { name: 'Continue as a guest' }).click();
  // The guest is offered to add a source, which shows that the two went away with the account.
  await page.getByRole('button', { name: 'Add a source' }).waitFor();
  await page.getByRole('button', { name: 'Log in or create an account' }).click();
  await page.getByRole('button', { name: /^Log in You/ }).click();
  await signIn();
  await openSettings();
  // This device dropped the sources at the sign-out, so the two counted here come from the
  // account.
  await page.getByRole('button', { name: /^Sources 2 sources/ }).waitFor();
});
