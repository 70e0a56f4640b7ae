/*
 * Follows one household through a simulated world: a TV adds an Xtream account by remote, the
 * record reaches the backend, the guide is read, and a change of language arrives on a desktop. It
 * is one long test because a step starts from the focus and the state that the step before it
 * left. The second argument of remote.press names the element that must have the focus afterwards,
 * so the order of the presses is itself under test.
 */
import { expect, onTestFinished, test } from 'vitest';
import { startWorld } from '../../../test/world/world.ts';
import { panelLists } from '../../../test/world/xtream/panel_lists.ts';
import { startDevice } from '../../app/root/testing/household.ts';

test('with a remote, an account is added, in use and in step; a language follows to other devices', async () => {
  const world = await startWorld();
  onTestFinished(() => world.close());
  const app = await startDevice(world, 'tv');
  const { page: tv, remote } = app;
  await remote.isOn('hero:play');
  await remote.goToRail('Settings');
  await remote.press('Enter', 'settings:account');
  await remote.press('ArrowDown', 'settings:sources');
  await remote.press('Enter', 'sources:add-first');
  await remote.press('Enter', 'add-source:xtream');
  await remote.press('Enter', 'xtream:url');
  const { baseUrl, username, password } = world.xtream.config;
  await tv.keyboard.type(baseUrl);
  await remote.press('ArrowDown', 'xtream:username');
  await tv.keyboard.type(username);
  await remote.press('ArrowDown', 'xtream:password');
  await tv.keyboard.type(password);
  await remote.press('ArrowDown', 'xtream:name');
  await tv.keyboard.type('Salon');
  await tv.keyboard.press('ArrowDown');
  // Held before the form is sent, so that the check can't finish before the loader has been seen.
  // goOn lets the answer through.
  const goOn = world.xtream.server.hold('/player_api.php');
  await tv.keyboard.press('Enter');
  await tv.getByText('Asking your source…').waitFor();
  goOn();
  await remote.isOn('add-result:continue');
  // Taken from the panel's own list, so the expected number follows when that list changes.
  const { length: count } = panelLists.get_live_streams;
  await tv.getByText(`Channels${count}`).waitFor();

  // A function, so that a poll reads the records anew.
  const sent = () =>
    world.backend.account.records.of('anna').filter(({ kind }) => kind === 'source');
  // The record travels to the backend apart from what the screen shows, so the test has to wait
  // for it.
  await expect.poll(sent).toHaveLength(1);
  expect(sent()[0]?.data).toEqual({
    name: 'Salon',
    source_type: 'xtream',
    config_values: world.xtream.config,
    epg_url: null,
    is_active: true,
    enforce_single_device_playback: true,
    sort_order: 0,
  });

  await app.sourcesAreRead();
  // Comparing the whole list also proves that the guide was asked for once only, with the account
  // that was typed.
  expect(world.xtream.server.requestsTo('/xmltv.php').map(({ target }) => target)).toEqual([
    '/xmltv.php?username=anna&password=lamp',
  ]);
  await remote.press('ArrowRight', 'add-result:openSource');
  await remote.press('ArrowRight', 'add-result:openSources');
  await tv.keyboard.press('Enter');
  await tv.getByRole('heading', { name: 'Sources', exact: true }).waitFor();
  await remote.pressUntil('ArrowDown', 'sources:guides');
  await tv.keyboard.press('Enter');
  await tv.getByText(`of ${count} channels have a guide`).waitFor();

  // Started before the language changes, and awaited under its English name: the new language must
  // reach a device that is already running.
  const { page: desktop } = await startDevice(world, 'desktop');
  await desktop.getByRole('main', { name: 'Home' }).waitFor();
  await remote.press('Escape', 'sources:guides');
  await remote.press('Escape', 'settings:sources');
  await tv.getByText('6 groups shown').waitFor();
  await remote.pressUntil('ArrowDown', 'settings:language');
  await tv.keyboard.press('Enter');
  const first = tv.getByRole('radio', { name: 'Language of the device' });
  // The focus has to be on the first choice before the next press, or ArrowDown would start from
  // somewhere else.
  await first.and(tv.locator(':focus')).waitFor();
  await tv.keyboard.press('ArrowDown');
  await tv.locator(':focus', { hasText: 'Français' }).waitFor();
  await tv.keyboard.press('Enter');
  await tv.getByRole('heading', { name: 'Langue', exact: true }).waitFor();
  // The page has been redrawn in French by now, and the focus must have stayed on the chosen
  // language.
  expect(await tv.locator(':focus').textContent()).toBe('Français');
  // Nothing was pressed on the desktop, so its new name can only come from the change made on the
  // TV.
  await desktop.getByRole('main', { name: 'Accueil' }).waitFor();
  await remote.press('Escape', 'settings:language');
  await tv.getByRole('heading', { name: 'Réglages', exact: true }).waitFor();
});
