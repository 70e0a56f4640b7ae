import { afterEach, beforeEach, expect, test } from 'vitest';
import { startWorld, type World } from '../../../../test/world/world.ts';
import { FakeTime } from '../../../app/environment/testing/fake_time.ts';
import { createSourcesWorld, type SourcesWorld } from '../../testing/sources_world.ts';
import { StremioMetaClient } from './stremio_meta_client.ts';

let partners: World;
let world: SourcesWorld;

beforeEach(async () => {
  partners = await startWorld();
  world = await createSourcesWorld();
});
afterEach(async () => {
  await world.end();
  await partners.close();
});

test('the catalogue is asked once for a series, and after a failure left alone for a while', async () => {
  const { server, catalogueUrl } = partners.addons;
  const time = new FakeTime();
  const client = new StremioMetaClient(catalogueUrl, world.host, () => time.now);
  const stopFailing = server.disturb(/./, { answer: { status: 500 } });
  expect(await client.videosFor('tt2000001', 'Evening/1')).toBeUndefined();
  stopFailing();
  await time.pass(5 * 60_000 - 1);
  expect(await client.videosFor('tt2000001', 'Evening/1')).toBeUndefined();
  expect(server.requests).toHaveLength(1);

  await time.pass(1);
  const both = [1, 2].map(() => client.videosFor('tt2000001', 'Evening/1'));
  expect((await Promise.all(both)).map((videos) => videos?.length)).toEqual([25, 25]);
  await time.pass(12 * 3_600_000 - 1);
  await client.videosFor('tt2000001', 'Evening/1');
  expect(server.requests).toHaveLength(2);
  expect(server.requests[1]?.headers).toMatchObject({ 'user-agent': 'Evening/1' });
});
