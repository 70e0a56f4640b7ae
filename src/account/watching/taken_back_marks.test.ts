/*
 * Checks takeBack and insertNext of MarkWatchedAndAdvance on a TV and a phone that sync through
 * one backend. Taking back the furthest mark lets that episode wait itself at first, while the
 * search behind the last seen one goes on unawaited; therefore several tests poll for the place
 * instead of comparing at once. Others cut a device off, hold the film database back or change its
 * answers, to see that the devices still end at the right place.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { jsonAnswer } from '../../../test/world/backend/answers.ts';
import { serveFilmDatabase } from '../../../test/world/film_database/film_database.ts';
import type { Trouble } from '../../../test/world/stand_in_server.ts';
import { saltRoad } from '../../../test/world/titles.ts';
import { seriesDetailsProvider } from '../../catalog/tmdb/tmdb_providers.ts';
import { withResolvers } from '../../platform/providers/with_resolvers.ts';
import { pickSeriesPlayTarget } from '../../screens/details/data/play_target.ts';
import { restartProgressProvider } from '../../watch_state/change_progress.ts';
import type { ContentIdentity } from '../../watch_state/content_identity.ts';
import { playbackProgressRepositoryProvider } from '../../watch_state/playback_progress_repository.ts';
import { syncEngineProvider } from '../sync/sync_engine_provider.ts';
import { createSyncWorld, type SyncDevice, type SyncWorld } from '../sync/testing/sync_world.ts';
import { markWatchedAndAdvanceProvider } from './mark_watched_and_advance.ts';

const MINUTE = 60_000;
/** Of three episodes and two. */
const series = { provider: 'tmdb', mediaType: 'episode', contentId: `tv:${saltRoad.number}` };
const snapshot = { title: saltRoad.title, provider: 'tmdb', mediaType: 'tv' };

let world: SyncWorld;
let tv: SyncDevice;
let phone: SyncDevice;

beforeEach(async () => {
  world = await createSyncWorld();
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

const mark = ({ app }: SyncDevice, code: string) =>
  app
    .read(markWatchedAndAdvanceProvider)
    .call({ identity: episode(code), snapshot, durationMs: 45 * MINUTE });

/**
 * Resolves once the row is changed, not once the next episode is found.
 */
const takeBack = ({ app }: SyncDevice, code: string) =>
  app.read(markWatchedAndAdvanceProvider).takeBack(episode(code));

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
  const [home] = await progressIn(device).listInProgress();
  return {
    page: `${target.kind} ${target.seasonNumber}x${target.episodeNumber}`,
    home: home && `${home.identity.seasonNumber}x${home.identity.episodeNumber}`,
  };
}

/** The film database may have to be asked first. */
const arrivesAt = (device: SyncDevice, place: object) =>
  vi.waitFor(async () => expect(await placeOn(device)).toEqual(place));

/** As if the device had no network until then. */
function cutOff({ app }: SyncDevice): () => Promise<void> {
  let reconnect = (): void => undefined;
  const outage = new Promise<void>((resolve) => (reconnect = resolve));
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

/**
 * The completed rows that the backend holds, to tell whether a mark is left over or lost there,
 * which placeOn alone can't show.
 */
const toldAsSeen = () =>
  world.backend.account.records
    .existing('anna', 'progress')
    .filter(({ data }) => data.completed === true);

/** Presses of one moment may undo each other. */
async function oneByOne(codes: readonly string[], press: typeof mark | typeof takeBack) {
  for (const code of codes) {
    await tv.core.time.pass(MINUTE);
    await press(tv, code);
  }
}

// The last two rows leave a gap. After 1x1, the marks on 1x2, 1x3 and 2x1 are taken back in that
// order: 1x2 and 1x3 simply go, then 2x1 is the furthest with 1x1 before it, so it waits and gives
// way to 1x2 once that is found.
test.each<[string, readonly string[], string | undefined, readonly string[], object]>([
  ['who has seen nothing', [], undefined, ['1x1'], { page: 'start 1x1' }],
  ['who has seen two', ['1x1', '1x2'], undefined, ['1x3'], { page: 'next 1x3', home: '1x3' }],
  ['who is amid the next one', [], '1x2', ['1x1'], { page: 'resume 1x2', home: '1x2' }],
  ['who is amid the one before', ['1x1'], '1x2', ['1x3'], { page: 'resume 1x2', home: '1x2' }],
  ['who has left one unfinished', ['1x2'], '1x1', ['1x3'], { page: 'next 1x3', home: '1x3' }],
  ['who has seen a later one', ['1x2'], undefined, ['1x1'], { page: 'next 1x3', home: '1x3' }],
  [
    'who fell asleep after the first one',
    ['1x1'],
    undefined,
    ['1x2', '1x3', '2x1'],
    { page: 'next 1x2', home: '1x2' },
  ],
  [
    'who marked the last one of all',
    ['1x1'],
    undefined,
    ['2x2'],
    { page: 'next 1x2', home: '1x2' },
  ],
])('marks that are taken back leave no trace: %s', async (_, seen, begun, marked, place) => {
  if (begun) await begin(tv, begun);
  await tv.sync();
  await oneByOne(seen, mark);
  await tv.sync();
  // Taken after a sync, so it holds the marks that are to stay, and before those that are to be
  // undone.
  const told = toldAsSeen();
  expect(await placeOn(tv)).toEqual(place);
  await oneByOne(marked, mark);
  await syncBoth();
  await oneByOne(marked, takeBack);
  // Until the lookup ends, the home may still show the episode that was taken back: 2x2 instead of
  // 1x2 in the last row.
  await arrivesAt(tv, place);
  await syncBoth();
  for (const device of [tv, phone]) expect(await placeOn(device)).toEqual(place);
  expect(toldAsSeen()).toEqual(told);
});

test('marks that are taken back one by one leave nothing, also where none was told yet', async () => {
  const reconnect = cutOff(tv);
  for (const code of ['1x1', '1x2', '1x3']) await mark(tv, code);
  // Here the search behind the completed one before leads to the very episode that was taken back,
  // so it changes nothing, and the place is right without polling.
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
  // Nothing before 1x1 is seen, so it goes without a search, and so does 1x2, which only waited on
  // the TV. The row that the phone has begun must outlive that.
  await takeBack(tv, '1x1');
  if (isSetAgain) await mark(tv, '1x1');
  await reconnect();
  await syncBoth();
  for (const device of [tv, phone]) {
    expect(await placeOn(device)).toEqual({ page: 'resume 1x2', home: '1x2' });
  }
});

test('an episode that is skipped keeps what was watched of it on another device', async () => {
  await mark(tv, '1x1');
  await syncBoth();
  const reconnect = cutOff(tv);
  await begin(phone, '1x2');
  await phone.sync();
  await tv.core.time.pass(MINUTE);
  // This drops the 1x2 that waits on the TV, which doesn't know yet that the phone has begun it.
  await mark(tv, '1x3');
  await reconnect();
  await syncBoth();
  for (const device of [tv, phone]) {
    const begun = await progressIn(device).findByIdentity(episode('1x2'));
    expect(begun?.positionMs).toBe(20 * MINUTE);
  }
});

test('an episode that was begun anew and then skipped is gone everywhere', async () => {
  await begin(tv, '1x2');
  await syncBoth();
  const reconnect = cutOff(tv);
  // Started anew, 1x2 counts as untouched again, so the mark on 1x3 may drop it. Unlike in the
  // test before, no other device has watched on since, and the removal has to reach the phone.
  await tv.app.read(restartProgressProvider).call(episode('1x2'));
  await tv.core.time.pass(MINUTE);
  await mark(tv, '1x3');
  await reconnect();
  await syncBoth();
  for (const device of [tv, phone]) {
    expect(await progressIn(device).findByIdentity(episode('1x2'))).toBeUndefined();
  }
});

test('behind a special people go on with the first episode', async () => {
  await oneByOne(['0x1', '1x1', '1x2'], mark);
  // Once 1x1 is gone, the special is what comes before 1x2. The search then starts from season 1,
  // episode 0, and finds 1x1, which takes the place of 1x2.
  await oneByOne(['1x1', '1x2'], takeBack);
  await arrivesAt(tv, { page: 'next 1x1', home: '1x1' });
});

test('behind a special nobody is led to a first season that the series does not have', async () => {
  const { server } = world.backend;
  // The only season listed has the number 2024, and a request for season 1 gets a 404.
  const seasons = [{ season_number: 2024, name: '2024', episode_count: 2 }];
  const details = jsonAnswer({ id: saltRoad.number, name: saltRoad.title, overview: '', seasons });
  server.disturb(/^\/tmdb\/tv\/\d+$/, { answer: details });
  server.disturb(/\/season\/1$/, { answer: jsonAnswer({}, 404) });
  await oneByOne(['0x1', '2024x2'], mark);
  await takeBack(tv, '2024x2');
  // Without this wait the check below could pass before the search had asked for season 1 at all.
  await vi.waitFor(() => expect(server.requestsTo(/\/season\/1$/)).not.toEqual([]));
  await syncBoth();
  // Behind episode 0 findNext takes nothing but a confirmed episode, so 2024x2 goes on waiting.
  for (const device of [tv, phone]) expect(await placeOn(device)).toMatchObject({ home: '2024x2' });
});

test('what waited behind an episode that was begun is gone everywhere by itself', async () => {
  const [first, second, third] = ['1x1', '1x2', '1x3'].map((code) => ({
    identity: episode(code),
    snapshot,
  }));
  const marks = tv.app.read(markWatchedAndAdvanceProvider);
  // The hint skips 1x2, as a source with a gap would, so 1x3 waits behind 1x1.
  await marks.call({ ...first!, hint: third! });
  await begin(tv, '1x2');
  await syncBoth();
  // 1x2 has a row already, which begin leaves alone with its 20 minutes; only the waiting 1x3
  // goes.
  await marks.insertNext(second!, third!, (await progressIn(tv).currentScope())!);
  // 1x1 and 1x2 remain. No sync is called after insertNext: the removal itself has to set off the
  // one that tells the backend.
  await vi.waitFor(() =>
    expect(world.backend.account.records.existing('anna', 'progress')).toHaveLength(2),
  );
});

test.each([[['1x2', '1x3', '2x1']], [['2x1', '1x3', '1x2']]])(
  'marks that are taken back before the one before is gone lead to the same place: %s',
  async (marked) => {
    await oneByOne(['1x1', ...marked], mark);
    // All are started at once. Each reads the rows only when its turn in the queue comes, so it
    // sees what the one before has left, and the order of the presses makes no difference to the
    // end.
    await Promise.all(marked.map((code) => takeBack(tv, code)));
    await arrivesAt(tv, { page: 'next 1x2', home: '1x2' });
  },
);

test.each<[string, Trouble, string]>([
  ['is slow', {}, '1x2'],
  ['refuses', { answer: { status: 503 } }, '1x3'],
])('the series stays in progress while the film database %s', async (_, trouble, last) => {
  const home = async () => (await progressIn(tv).listInProgress()).map(({ identity }) => identity);
  await oneByOne(['1x1', '1x2', '1x3'], mark);
  // Leaves 1x1 and 1x3 seen with a gap between them, so taking back 1x3 needs the film database to
  // find 1x2.
  await oneByOne(['1x2'], takeBack);
  // What it told before no longer counts.
  await tv.core.time.pass(20 * MINUTE);
  const silence = withResolvers<void>();
  world.backend.server.disturb(/^\/tmdb/, { ...trouble, takenAfter: silence.promise });
  // Each change tells how many are in progress, so even a short moment with none would leave a 0
  // here.
  const counts: number[] = [];
  progressIn(tv).changes.listen(({ length }) => counts.push(length));
  // This would hang if takeBack waited for the film database, as silence is resolved only
  // afterwards.
  await takeBack(tv, '1x3');
  expect(await home()).toEqual([episode('1x3')]);
  silence.resolve();
  await syncBoth();
  // With an answer, 1x2 takes the place of 1x3. With a 503 no next episode is found, and 1x3 keeps
  // waiting.
  await vi.waitFor(async () => expect(await home()).toEqual([episode(last)]));
  expect(counts).not.toContain(0);
});

test('no episode waits after one whose mark was taken back while the next was looked up', async () => {
  const answer = world.backend.server.holdBack(/^\/tmdb\/tv/);
  const marked = mark(tv, '1x1');
  // The row appears before the lookup is answered, so from here on the mark is stored but its next
  // episode still unknown.
  await vi.waitFor(async () => expect(await progressIn(tv).hasProgress(series)).toBe(true));
  await takeBack(tv, '1x1');
  answer();
  await marked;
  // Asked only after the answer is let through, as placeOn needs the film database too.
  expect(await placeOn(tv)).toEqual({ page: 'start 1x1' });
});
