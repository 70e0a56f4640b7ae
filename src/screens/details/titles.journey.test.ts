/*
 * Walks through whole visits to a film's page in the running app: on a TV from the card to the
 * player and back, on a slowed TV, without the film database, and on a phone mostly by dispatched
 * clicks. The tests share one world, but each opens the app on a data folder of its own. Whatever
 * a test disturbs in the world it has to put right again, or the next ones meet it too.
 */
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest';
import { temporaryFolder } from '../../../test/temporary_folder.ts';
import { startWorld, type World } from '../../../test/world/world.ts';
import { accountBootstrapProvider } from '../../account/auth/account_bootstrap.ts';
import { profileSessionProvider } from '../../account/profiles/profile_session.ts';
import { rememberedProfileProvider } from '../../account/profiles/remembered_profile.ts';
import { AppCore } from '../../account/testing/app_core.ts';
import { fillDataFolder } from '../../app/root/testing/fill_data_folder.ts';
import { openApp } from '../../app/root/testing/open_app.ts';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { sourceOf } from '../../sources/testing/source_of.ts';

/** Ten seconds each, into a film of six minutes. */
const STEPS_TO_THE_MIDDLE = 18;

let world: World;

beforeAll(async () => {
  world = await startWorld();
});
afterAll(() => world.close());

/**
 * A function, because world is only set once beforeAll has run; a constant would read it while the
 * module loads.
 */
const panel = () =>
  sourceOf('panel', { name: 'Films', type: 'xtream', configValues: world.xtream.config });

/** Where Anna watches films. */
async function signIn(): Promise<string> {
  const dataFolder = await temporaryFolder();
  const core = await AppCore.startSignedIn({ dataFolder, backend: world.backend });
  const { providers } = core;
  await providers.read(accountBootstrapProvider.future);
  await providers.read(profileSessionProvider.notifier).select('anna');
  // The test that uses this folder goes straight to a card of the home, with no step for choosing
  // a profile.
  await providers.read(rememberedProfileProvider.notifier).setRemembered({ profileId: 'anna' });
  await providers.read(sourcesRepositoryProvider).upsertSource(panel());
  // Stopped before the folder is handed on, so that the app does not open it while this core still
  // runs on it.
  await core.stop();
  return dataFolder;
}

const start = (surface: AppSurface, dataFolder: string) =>
  openApp({ dataFolder, surface, backend: world.backend.url });

test('on a TV a film opens from its card, plays, and goes on where it was left', async () => {
  const { page: tv, remote } = await start('tv', await signIn());
  const card = 'top10-card:movie:410019';
  await tv.locator(`[data-focus-id="${card}"]`).focus();
  await remote.press('Enter', 'detail:play');
  await remote.playTitle();

  await tv.getByText('/ 6:00').waitFor();
  await remote.pressUntil('ArrowDown', 'player:seek-bar');
  // 18 steps of ten seconds are 180 seconds, so the clock stands at 3:00 or somewhat later if the
  // film plays on meanwhile. The pattern below therefore takes anything from 3:00 to 3:59.
  for (let step = 0; step < STEPS_TO_THE_MIDDLE; step++) await tv.keyboard.press('ArrowRight');
  await tv.getByText(/^3:\d\d \/ 6:00$/).waitFor();
  await remote.leavePlayer();

  await remote.isOn('detail:play');
  // The play button has changed its name, which shows that the place in the film was kept.
  await tv.getByRole('button', { name: 'Resume' }).waitFor();
  await remote.press('Escape', card);
});

test('on a slow TV, Down leads to the cast of a film as soon as its page has the focus', async () => {
  const dataFolder = await temporaryFolder();
  await fillDataFolder(dataFolder, []);
  const { page: tv, remote } = await start('tv', dataFolder);
  await tv.locator('[data-focus-id="top10-card:movie:410019"]').focus();
  const browser = await tv.context().newCDPSession(tv);
  // Slowed down only now that the card has the focus, so that the opening of the page is what
  // takes ten times as long, not the start of the app.
  await browser.send('Emulation.setCPUThrottlingRate', { rate: 10 });
  await remote.press('Enter', 'detail:play');
  // Pressed once, as soon as the play button has the focus. Nothing presses again later, so the
  // test fails if the cast cannot take the focus yet.
  await tv.keyboard.press('ArrowDown');
  await tv.locator('[data-focus-id^="cast:"]:focus').waitFor();
});

test('without the film database the films of a guest open all the same, and play', async () => {
  const works = world.backend.server.disturb(/^\/tmdb\//, { answer: { status: 500 } });
  // Runs the undo function that disturb gave back, even when the test fails, since the world is
  // shared.
  onTestFinished(works);
  const dataFolder = await temporaryFolder();
  await fillDataFolder(dataFolder, [panel()]);
  const { page: phone } = await start('mobile', dataFolder);
  await phone.getByRole('button', { name: 'The Long Harbour' }).click();
  await phone.getByRole('button', { name: 'Play' }).click();
  await phone.getByText('/ 6:00').waitFor();
  // The clock alone does not tell where the film comes from; the request shows that its file was
  // fetched from the media server.
  expect(world.media.server.requestsTo('/movie/long_harbour.mkv')).not.toEqual([]);
});

test('whoever hears the page starts a film on a phone, pauses it, chooses subtitles and leaves', async () => {
  const dataFolder = await temporaryFolder();
  await fillDataFolder(dataFolder, [panel()]);
  const { page: phone } = await start('mobile', dataFolder);
  const film = 'The Lamp at Grey Point';
  const find = (name: string) => phone.getByRole('button', { name, exact: true }).first();
  /** No device sends this, as it is when a screen reader presses. */
  const press = (name: string) => find(name).dispatchEvent('click');
  await press(film);
  const filmPage = phone.getByRole('main', { name: film });
  await filmPage.getByRole('button', { name: 'Play', exact: true }).click();
  // It comes together with the controls, and stays.
  await phone.getByTestId('player:layer:tap-surface').waitFor();
  await press(film);
  await press('Pause');
  // Reaches each later control from the same start: the controls must have gone, then a press on
  // the film, then one on the button.
  const pressLater = async (name: string) => {
    await find('More options').waitFor({ state: 'detached' });
    await press(film);
    await press(name);
  };
  await pressLater('Subtitles');
  await phone.getByRole('radio', { name: 'Off', checked: true }).waitFor();
  await phone.getByRole('radio', { name: 'English' }).dispatchEvent('click');
  await pressLater('Subtitles');
  // The locator only matches while English is checked, so this line also proves that the choice
  // made before was kept.
  await phone.getByRole('radio', { name: 'English', checked: true }).dispatchEvent('click');
  await pressLater('Close');
  await filmPage.waitFor();
});
