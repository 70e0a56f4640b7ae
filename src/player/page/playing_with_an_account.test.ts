/*
 * Runs the lease holder and the playback reports against a simulated backend with one or two
 * devices of an account. The tests check both sides: what the app's providers hold and which
 * requests reached the server. Much of the work goes on after a call returns, so the requests are
 * polled for rather than read once.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { playbackLeaseProvider } from '../../account/leases/playback_lease_notifier.ts';
import {
  createSyncWorld,
  type SyncDevice,
  type SyncWorld,
} from '../../account/sync/testing/sync_world.ts';
import { activeSourceMapProvider } from '../../sources/progress/active_source_map.ts';
import { requestFor } from '../testing/player_stage.ts';
import { lookupResumePosition } from './episode_answers.ts';
import { leavePlayback } from './leave_playback.ts';
import { PlaybackLeaseHolder } from './playback_lease_holder.ts';
import { playbackReports } from './playback_reports.ts';

const identity = { provider: 'tmdb', mediaType: 'movie', contentId: 'movie:603' };
/**
 * The same film under another source: only the file and the source differ, so the resume position
 * can be found by identity.
 */
const film = (sourceId: string) => requestFor(`${sourceId}.mkv`, { identity, sourceId });

let world: SyncWorld;
let tv: SyncDevice;

beforeEach(async () => {
  world = await createSyncWorld();
  tv = await world.startDevice();
});
afterEach(() => world.end());

test('the lease goes along to another source, and the place in the film is kept', async () => {
  const holder = new PlaybackLeaseHolder(tv.app);
  const reports = playbackReports(tv.app);
  // Three minutes in milliseconds, reported under s1 only and still found after the move to s2.
  const position = 180_000;
  await holder.move(film('s1'));
  reports.onProgress(film('s1'), { position, completed: false, rewound: false });
  await holder.move(film('s2'));
  expect(tv.app.read(activeSourceMapProvider).get('playerMain')).toBe('s2');
  leavePlayback(tv.app);
  await expect.poll(() => lookupResumePosition(tv.app, identity)).toBe(position);

  // Shortens each lease request to its last path segment and the source in its body, as in
  // "starts1". The order matters: the old lease is stopped before the next one starts.
  const asked = () =>
    world.backend.server
      .requestsTo(/^\/v1\/playback\/lease\//)
      .map(({ path, body }) => path.split('/').at(-1) + (/s\d/.exec(body.toString())?.[0] ?? ''));
  await expect.poll(asked).toEqual(['starts1', 'stop', 'starts2', 'stop']);
});

test.each([['stop'], ['start']])(
  'what was left while the backend was slow to %s its lease takes nothing from what plays next',
  async (step) => {
    const holder = new PlaybackLeaseHolder(tv.app);
    await holder.move(film('s1'));
    // Delays one answer only, so that the player can be left while its move is still waiting.
    world.backend.server.disturb(new RegExp(`${step}$`), { delayMs: 300, times: 1 });
    const moved = holder.move(film('s2'));
    const asked = () => world.backend.server.requestsTo(new RegExp(`${step}$`)).length;
    // The first move has already sent a start, so the slow one is the second; the slow stop is the
    // first of its kind.
    await expect.poll(asked).toBe(step === 'stop' ? 1 : 2);
    holder.leave();
    leavePlayback(tv.app);
    const leases = tv.app.read(playbackLeaseProvider.notifier);
    // Begun before the old move has settled, so both compete for the main lease.
    const begun = leases.beginMainPlayback({ kind: 'movie', sourceId: 's3' });
    await moved;
    await expect(begun).resolves.toBe(true);
    expect(tv.app.read(activeSourceMapProvider).get('playerMain')).toBe('s3');
    // One lease remains: neither the late stop nor the late start has left a second one or removed
    // that of s3.
    expect(tv.app.read(playbackLeaseProvider).size).toBe(1);
  },
);

test('a pause is told to the history elsewhere, in percent of whole seconds', async () => {
  // Whole seconds make 59 of 120, which is 49 percent; the raw times would round to 50.
  playbackReports(tv.app).onPaused(film('s1'), 59_900, 120_400);
  const told = () =>
    world.backend.server.requestsTo('/v1/simkl/scrobble/pause').map(({ body }) => String(body));
  await expect.poll(told).toEqual([expect.stringContaining('"progress":49')]);
});

test('a source that another device plays is refused', async () => {
  // The flag on the source record is what limits s1 to one device.
  const { records } = world.backend.account;
  const data = { type: 'xtream', name: 'Salon', enforce_single_device_playback: true };
  records.put('', { kind: 'source', identity: { source_id: 's1' }, data });
  const phone = await world.startDevice();
  await new PlaybackLeaseHolder(phone.app).move(film('s1'));
  const moved = new PlaybackLeaseHolder(tv.app).move(film('s1'));
  await expect(moved).rejects.toMatchObject({ code: 'PLAYBACK_CONFLICT', profile: 'Anna' });
  // Nothing is expected explicitly: a refusal of s2 would reject here and fail the test.
  await new PlaybackLeaseHolder(tv.app).move(film('s2'));
});
