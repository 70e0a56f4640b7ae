import { afterEach, beforeEach, expect, test } from 'vitest';
import type { World } from './world.ts';
import { startWorld } from './world.ts';

let world: World;
beforeEach(async () => {
  world = await startWorld();
});
afterEach(() => world.close());

test('everything that the playlist names is there', async () => {
  const lines = (await (await fetch(world.media.playlistUrl)).text()).split('\n');
  const logos = lines.flatMap((line) => /tvg-logo="([^"]+)"/.exec(line)?.slice(1) ?? []);
  const addresses = [...lines.filter((line) => line.startsWith('http')), ...logos];
  // An empty playlist would otherwise pass, as the loop would have nothing to check.
  expect(addresses.length).toBeGreaterThan(20);
  for (const address of addresses) {
    const response = await fetch(address);
    // The address is compared too, so that a failure names it.
    expect([address, response.status]).toEqual([address, 200]);
    await response.body?.cancel();
  }
});

test.each([
  ['bytes=0-9', 206, 10],
  ['bytes=-5', 206, 5],
  ['bytes=99999999-', 416, 0],
])('the film answers %s with %i', async (range, status, length) => {
  const response = await fetch(world.media.filmUrl, { headers: { range } });
  expect(response.status).toBe(status);
  expect((await response.arrayBuffer()).byteLength).toBe(length);
});

test('an account of a panel has one stream at a time, and a new request for it takes its place', async () => {
  const open = async (id: number) => {
    const leaving = new AbortController();
    const { baseUrl } = world.xtream.config;
    const { signal } = leaving;
    const response = await fetch(`${baseUrl}/live/anna/lamp/${id}.ts`, { signal });
    return { status: response.status, leave: () => leaving.abort() };
  };
  const first = await open(101);
  expect([first.status, (await open(102)).status]).toEqual([200, 403]);
  // The same path replaces the first stream instead of being refused, so only this one is left to
  // close.
  const again = await open(101);
  expect(again.status).toBe(200);
  again.leave();
  // The server learns of the closed connection a little later, hence the polling.
  await expect.poll(async () => (await open(102)).status).toBe(200);
});
