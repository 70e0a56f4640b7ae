/*
 * Runs the client against a local addon server with a clock that moves by hand, and counts the
 * requests to tell kept answers from new ones.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { FakeTime } from '../../../core/environment/testing/fake_time.ts';
import { type AddonsWorld, createAddonsWorld } from '../testing/addons_world.ts';
import { StremioMetaClient } from './stremio_meta_client.ts';

let world: AddonsWorld;

beforeEach(async () => {
  world = await createAddonsWorld();
});
afterEach(() => world.end());

test('the catalogue is asked once for a series, and after a failure left alone for a while', async () => {
  const { server, catalogueUrl } = world.addons;
  const time = new FakeTime();
  const client = new StremioMetaClient(catalogueUrl, world.host, () => time.now);
  const stopFailing = server.disturb(/./, { answer: { status: 500 } });
  expect(await client.videosFor('tt2000001', 'Evening/1')).toBeUndefined();
  stopFailing();
  // One millisecond short of five minutes, the kept failure still answers although the server has
  // recovered.
  await time.pass(5 * 60_000 - 1);
  expect(await client.videosFor('tt2000001', 'Evening/1')).toBeUndefined();
  expect(server.requests).toHaveLength(1);

  await time.pass(1);
  // Both calls start before either has an answer, so they have to share one request.
  const both = [1, 2].map(() => client.videosFor('tt2000001', 'Evening/1'));
  expect((await Promise.all(both)).map((videos) => videos?.length)).toEqual([25, 25]);
  await time.pass(12 * 3_600_000 - 1);
  await client.videosFor('tt2000001', 'Evening/1');
  // The failed request and the shared one make two; the call just under twelve hours later adds
  // none.
  expect(server.requests).toHaveLength(2);
  expect(server.requests[1]?.headers).toMatchObject({ 'user-agent': 'Evening/1' });
});
