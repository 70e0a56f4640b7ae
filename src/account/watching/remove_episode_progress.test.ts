/*
 * Checks that RemoveEpisodeProgress undoes a mark on two devices that sync through one backend.
 * The tests mark episodes on the TV, take them back and compare placeOn, which joins what the
 * series page would play with the first entry in progress. cutOff holds the sync of a device back,
 * so that changes meet which the devices didn't know of from each other.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { serveFilmDatabase } from '../../../test/world/film_database/film_database.ts';
import { saltRoad } from '../../../test/world/titles.ts';
import { seriesDetailsProvider } from '../../catalog/tmdb/tmdb_providers.ts';
import { pickSeriesPlayTarget } from '../../screens/details/data/play_target.ts';
import type { ContentIdentity } from '../../watch_state/content_identity.ts';
import { playbackProgressRepositoryProvider } from '../../watch_state/playback_progress_repository.ts';
import { syncEngineProvider } from '../sync/sync_engine_provider.ts';
import { createSyncWorld, type SyncDevice, type SyncWorld } from '../sync/testing/sync_world.ts';
import { markWatchedAndAdvanceProvider } from './mark_watched_and_advance.ts';
import { removeEpisodeProgressProvider } from './remove_episode_progress.ts';

const MINUTE = 60_000;
/** Of three episodes and two. */
const series = { provider: 'tmdb', mediaType: 'episode', contentId: `tv:${saltRoad.number}` };
const snapshot = { title: saltRoad.title, provider: 'tmdb', mediaType: 'tv' };

let world: SyncWorld;
let tv: SyncDevice;
let phone: SyncDevice;

beforeEach(async () => {
  world = await createSyncWorld();
  // Served before any mark: without a hint, the next episode is looked up there.
  serveFilmDatabase(world.backend.server);
  tv = await world.startDevice();
  phone = await world.startDevice();
});
afterEach(() => world.end());

/** "1x2". */
function episode(code: string): ContentIdentity {
  const [seasonNumber, episodeNumber] = code.split('x').map(Number);
  return { ...series, seasonNumber, episodeNumber };
}

const progressIn = ({ app }: SyncDevice) => app.read(playbackProgressRepositoryProvider);

/**
 * No hint is passed, so the next episode has to be looked up. No position is passed either, so the
 * 45 minutes of the length are stored as the position.
 */
const mark = ({ app }: SyncDevice, code: string) =>
  app
    .read(markWatchedAndAdvanceProvider)
    .call({ identity: episode(code), snapshot, durationMs: 45 * MINUTE });

const takeBack = ({ app }: SyncDevice, code: string) =>
  app.read(removeEpisodeProgressProvider).call(episode(code));

/**
 * With 20 of 45 minutes the row counts as begun, not as one that merely waits.
 */
const begin = (device: SyncDevice, code: string) =>
  progressIn(device).saveProgress({
    identity: episode(code),
    snapshot,
    positionMs: 20 * MINUTE,
    durationMs: 45 * MINUTE,
    completed: false,
  });

/** What the page of the series plays, and what the home goes on with. */
async function placeOn(device: SyncDevice) {
  const details = device.app.read(
    seriesDetailsProvider({ id: series.contentId, idProvider: 'tmdb' }).future,
  );
  const target = pickSeriesPlayTarget(await details, await progressIn(device).listForTitle(series));
  // With nothing in progress home is undefined, which toEqual treats like a missing key: { page:
  // 'start 1x1' } also says that the home is empty.
  const [home] = await progressIn(device).listInProgress();
  return {
    page: `${target.kind} ${target.seasonNumber}x${target.episodeNumber}`,
    home: home && `${home.identity.seasonNumber}x${home.identity.episodeNumber}`,
  };
}

/** As if the device had no network until then. */
function cutOff({ app }: SyncDevice): () => Promise<void> {
  let reconnect = (): void => undefined;
  const outage = new Promise<void>((resolve) => (reconnect = resolve));
  // The pause lasts until outage resolves, and whoever reconnects can wait for its end before
  // syncing.
  const end = app.read(syncEngineProvider).runPaused(() => outage);
  return () => {
    reconnect();
    return end;
  };
}

/** What one device has to tell reaches the other. */
async function syncBoth(): Promise<void> {
  // An episode that waited goes once all that others did is read.
  for (const device of [tv, tv, phone]) await device.sync();
}

// Each row gives what was seen, what was begun, the episode marked by mistake and the place to
// come back to. After 1x1 and 1x2, 1x3 waits; the mark on 1x3 lays 2x1 ready, and taking it back
// must remove 2x1 and let 1x3 wait again.
test.each<[string, readonly string[], string | undefined, string, object]>([
  ['who has seen nothing', [], undefined, '1x1', { page: 'start 1x1' }],
  ['who has seen two', ['1x1', '1x2'], undefined, '1x3', { page: 'next 1x3', home: '1x3' }],
  ['who is amid the next one', [], '1x2', '1x1', { page: 'resume 1x2', home: '1x2' }],
  ['who is amid the one before', ['1x1'], '1x2', '1x3', { page: 'resume 1x2', home: '1x2' }],
  ['who has left one unfinished', ['1x2'], '1x1', '1x3', { page: 'next 1x3', home: '1x3' }],
  ['who has seen a later one', ['1x2'], undefined, '1x1', { page: 'next 1x3', home: '1x3' }],
])('a mark that is taken back leaves no trace: %s', async (_, seen, begun, marked, place) => {
  if (begun) await begin(tv, begun);
  await tv.sync();
  // Sets the begun row and the marks a minute apart, so that their order in time is plain.
  await tv.core.time.pass(MINUTE);
  for (const code of seen) await mark(tv, code);
  expect(await placeOn(tv)).toEqual(place);
  await mark(tv, marked);
  await syncBoth();
  await takeBack(tv, marked);
  // Compared before the sync, as the TV has to be right by itself, and again below on both
  // devices.
  expect(await placeOn(tv)).toEqual(place);
  await syncBoth();
  for (const device of [tv, phone]) expect(await placeOn(device)).toEqual(place);
});

test('marks that are taken back one by one leave nothing, also where none was told yet', async () => {
  const reconnect = cutOff(tv);
  for (const code of ['1x1', '1x2', '1x3']) await mark(tv, code);
  // Backwards, each of these still has a completed one before it and so waits in its turn. 1x1 has
  // none and goes altogether.
  for (const code of ['1x3', '1x2']) {
    await takeBack(tv, code);
    expect(await placeOn(tv)).toEqual({ page: `next ${code}`, home: code });
  }
  await takeBack(tv, '1x1');
  await reconnect();
  await syncBoth();
  for (const device of [tv, phone]) expect(await placeOn(device)).toEqual({ page: 'start 1x1' });
});

test.each([
  ['taken back', false],
  ['taken back and set again', true],
])('what another device has begun stays when the mark before it is %s', async (_, isSetAgain) => {
  await mark(tv, '1x1');
  await syncBoth();
  const reconnect = cutOff(tv);
  await begin(phone, '1x2');
  await phone.sync();
  // On the TV 1x2 merely waited and goes with the mark. The phone's 20 minutes, not known here
  // yet, have to survive that.
  await takeBack(tv, '1x1');
  // The new mark lays 1x2 ready at 0 once more, which must not replace the phone's position
  // either.
  if (isSetAgain) await mark(tv, '1x1');
  await reconnect();
  await syncBoth();
  for (const device of [tv, phone]) {
    expect(await placeOn(device)).toEqual({ page: 'resume 1x2', home: '1x2' });
  }
});

test('no episode waits after one whose mark was taken back while the next was looked up', async () => {
  const answer = world.backend.server.holdBack(/^\/tmdb\/tv/);
  // Not awaited: the mark is saved first and then hangs at the lookup.
  const marked = mark(tv, '1x1');
  await vi.waitFor(async () => expect(await progressIn(tv).hasProgress(series)).toBe(true));
  await takeBack(tv, '1x1');
  answer();
  // Only now does the mark go on: it reads its row again, finds it no longer completed and lays no
  // 1x2 ready.
  await marked;
  expect(await placeOn(tv)).toEqual({ page: 'start 1x1' });
});
