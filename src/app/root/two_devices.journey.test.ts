/*
 * Plays whole journeys of one household on a TV and a phone, each a running app, against partners
 * that record what they are asked. The first test hands a film over and back; the second lets the
 * TV work while the backend hangs up, then brings the backend back. Nothing announces that a
 * change has reached the other device, so the steps wait for an element or poll the partners'
 * records.
 */
import { expect, test } from 'vitest';
import type { World } from '../../../test/world/world.ts';
import { annasFolder, startDevice, startHousehold } from './testing/household.ts';

/** In no title, so that it is found wherever it leaks to. */
const PASSWORD = 'kestrel';

/**
 * A function, so that each poll reads the records as they are at that moment.
 */
const progressOf = ({ backend }: World) =>
  backend.account.records.existing('anna', 'progress').map(({ data }) => data);

/** Where the panel's password went, other than to the panel and into the account's sources. */
const leaksOf = ({ backend, media, pictures, guides, addons }: World): string[] =>
  [backend, media, { server: pictures }, guides, addons]
    .flatMap(({ server }) => server.requests)
    .filter(({ path }) => path !== '/v1/sync/mutations')
    .filter(({ target, headers, body }) =>
      [target, JSON.stringify(headers), body.toString()].join().includes(PASSWORD),
    )
    .map(({ path }) => path);

test('a film goes from the TV to the phone at its place, and is over on both at its end', async () => {
  const world = await startHousehold(PASSWORD);
  const [{ page: tv, remote }, { page: phone }] = await Promise.all([
    startDevice(world, 'tv'),
    startDevice(world, 'mobile'),
  ]);
  await remote.isOn('hero:play');
  await remote.press('ArrowDown', 'top10-card:movie:410021');
  await remote.press('ArrowRight', 'top10-card:movie:410019');
  await remote.press('Enter', 'detail:play');
  await remote.playTitle();
  // The phone can offer to resume only what the backend knows, so the first progress has to arrive
  // there before the phone is touched.
  await expect.poll(() => progressOf(world)).toHaveLength(1);

  await phone.getByRole('button', { name: 'View details' }).tap();
  await phone.getByRole('button', { name: 'Resume', exact: true }).tap();
  await phone.getByText('Playing on “Orvy TV”').waitFor();
  await phone.getByRole('button', { name: 'Close', exact: true }).tap();

  await remote.leavePlayer();
  await remote.isOn('detail:play');
  await remote.press('Escape', 'top10-card:movie:410019');
  const continued = tv.getByText('Continue watching');
  // Attached is enough: the row has to exist, wherever on the page it lies.
  await continued.waitFor({ state: 'attached' });

  await phone.getByRole('button', { name: 'Resume', exact: true }).tap();
  const seekBar = phone.getByRole('slider', { name: 'Position' });
  // All at once, since the controls hide soon.
  const [seconds, box] = await seekBar.evaluate((bar) => [
    Number(bar.getAttribute('aria-valuenow')),
    bar.getBoundingClientRect().toJSON() as DOMRect,
  ]);
  // Lands 3 pixels short of the bar's right end: on a bar from 20 to 370 that is 347 of 350
  // pixels, or 99%, near enough to the end for the film to count as over.
  await phone.touchscreen.tap(box.right - 3, box.top + 1);
  // The TV tells its place every 12 seconds.
  expect(seconds).toBeGreaterThanOrEqual(3);
  // The array has to match in length too, so this also shows that both devices wrote to one
  // record.
  await expect.poll(() => progressOf(world)).toMatchObject([{ completed: true }]);
  await continued.waitFor({ state: 'detached' });

  // The phone still shows its last picture, which keeps nobody from playing.
  await phone.getByRole('button', { name: 'Play', exact: true }).waitFor();
  await remote.press('Enter', 'detail:play');
  const streams = () => world.xtream.server.requestsTo(/^\/movie\//).length;
  // The film has been streamed before in this test, so only a growing count proves that it plays
  // again.
  const before = streams();
  await remote.playTitle();
  await expect.poll(streams).toBeGreaterThan(before);
  expect(world.xtream.line.refused).toEqual([]);
  expect(leaksOf(world)).toEqual([]);
});

test('what was done on the TV while only the panel answered is on the phone by itself later', async () => {
  const world = await startHousehold();
  const { backend, xtream } = world;
  const { page: phone } = await startDevice(world, 'mobile');
  // Signing in needs the backend, so the folder is made before the next line makes every request
  // to it fail.
  const folder = await annasFolder(backend);
  const works = backend.server.disturb(/./, { hangUp: true });
  const app = await startDevice(world, 'tv', folder);
  const { page: tv, remote } = app;
  await app.sourcesAreRead();
  await remote.goToRail('Search');
  await remote.press('Enter', 'kb:A');
  await tv.keyboard.type('ferry');
  // Focus goes straight to the result, so the test does not depend on its place among the others.
  await tv.getByRole('button', { name: /^The Winter Ferryman/ }).focus();
  await remote.press('Enter', 'detail:play');
  await remote.playTitle();
  await expect.poll(() => xtream.server.requestsTo(/^\/movie\//)).not.toEqual([]);
  // By now the panel has been asked for the film, so the playing began without the backend. The
  // phone has been open all along and is neither touched nor reloaded: what it shows next has come
  // by itself.
  works();
  await phone
    .getByRole('button', { name: /^The Winter Ferryman/ })
    .first()
    .waitFor();
});
