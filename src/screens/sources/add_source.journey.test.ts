import type { Page } from 'playwright-core';
import { expect, onTestFinished, test, vi } from 'vitest';
import { temporaryFolder } from '../../../test/temporary_folder.ts';
import { startWorld, type World } from '../../../test/world/world.ts';
import { panelLists } from '../../../test/world/xtream/panel_lists.ts';
import { accountBootstrapProvider } from '../../account/auth/account_bootstrap.ts';
import { rememberedProfileProvider } from '../../account/profiles/remembered_profile.ts';
import { AppCore } from '../../account/testing/app_core.ts';
import { RunningApp } from '../../app/root/testing/running_app.ts';
import type { AppSurface } from '../../core/environment/app_surface.ts';

/** Anna's device, which opens her profile by itself. */
async function startDevice({ backend }: World, surface: AppSurface): Promise<Page> {
  const dataFolder = await temporaryFolder();
  const first = await AppCore.startSignedIn({ dataFolder, backend });
  await first.providers.read(accountBootstrapProvider.future);
  await first.providers
    .read(rememberedProfileProvider.notifier)
    .setRemembered({ profileId: 'anna' });
  await first.stop();
  const app = await RunningApp.start({ dataFolder, surface, backend: backend.url });
  onTestFinished(() => app.close());
  return app.page;
}

// Two devices, one after the other, on a machine that may be busy.
const TIMEOUT_MS = 180_000;

test(
  'with a remote, an account is added, in use and in step; a language follows to other devices',
  { timeout: TIMEOUT_MS },
  async () => {
    const world = await startWorld();
    onTestFinished(() => world.close());
    const tv = await startDevice(world, 'tv');
    const { keyboard } = tv;
    const press = async (...keys: string[]) => {
      for (const key of keys) await keyboard.press(key);
    };
    const focusIsOn = (id: string) =>
      tv.locator(`[data-focus-id="${id}"]`).and(tv.locator(':focus, :has(:focus)')).waitFor();
    await tv.getByRole('main', { name: 'Home' }).waitFor();
    await press('ArrowLeft');
    await focusIsOn('rail:Home');
    await press('ArrowDown', 'ArrowDown', 'ArrowDown', 'Enter');
    await focusIsOn('settings:account');
    await press('ArrowDown', 'Enter');
    await focusIsOn('sources:add-first');
    await press('Enter');
    await focusIsOn('add-source:xtream');
    await press('Enter');
    const { baseUrl, username, password } = world.xtream.config;
    for (const [field, text] of [
      ['url', baseUrl],
      ['username', username],
      ['password', password],
      ['name', 'Salon'],
    ] as const) {
      await focusIsOn(`xtream:${field}`);
      await keyboard.type(text);
      await press('ArrowDown');
    }
    world.xtream.server.disturb('/player_api.php', { delayMs: 300, times: 1 });
    await press('Enter');
    await tv.getByText('Asking your source…').waitFor();
    await focusIsOn('add-result:continue');
    const { length: count } = panelLists.get_live_streams;
    await tv.getByText(`Channels${count}`).waitFor();

    const sent = () =>
      world.backend.account.records.of('anna').filter(({ kind }) => kind === 'source');
    await vi.waitFor(() => expect(sent()).toHaveLength(1), 10_000);
    expect(sent()[0]?.data).toEqual({
      name: 'Salon',
      source_type: 'xtream',
      config_values: world.xtream.config,
      epg_url: null,
      is_active: true,
      enforce_single_device_playback: true,
      sort_order: 0,
    });

    const guideRequests = () => world.xtream.server.requestsTo('/xmltv.php');
    await vi.waitFor(() => expect(guideRequests()).toHaveLength(1), 10_000);
    expect(guideRequests()[0]?.target).toBe('/xmltv.php?username=anna&password=lamp');
    await press('ArrowRight', 'ArrowRight', 'Enter');
    await tv.getByRole('heading', { name: 'Sources', exact: true }).waitFor();
    await press('ArrowDown', 'ArrowDown', 'ArrowDown');
    await focusIsOn('sources:guides');
    await press('Enter');
    await tv.getByText(`of ${count} channels have a guide`).waitFor();

    const desktop = await startDevice(world, 'desktop');
    await desktop.getByRole('main', { name: 'Home' }).waitFor();
    await press('Escape');
    await focusIsOn('sources:guides');
    await press('Escape');
    await focusIsOn('settings:sources');
    await tv.getByText('6 groups shown').waitFor();
    await press('ArrowDown', 'ArrowDown', 'ArrowDown', 'ArrowDown', 'Enter');
    await tv.getByRole('heading', { name: 'Language', exact: true }).waitFor();
    await press('ArrowDown', 'Enter');
    await tv.getByRole('heading', { name: 'Langue', exact: true }).waitFor();
    expect(await tv.locator(':focus').textContent()).toBe('Français');
    await desktop.getByRole('main', { name: 'Accueil' }).waitFor();
    await press('Escape');
    await tv.getByRole('heading', { name: 'Réglages', exact: true }).waitFor();
  },
);
