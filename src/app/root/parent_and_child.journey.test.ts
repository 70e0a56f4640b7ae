/*
 * Switches one TV between two profiles and checks that language, started films and the last
 * channel follow the profile. Only Anna has stored records, so whatever of hers shows up for Ben
 * has leaked from one to the other.
 */
import { expect, test } from 'vitest';
import { startDevice, startHousehold } from './testing/household.ts';

test('a TV speaks and shows what the one who is watching has chosen, whoever watched before', async () => {
  const world = await startHousehold();
  const place = { season_number: null, position_seconds: 73, duration_seconds: 360 };
  for (const [kind, identity, data] of [
    ['setting', { field_key: 'locale_override' }, { value: 'fr' }],
    ['progress', { provider: 'tmdb', media_type: 'movie', content_id: 'movie:410019' }, place],
    ['live_last_channel', { source_id: 'panel' }, { channel_id: 'panel:xtream_live_101' }],
  ] as const) {
    // Stored before the TV starts: French, a film stopped at 73 of 360 seconds, and channel 101 as
    // the last one watched.
    world.backend.account.records.put('anna', { kind, identity, data });
  }
  const app = await startDevice(world, 'tv');
  const { page: tv, remote } = app;
  const changeTo = async (profile: string, way: string) => {
    await remote.goToRail('profile');
    await tv.keyboard.press('Enter');
    await tv.locator('[data-focus-id^="profiles:"]:focus').waitFor();
    await remote.press(way, `profiles:${profile}`);
    await remote.press('Enter', 'rail:profile');
  };
  const watchLive = async (channel: number, leaveAgain: string) => {
    await remote.goToRail('Live');
    await tv.keyboard.press('Enter');
    // The newest stream request tells which channel really plays. The text awaited on leaving is
    // in the language of the profile, so it checks that as well.
    const newest = () => world.xtream.server.requestsTo(/^\/live\//).at(-1)?.path;
    await expect.poll(newest).toContain(`/${channel}.`);
    await remote.leavePlayer(leaveAgain);
    await remote.isOn('hero:play');
  };

  await tv.getByText('Continuer', { exact: true }).waitFor();
  await app.sourcesAreRead();
  await changeTo('ben', 'ArrowRight');
  await tv.getByText('Top 10 today').waitFor({ state: 'attached' });
  expect(await tv.getByText('Continue watching').count()).toBe(0);
  // Ben has no last channel and gets 107. Anna must get 101 again afterwards, although 107 was the
  // last one played on this TV.
  await watchLive(107, 'Press Back again to exit');

  await changeTo('anna', 'ArrowLeft');
  await tv.getByText('Continuer', { exact: true }).waitFor({ state: 'attached' });
  await watchLive(101, 'Appuie encore sur Retour pour quitter');
  // The panel must not have turned down a stream at any of the changes.
  expect(world.xtream.line.refused).toEqual([]);
});
