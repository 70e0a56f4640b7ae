/*
 * Checks how a stream found earlier gets its present address from its addon. A served addon counts
 * its requests and writes the count into addresses and labels, so each test can tell from the
 * token which answer a stream came from. The tests search first, let an hour pass so that the
 * address counts as old, and then renew, with or without a reported failure. The world and the
 * counters are set up anew before each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { jsonAnswer } from '../../../test/world/backend/answers.ts';
import { films } from '../../../test/world/titles.ts';
import { editionOf } from '../candidates/edition_of.ts';
import { PlaybackRequest } from '../playback/playback_request.ts';
import { createStreamsWorld, type StreamsWorld } from '../testing/streams_world.ts';
import { awaitCompleteCandidates } from './await_complete_candidates.ts';
import { movieCandidatesProvider } from './movie_candidates.ts';
import { streamRenewal } from './renew_stream.ts';

const HOUR_MS = 3_600_000;
const [lamp] = films;
const candidates = movieCandidatesProvider({
  contentId: `movie:${lamp!.number}`,
  title: lamp!.title,
});

let world: StreamsWorld;
/** How often the addon was asked; each time it gives new addresses, and turns its list around. */
let asked: number;
/**
 * What the addon offers, as a label or as "label of file": "French of a.mkv" gives the label
 * "French" and the file "a.mkv". Tests may replace the list at any time, since it is read at each
 * request.
 */
let names: string[];
/** Of all files. */
let filename: string | undefined;
beforeEach(async () => {
  world = await createStreamsWorld();
  asked = 0;
  names = ['French 4K', 'English 1080p'];
  filename = undefined;
  world.server.serve(/^\/moving\/stream/, () => {
    asked += 1;
    names.reverse();
    const streams = names.map((name, place) => {
      const [title, file = filename] = name.split(' of ');
      // The numbers change with each request, from "7, valid for 1 h" to "14, valid for 2 h", so a
      // label is the same only once its numbers are left out.
      return {
        title: `${title}\n👤 ${asked * 7}, valid for ${asked} h`,
        url: `http://films.test/${encodeURIComponent(name)}?token=${asked}.${place}`,
        behaviorHints: { filename: file },
      };
    });
    return jsonAnswer({ streams });
  });
  await world.addAddon('moving', `${world.server.origin}/moving`);
});
afterEach(async () => {
  vi.useRealTimers();
  await world.end();
});

/**
 * An hour is well beyond the three minutes for which an address counts as good, and beyond the 15
 * seconds for which an answer is shared.
 */
async function passHour(): Promise<void> {
  // Recent answers of addons are shared by the real time.
  vi.setSystemTime(Date.now() + HOUR_MS);
  await world.time.pass(HOUR_MS);
}

async function findFrench(wanted = candidates): Promise<PlaybackRequest> {
  const found = await awaitCompleteCandidates(world.providers, wanted, 8_000);
  const streams = found?.candidates ?? [];
  return PlaybackRequest.fromCandidate(streams.find(({ label }) => label.startsWith('French'))!);
}
const renew = (request: PlaybackRequest, hasFailed = false) =>
  streamRenewal(world.providers)(request, { hasFailed });

test('what was found hours ago is the same stream at its present address, and the same playback', async () => {
  const found = await findFrench();
  // Found just now, so it comes back as the very same object and the addon isn't asked.
  expect(await renew(found)).toBe(found);
  await passHour();
  const present = await renew(found);
  expect(String(present.url)).toMatch(/French.*token=2/);
  expect(PlaybackRequest.sessionKey(present)).toBe(PlaybackRequest.sessionKey(found));
  // It isn't asked for again at each press, nor for each stream that fails.
  expect([await renew(found, true), await renew(present, true)]).toEqual([present, present]);
  // One request for the search and one for the first renewal; the two reported failures add none.
  expect(asked).toBe(2);
});

test('a stream is found again among others whose files are called like its own', async () => {
  names = ['French Voxel', 'French Doodad', 'English Doodad'];
  // All three streams have this file name, so it can't tell them apart and the label has to.
  filename = 'index.m3u8';
  const found = await findFrench();
  await passHour();
  const { pathname } = new URL(String(found.url));
  const present = new URL(String((await renew(found)).url));
  expect([present.pathname, present.search]).toEqual([
    pathname,
    expect.stringContaining('token=2'),
  ]);
  // Either of the two French ones may have been picked, so the path decides which it was.
  const isIt = (name: string) => pathname.includes(encodeURIComponent(name));
  const others = names.filter((name) => !isIt(name));
  names = names.filter(isIt);
  await passHour();
  expect(String((await renew(found)).url)).toMatch(/token=3/);
  names = others;
  await passHour();
  // The others still have the same file name, yet none of them may take its place.
  expect(await renew(found, true)).toBe(found);
});

test('of two files that an addon has twice each, under one label, the same one is found again', async () => {
  names = ['French of a.mkv', 'French of a.mkv', 'French of b.mkv', 'French of b.mkv'];
  const found = await findFrench();
  await passHour();
  const { pathname } = new URL(String(found.url));
  // The dot stands for the question mark before the token. Both copies of a file have the same
  // path, so either will do, but the other file won't.
  expect(String((await renew(found)).url)).toMatch(new RegExp(`${pathname}.token=2`));
});

test('a stream is found again, too, where its film is called like a language', async () => {
  // Only the title differs from the usual query: now the word that begins the label is also the
  // name of the film.
  const named = movieCandidatesProvider({ contentId: `movie:${lamp!.number}`, title: 'French' });
  const found = await findFrench(named);
  await passHour();
  expect(String((await renew(found)).url)).toMatch(/French.*token=2/);
});

test('of files that are all called alike each one fails for itself', async () => {
  names = ['French Voxel', 'French Doodad'];
  filename = 'index.m3u8';
  const found = await awaitCompleteCandidates(world.providers, candidates, 8_000);
  const streams = found?.candidates ?? [];
  // If both had one edition, a failure of the first would count for the second as well.
  expect(new Set(streams.map(editionOf)).size).toBe(2);
});

test('streams that their addon calls the same stay different ones', async () => {
  names = ['French 4K', 'French 4K'];
  const found = await awaitCompleteCandidates(world.providers, candidates, 8_000);
  await passHour();
  const streams = found?.candidates ?? [];
  const present = await Promise.all(
    streams.map((stream) => renew(PlaybackRequest.fromCandidate(stream))),
  );
  // Were both matched to the same offered stream, one address would be left. Tokens differ by
  // place even where labels don't.
  expect(new Set(present.map(({ url }) => url.toString())).size).toBe(2);
});

test('nobody waits long for a slow addon, unless there is nothing to lose', async () => {
  const found = await findFrench();
  await passHour();
  const answer = world.server.holdBack(/^\/moving/);
  const pressed = renew(found);
  // The timer must be running before time is moved on, or the two seconds would pass without
  // ending the wait.
  await vi.waitFor(() => expect(world.time.delaysMs).toContain(2_000));
  await world.time.pass(2_000);
  expect(await pressed).toBe(found);
  const failed = renew(found, true);
  // A failed stream waits beyond the two seconds, as its old address is of no use.
  await world.time.pass(7_000);
  answer();
  expect(String((await failed).url)).toMatch(/French.*token=2/);
});

test('a stream that its addon has no more, or that of a dead addon, is tried where it was', async () => {
  const found = await findFrench();
  await passHour();
  names = ['English 1080p'];
  expect(await renew(found, true)).toBe(found);
  await passHour();
  world.server.disturb(/^\/moving/, { hangUp: true });
  const before = world.server.requestsTo(/^\/moving/).length;
  expect([await renew(found, true), await renew(found, true)]).toEqual([found, found]);
  // A failed question is kept as an empty list for 15 seconds, so the second renewal doesn't ask
  // all over again.
  expect(world.server.requestsTo(/^\/moving/).length - before).toBeLessThanOrEqual(2);
});
