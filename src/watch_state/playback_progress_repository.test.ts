/*
 * Runs the progress repository against the database of a test world that is made anew before each
 * test. Records are mostly written as rows past the repository and then read through its queries,
 * so that states a user would reach only step by step can be set at once. The cases follow a
 * record through its row, tell titles from episodes, limit the list of unfinished titles, merge
 * the backend's list and check the order of exclusive work.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { replaceRow } from '../core/storage/replace_row.ts';
import {
  type PlaybackProgressRecord,
  progressRow,
  rowToProgress,
} from './playback_progress_record.ts';
import {
  type PlaybackProgressRepository,
  playbackProgressRepositoryProvider,
} from './playback_progress_repository.ts';
import { progressOf } from './testing/records.ts';
import { createWatchStateWorld, type WatchStateWorld } from './testing/watch_state_world.ts';

let world: WatchStateWorld;
let progress: PlaybackProgressRepository;
beforeEach(async () => {
  world = await createWatchStateWorld();
  progress = world.providers.read(playbackProgressRepositoryProvider);
});
afterEach(() => world.end());

/**
 * Goes straight to the table: nothing is queued for the backend and no listener hears of it. The
 * rows belong to the current user, so there has to be one.
 */
async function store(...records: PlaybackProgressRecord[]): Promise<void> {
  const rows = records.map((record) => progressRow(world.user!, record));
  await (await world.database()).batch(rows.map((row) => replaceRow('playback_progress', row)));
}

const minutes = (count: number) => count * 60_000;
const ids = (records: readonly PlaybackProgressRecord[]) =>
  records.map(({ identity }) => identity.contentId);

test('a record comes back as it was stored, and what is unreadable as its default', async () => {
  const full = progressOf('1399', {
    remoteId: 'r1',
    identity: {
      provider: 'tmdb',
      mediaType: 'episode',
      contentId: '1399',
      seasonNumber: 0,
      episodeNumber: 3,
    },
    positionMs: 1234,
    durationMs: 5678,
    lastPushedAt: new Date('2026-12-24T18:00:00.123Z'),
    syncState: 'pendingUpsert',
    lastSourceId: 's',
    lastSourceName: 'Salon',
    lastCandidateId: 'c',
    generation: 2,
    originDevice: 'orvy-1',
    snapshot: {
      title: 'Épisode',
      provider: 'tmdb',
      mediaType: 'tv',
      overview: 'o',
      poster: 'p',
      backdrop: 'b',
      rating: 8.5,
      year: '2011',
    },
  });
  await store(full);
  // Unfinished, the record shows up in this list. toEqual treats a field read back as undefined
  // like one that was never given.
  expect(await progress.listInProgress()).toEqual([full]);

  // Spoils a good row: texts that are no times, a flag that is neither 0 nor 1, and an unknown
  // state.
  const row = {
    ...progressRow(world.user!, full),
    updated_at: 'device 12',
    completed_at: 'device 12',
    completed: 2,
    sync_state: 'unheard of',
  };
  expect(rowToProgress(row)).toMatchObject({
    updatedAt: new Date(0),
    completedAt: undefined,
    completed: false,
    syncState: 'synced',
  });
});

test('a title, its episodes and what was removed are told apart', async () => {
  const title = { provider: 'tmdb', mediaType: 'episode', contentId: '1399' };
  const episode = (episodeNumber: number, changes: Partial<PlaybackProgressRecord> = {}) =>
    progressOf('1399', { identity: { ...title, seasonNumber: 1, episodeNumber }, ...changes });
  // Without season and episode this is the series' own record; it shares provider, type and
  // content id with its episodes.
  const whole = progressOf('1399', { identity: title, completed: true });
  await store(whole, episode(2), episode(1), episode(3, { syncState: 'pendingDelete' }));

  expect(await progress.findByIdentity(title)).toEqual(whole);
  expect(await progress.findByIdentity(episode(2).identity)).toEqual(episode(2));
  expect(await progress.findByIdentity(episode(3).identity)).toBeUndefined();
  // Unfinished records lead, so the finished series comes last although its missing season sorts
  // as -1. Episode 2 was stored first, yet follows episode 1.
  expect(await progress.listForTitle(title)).toEqual([episode(1), episode(2), whole]);
  // The removed episode counts here, as this lookup doesn't filter by sync state.
  expect(await progress.findStored(world.user!, [title])).toHaveLength(4);
  expect(await progress.hasProgress(title)).toBe(true);
  expect(await progress.hasProgress({ ...title, mediaType: 'movie' })).toBe(false);

  await progress.enqueueProgressOp({ identity: episode(1).identity, action: 'delete' });
  await progress.enqueueProgressOp({
    identity: episode(1).identity,
    action: 'delete',
    wholeTitle: true,
  });
  // The same episode was queued twice; for the whole title, three values identify the operation
  // instead of five.
  expect(world.queued.map(({ identity }) => Object.keys(identity.values).length)).toEqual([5, 3]);
});

test('the 24 last watched unfinished titles are in progress', async () => {
  const at = (minute: number) => ({ updatedAt: new Date(world.now.getTime() + minutes(minute)) });
  const unfinished = Array.from({ length: 30 }, (_, index) => progressOf(`${index}`, at(index)));
  await store(
    ...unfinished,
    progressOf('finished', { ...at(40), completed: true }),
    progressOf('removed', { ...at(41), syncState: 'pendingDelete' }),
  );
  // Of the indexes 0 to 29 the newest 24 are 6 to 29, listed from 29 down. The finished and the
  // removed title changed later still and would lead the list if they weren't filtered out.
  expect(ids(await progress.listInProgress())).toEqual(ids(unfinished.slice(6).toReversed()));
  world.user = undefined;
  // Without a user there is no scope, which gives an empty list instead of an error.
  expect(await progress.listInProgress()).toEqual([]);
});

test("the backend's list replaces what it knew, and spares what it could not know yet", async () => {
  const askedAt = world.now;
  // One millisecond on either side of the request decides: what was pushed before it and isn't
  // listed was deleted elsewhere, what was pushed after it stays.
  const sentSince = { lastPushedAt: new Date(askedAt.getTime() + 1) };
  const sentBefore = { lastPushedAt: new Date(askedAt.getTime() - 1) };
  await store(
    progressOf('deleted elsewhere', sentBefore),
    progressOf('sent meanwhile', sentSince),
    progressOf('not sent yet', { syncState: 'pendingUpsert' }),
    progressOf('being deleted', { syncState: 'pendingDelete' }),
    progressOf('further here', { positionMs: minutes(40) }),
  );
  const lists: string[][] = [];
  // Has to come before the merge, since the list is read and sent only while somebody listens.
  progress.changes.listen((list) => lists.push(ids(list).toSorted()));
  await progress.mergeRemoteProgress(
    { accountId: 'anna', profileId: 'kids' },
    [
      progressOf('being deleted'),
      progressOf('further here', { positionMs: minutes(35) }),
      progressOf('new'),
    ],
    askedAt,
  );

  const left = ['further here', 'new', 'not sent yet', 'sent meanwhile'];
  // One merge sends one list, after its transaction, however many rows it changed.
  expect(lists).toEqual([left]);
  const states = await (
    await world.database()
  ).query('SELECT content_id, sync_state FROM playback_progress ORDER BY content_id');
  // In order of id: the deletion still waits although the backend lists the title, and 40 minutes
  // here beat 35 there, so that record waits to be sent.
  expect(states.map((row) => row['sync_state'])).toEqual([
    'pendingDelete',
    'pendingUpsert',
    'synced',
    'pendingUpsert',
    'synced',
  ]);
});

test('a series that is being deleted stays so, and what was watched of it since is kept', async () => {
  const title = { provider: 'tmdb', mediaType: 'episode', contentId: '1399' };
  const episode = (episodeNumber: number, changes: Partial<PlaybackProgressRecord> = {}) =>
    progressOf('1399', { identity: { ...title, seasonNumber: 1, episodeNumber }, ...changes });
  const watchedSince = episode(2, { positionMs: minutes(1), syncState: 'pendingUpsert' });
  await store(progressOf('1399', { identity: title, syncState: 'pendingDelete' }), watchedSince);
  // The backend's 40 minutes lose to the one minute watched here: while the series is at
  // 'pendingDelete', its listed episodes are skipped before positions or generations are compared.
  // Episode 1 isn't brought back either.
  const known = [episode(1), episode(2, { positionMs: minutes(40), generation: 1 })];
  await progress.mergeRemoteProgress(world.user!, known);
  expect(await progress.listForTitle(title)).toEqual([watchedSince]);
});

test('a write that fails tells its caller, and the next one runs after it', async () => {
  const order: string[] = [];
  const failing = progress.runExclusive(async () => {
    // Waits for a read before failing, so that 'second' would get ahead if the queue didn't hold
    // it back.
    await progress.listInProgress();
    order.push('first');
    throw new Error('disk full');
  });
  const next = progress.runExclusive(async () => order.push('second'));
  // The failure belongs to the promise of its own caller; the work queued behind it still runs.
  await expect(failing).rejects.toThrow('disk full');
  await next;
  expect(order).toEqual(['first', 'second']);
});
