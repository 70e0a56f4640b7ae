import { expect, test, vi } from 'vitest';
import { startDevice, startHousehold } from './testing/household.ts';

test('a TV speaks and shows what the one who is watching has chosen, whoever watched before', async () => {
  const world = await startHousehold();
  const place = { season_number: null, position_seconds: 73, duration_seconds: 360 };
  for (const [kind, identity, data] of [
    ['setting', { field_key: 'locale_override' }, { value: 'fr' }],
    ['progress', { provider: 'tmdb', media_type: 'movie', content_id: 'movie:410019' }, place],
    ['live_last_channel', { source_id: 'panel' }, { channel_id: 'panel:xtream_live_101' }],
  ] as const) {
    world.backend.account.records.put('anna', { kind, identity, data });
  }
  const { page: tv } = await startDevice(world, 'tv');
  const press = (key: string) => tv.keyboard.press(key);
  const focusIsOn = (id: string) => tv.locator(`[data-focus-id="${id}"]:focus`).waitFor();
  const changeTo = async (profile: string, way: string) => {
    const isOnProfile = async () => {
      const isInRail = (await tv.locator('[data-focus-id^="rail:"]:focus').count()) > 0;
      await press(isInRail ? 'ArrowDown' : 'ArrowLeft');
      return tv.locator('[data-focus-id="rail:profile"]:focus').count();
    };
    await expect.poll(isOnProfile, { timeout: 20_000 }).toBe(1);
    await press('Enter');
    await tv.locator('[data-focus-id^="profiles:"]:focus').waitFor();
    await press(way);
    await focusIsOn(`profiles:${profile}`);
    await press('Enter');
    await focusIsOn('rail:profile');
  };
  const watchLive = async (live: string, channel: number, leaveAgain: string) => {
    await press('ArrowUp');
    await press('ArrowUp');
    await focusIsOn(`rail:${live}`);
    await press('Enter');
    const newest = () => world.xtream.server.requestsTo(/^\/live\//).at(-1)?.path;
    await vi.waitFor(() => expect(newest()).toContain(`/${channel}.`), 20_000);
    await press('Escape');
    await tv.getByText(leaveAgain).waitFor();
    await press('Escape');
    await focusIsOn('hero:play');
  };

  await tv.getByText('Continuer', { exact: true }).waitFor();
  await changeTo('ben', 'ArrowRight');
  await tv.getByText('Top 10 today').waitFor({ state: 'attached' });
  expect(await tv.getByText('Continue watching').count()).toBe(0);
  await watchLive('Live', 107, 'Press Back again to exit');

  await changeTo('anna', 'ArrowLeft');
  await tv.getByText('Continuer', { exact: true }).waitFor({ state: 'attached' });
  await watchLive('Live', 101, 'Appuie encore sur Retour pour quitter');
  expect(world.xtream.line.refused).toEqual([]);
});
